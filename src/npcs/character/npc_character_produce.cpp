#include <optional>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/data/scenes.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/end_talk.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "persistence/game_save.h"
#include "world/interaction/interactive_trigger.h"
#include "world/resources/consume_object.h"
#include "world/resources/resource_object.h"

// What an animal gives, how it grows up, and how it eats.

namespace {
constexpr const char* kDoubleProduce = "MAG_5";

// Piece by piece, beside the animal, or where it stood: a pig that gives its meat is gone by then. Nothing is saved
// before the last piece lies there, and when the player leaves the place meanwhile, the rest comes at once.
Routine spawnRes(Ref<NPCCharacter> animal, Ref<ItemData> item, int count, float delay) {
  Log::Info("Spawn Result x", count);
  std::optional<GameSave::Unfinished> unfinished;
  if (Quorvel.save) unfinished.emplace(*Quorvel.save);
  const std::string scene = Scenes::Current();
  const std::vector<Sound> sounds = animal->SpawnSound;
  Vec3 place = animal->object().Position() + animal->OffsetSpawning;
  for (int i = 0; i < count; ++i) {
    if (!Quorvel.IsLoadingScene) co_await Seconds(delay);
    if (!Quorvel.itemManager || Scenes::Current() != scene) co_return;
    if (animal) place = animal->object().Position() + animal->OffsetSpawning;
    PlayOneOf(sounds, place);
    Quorvel.itemManager->DropItem(item, 1, place, true, false, 100, "", {3, 3}, false, true);
  }
}
}  // namespace

void NPCCharacter::Havest() {
  if (HavestAndCooldown) {
    MustCooldown = true;
    cooldownTmp = static_cast<float>(Clock::Now());
  }
  if (NPCFollower* record = Record()) record->SpawnResTime = 0;
  SpawnResult();
  EndTalk();
  if (DeadAfterSpawn) Dead(false);
  Spawned = false;
  NPCManager::Refresh();
  if (Ref<PlayerCharacter> player = Quorvel.Player()) {
    player->Havest({});
    GiveExperience(player, EXPGive, JobEXPGive, 0, 0);
  }
}

void NPCCharacter::coolDownAfterHarvest() {
  if (!HavestAndCooldown || !MustCooldown || !Tigger) return;
  MustCooldown = Clock::Now() < cooldownTmp + CoolDownAfterHavest;
  Tigger->SetEnabled(!MustCooldown);
}

void NPCCharacter::SpawnResult() {
  if (!CanSpawn || !Result) return;
  RunLasting(spawnRes(this, Result, doubleProduce() * ResultNum, 0.2f));
  if (NPCFollower* record = Record()) {
    record->SpawnResTime = 0;
    record->IsSpawned = false;
  }
  Spawned = false;
}

// 2 when the player's skill is ready, which it uses up; else 1.
int NPCCharacter::doubleProduce() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag || !bag->IsSkillReady(kDoubleProduce)) return 1;
  if (Quorvel.HasFX && Quorvel.emotion)
    Quorvel.emotion->SpawnPopUpText("X2", object().Position() + Vec3(0, 1), {0, 1, 0, 1}, false, true, 7, 0);
  useMag5Tmp = 1;
  useMag5 = true;
  bag->UseSkill(kDoubleProduce);
  Log::Info("<color=#3dfc03>Multiple</color> Drop!");
  return 2;
}

void NPCCharacter::useSkillAgain() {
  if (!useMag5) return;
  useMag5Tmp -= Clock::FrameTime();
  if (useMag5Tmp > 0) return;
  if (Ref<CharacterInventory> bag = Played::Inventory()) bag->UseSkill(kDoubleProduce);
  useMag5 = false;
  useMag5Tmp = 0;
}

bool NPCCharacter::NewAgeSpawn(const std::string& uid) {
  if (!NewAge || !NewAge->Get<NPCCharacter>() || !Quorvel.npcManger) return false;
  Log::Info("New Age Spawn");
  const Ref<Object> figure = Object::Copy(NewAge, object().Position());
  if (!figure) return false;
  const Ref<NPCCharacter> grown = figure->Get<NPCCharacter>();
  grown->UID = uid;
  // The record knows where it lives; the figure may have been told before it was left here.
  const NPCFollower* record = Record();
  grown->SceneStay = record ? record->SceneStay : SceneStay;
  grown->SceneUID = record ? record->SceneKey : SceneUID;
  // One that lives here would run after the player, who couldn't release it.
  if (Ref<PlayerCharacter> player = Quorvel.Player(); player && grown->SceneStay == NPCFollower::kFollowing)
    grown->SetLeader(player->object());
  object().Destroy();
  Quorvel.npcManger->RemoveNPC(this);
  Quorvel.npcManger->AddNPC(grown, grown->SceneStay, grown->SceneUID);
  return true;
}

void NPCCharacter::SetLeader(Ref<Object> target) {
  if (Ref<AIController> brain = Get<AIController>()) brain->Leader = target;
}

bool NPCCharacter::IsCanEatThis(std::string_view tag) const { return Ext::Has(FoodTag, tag); }

void NPCCharacter::Eating() {
  constexpr int kEat = 1;
  if (Clock::Now() < atkTimeTmp + AttackRate) return;
  Pose(kEat);
  atkTimeTmp = static_cast<float>(Clock::Now());
}

void NPCCharacter::EatAction() {
  if (Ref<ConsumeObject> food = Interactive<ConsumeObject>({2, 2})) food->Consuming(object());
}

void NPCCharacter::PlaySoundHavesting() { PlayOneOf(NormalPickSFX, object().Position()); }
