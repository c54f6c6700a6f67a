#include "npcs/character/npc_traits.h"

#include "characters/looks/character_emotion_manager.h"
#include "characters/player/player_character.h"
#include "core/clock/game_world.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "items/pickups/item_drop.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"

DESCRIBE(NPCClosedHappyness, Component) { FIELDS(HappynessMin, HappynessMax, HappyRate, Distance, NPCKey, LevelStart) }
DESCRIBE(NPCPickItem, Component) { FIELDS(PickingDistance) }
DESCRIBE(NPCRed, Component) { FIELDS(MaxWait, MinWait) }
DESCRIBE(NPCWarpSpawn, Component) { FIELDS(NPC) }
DESCRIBE(NPCBuffOther, Component) { FIELDS(NPCKeys) }
DESCRIBE(NPCBossKilledChanged, Component) { FIELDS(EventTag, TagTo) }
DESCRIBE(NPCDead, Component) {
  FIELDS(Bloods, animator)
  METHODS(HideWeapon, ToIdle, ToUsing)
}
DESCRIBE(Umbrella, Component) {
  FIELDS(NPC, UmbrellaObj, PingFX, UmbrellaObjSprite, Sprites, ArmPair, ArmRenderer, ArmSongkranPair, ArmSongKran,
         randomCamera)
}

void NPCClosedHappyness::frame() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (Quorvel.TimeScale <= 0 || !player) return;
  if ((player->object().Position() - object().Position()).Length() > Distance) return;
  timeTmp += Clock::FrameTime();
  if (timeTmp < HappyRate) return;
  timeTmp = 0;
  if (!Quorvel.relationshipManager || !Quorvel.npcManger) return;
  const float happiness = Chance::Real(HappynessMin, HappynessMax);
  const bool isClose = Quorvel.relationshipManager->GetRelationLevel(NPCKey) >= LevelStart;
  if (happiness > 0.05f && isClose && Quorvel.npcManger->IsFollowing(NPCKey)) player->ApplyHappyness(happiness);
}

void NPCPickItem::frame() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !Quorvel.AutoPicking || (Quorvel.HUD && Quorvel.HUD->IsDialogOpenned())) return;
  for (const Ref<Object>& item : Find::Tagged("Item")) {
    if ((item->Position() - object().Position()).Length() > PickingDistance) continue;
    const Ref<ItemDrop> drop = item->Get<ItemDrop>();
    if (drop && !drop->Droping && player->Inventory->IsFreeSpace(drop->Item, drop->Number))
      drop->Select(player->object());
  }
}

void NPCRed::started() { maxWait = Chance::Real(MinWait, MaxWait); }

void NPCRed::frame() {
  constexpr int kBeckoning = 9;
  delay += Clock::FrameTime();
  if (delay < maxWait) return;
  if (Quorvel.CharacterEmotions) Quorvel.CharacterEmotions->AddEmotion(object(), {0, 2, 0}, kBeckoning, 3);
  delay = 0;
  maxWait = Chance::Real(MinWait, MaxWait);
}

void NPCWarpSpawn::started() {
  if (!NPC) NPC = Get<NPCCharacter>();
}

void NPCWarpSpawn::enabled() { Quorvel.WarpingVFX(object(), false); }

void NPCBuffOther::frame() {
  if (!SkillData) return;
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>())
    if (Ext::Has(NPCKeys, npc->NPCKey))
      npc->ApplyBuff(SkillData->SkilledAtkSpeedPercent, SkillData->SkilledMoveSpeedPercent, SkillData->SkilledDamage);
}

void NPCBossKilledChanged::frame() {
  if (HasHappened(EventTag)) object().SetTag(TagTo);
}

void NPCDead::enabled() {
  if (Quorvel.HasBlood) return;
  ShowAll(Bloods, false);
}

void NPCDead::started() {
  constexpr int kLying = 2;
  if (!animator) animator = Get<Animator>();
  if (animator) animator->SetInt("Rest", kLying);
}

void Umbrella::enabled() {
  if (!NPC) NPC = object().GetUpward<NPCCharacter>();
  if (UmbrellaObjSprite && !Sprites.empty()) UmbrellaObjSprite->Image = Chance::Pick(Sprites);
}

void Umbrella::lateFrame() {
  matchBucketArms();
  pingAtChange();
  followWeather();
}

void Umbrella::matchBucketArms() {
  if (ArmSongKran) ArmSongKran->object().Show(ArmSongkranPair && ArmSongkranPair->object().IsShown());
  if (ArmSongkranPair && IsShown(UmbrellaObj)) ArmSongkranPair->object().Hide();
}

void Umbrella::pingAtChange() {
  if (!UmbrellaObj || wasOpen_ == UmbrellaObj->IsShown()) return;
  wasOpen_ = UmbrellaObj->IsShown();
  SpawnEffect(PingFX, object().Position(), 1);
}

void Umbrella::followWeather() {
  if (NPC && NPC->IsSongKran) return Show(UmbrellaObj, false);
  if (!UmbrellaObj || !Quorvel.world) return;
  const bool isWet = Quorvel.world->RainsHere();
  UmbrellaObj->Show(isWet);
  if (!ArmPair) return;
  ArmPair->object().Show(!isWet);
  if (ArmRenderer) ArmRenderer->Image = ArmPair->Image;
}
