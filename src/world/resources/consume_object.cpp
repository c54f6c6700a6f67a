#include "world/resources/consume_object.h"

#include "characters/looks/blood.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(ConsumeObject, Component) {
  FIELDS(Resource, ConsumeRate, IsInfinity, DestroyWhenEmpty, DestroyFunction, Items, ItemDropLifeTime, DropSize,
         PopForce, PickedSound, BloodColor, IsBlood, Effect, LifeTime, AimOffset, OwnerGameObject)
  METHODS(Consuming, Havesting, ApplyBloodColor)
}

void ConsumeObject::enabled() {
  NPCChoosed = false;
  if (!OwnerGameObject) OwnerGameObject = object();
  ItemsDrop = ItemKeysOf(Items);
}

void ConsumeObject::frame() {
  if (Quorvel.playerQuest && OwnerGameObject)
    aimMe.Show(*OwnerGameObject, Quorvel.playerQuest->IsItemKeysNeeded(ItemsDrop), AimOffset);
  if (!NPCChoosed) return;
  npcChoosedTimeTmp += Clock::FrameTime();
  if (npcChoosedTimeTmp < 5) return;
  Log::Info("<color=yellow>Choosed</color> but still Not <color=#3dfc03>Pick</color> yet");
  NPCChoosed = false;
  npcChoosedTimeTmp = 0;
}

void ConsumeObject::destroyed() {
  if (!Quorvel.IsPlayable || Quorvel.IsLoadingScene || (IsBlood && !Quorvel.HasBlood)) return;
  const Ref<Object> effect = SpawnEffect(Effect, object().Position(), LifeTime);
  if (!effect) return;
  effect->SetRotation(object().Rotation());
  effect->SendUpward("ApplyBloodColor", BloodColor);
}

void ConsumeObject::Consuming(Ref<Object> consumer) {
  if (consumer && takeShare() && DestroyWhenEmpty) object().Destroy();
}

bool ConsumeObject::takeShare() {
  if (IsInfinity) return false;
  Resource -= ConsumeRate;
  if (Resource <= 0) object().Send(DestroyFunction);
  return Resource <= 0;
}

// --- cutting it up

void ConsumeObject::Havesting(Ref<Object> consumer) {
  if (std::exchange(havesting, true)) return;
  Log::Info("<color=yellow>Consumed!!!</color>");
  bool taken = false;
  for (const DropItem& row : Items) {
    if (row.Item && Quorvel.playerQuest && row.Passes(row.QuestBonus())) {
      taken = true;
      splash(consumer);
      drop(row);
    }
    if (taken && takeShare()) object().Destroy();
    PlayOneOf(PickedSound, object().Position());
  }
}

void ConsumeObject::splash(const Ref<Object>& consumer) {
  if (!Quorvel.HasBlood) return;
  if (!ComsumeCharacter && consumer) ComsumeCharacter = consumer->Get<CharacterSystem>();
  if (ComsumeCharacter) Quorvel.AddFaceBlood(object(), {BloodColor, IsBlood, 10}, 3);
}

void ConsumeObject::drop(const DropItem& row) const {
  const int count = row.Count();
  for (int i = 0; i < count && Quorvel.itemManager; ++i) {
    if (Quorvel.gameData) Quorvel.gameData->VarHunt += 1;
    const Vec3 place = object().Position() + Vec3(Chance::Real(-DropSize, DropSize), Chance::Real(0, DropSize));
    const Vec2 force = Vec2(Chance::Real(-PopForce.x, PopForce.x), Chance::Real(0, PopForce.y)) / 2;
    Quorvel.itemManager->DropItem(row.Item, Numbers::ToInt(ConsumeRate), place, true, true, ItemDropLifeTime, "", force,
                                  false, false);
  }
  Log::Info("Drop <color=yellow>", row.Item->Name, "</color> x <color=#3dfc03>", count, "</color>");
}
