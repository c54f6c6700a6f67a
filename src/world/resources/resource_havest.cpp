#include "world/resources/resource_havest.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/behaviours/looks.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/ext/record.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "quests/log/player_quests_manager.h"
#include "world/interaction/interactive_trigger.h"
#include "world/resources/consume_pack.h"

DESCRIBE(ResourceHavest, Component) {
  FIELDS(Resource, ResourceMax, ConsumeRate, Item, ItemRaw, ReceiverCallback, ItemPop, ForcePop, DropPoint,
         ItemDropLifeTime, IsInfinity, IsNPCCanPick, AutomaticPickAll, NPCKey)
  FIELDS(ReGrowTime, RawTimeMax, IsRawTime, IsRaw)
  FIELDS(PickedObj, NoteObject, PickedPart, PickedPartRaw, WaitingPart, PreloadSprite1, PreloadSprite2, Trigger,
         RawIcon, NormalIcon, PickedSound, AimOffset, OwnerGameObject)
  METHODS(Havesting, AIHavesting, NotPick, ApplyData, PrepareData)
}

namespace {
void showFirstParts(const std::vector<Ref<Object>>& parts, float count) {
  for (const Ref<Object>& part : parts) Show(part, count-- > 0);
}

void showWait(const Ref<SpritePreload>& gauge, bool shown, int64_t since, float whole) {
  if (!gauge) return;
  gauge->ValueMax = whole;
  gauge->Value = static_cast<float>(GameNow() - since);
  gauge->object().Show(shown);
}

bool hasWaited(int64_t since, float seconds) { return static_cast<float>(GameNow() - since) >= seconds; }
}  // namespace

void ResourceHavest::enabled() {
  if (!OwnerGameObject) OwnerGameObject = object();
  if (!Trigger) Trigger = object().GetBelow<InteractiveTrigger>();
  ItemsDrop.clear();
  for (const auto* items : {&Item, &ItemRaw})
    for (const Ref<ItemData>& item : *items)
      if (item) ItemsDrop.push_back(item->ItemKey);
}

void ResourceHavest::started() {
  Visible(static_cast<float>(Resource));
  picked = false;
}

void ResourceHavest::Visible(float count) {
  Show(PickedObj, Resource > 0);
  showFirstParts(PickedPartRaw, IsRawNow() ? count : 0);
  showFirstParts(PickedPart, IsRawNow() ? 0 : count);
}

// --- every frame

void ResourceHavest::frame() {
  if (!Quorvel.IsPlaying) return;
  showState();
  if (picked && consumerObject_ &&
      (Quorvel.NotPick || Distance(consumerObject_->Position(), object().Position()) > 3)) {
    NotPick();
    Quorvel.NotPick = false;
  }
  if (Resource <= 0) {
    picked = false;  // what has grown back waits until it is asked for again
    growBack();
  } else {
    if (AutomaticPickAll && picked) goOnPicking();
    ripen();
  }
}

void ResourceHavest::showState() {
  aimMe.Show(*OwnerGameObject, Quorvel.playerQuest && Quorvel.playerQuest->IsItemKeysNeeded(ItemsDrop), AimOffset);
  Show(NoteObject, Resource > 0);
  Visible(static_cast<float>(Resource));
  showWait(PreloadSprite1, Resource <= 0, timeTmp, ReGrowTime);
  showWait(PreloadSprite2, Resource > 0 && IsRaw, rawTimeTmp, RawTimeMax);
  if (!Trigger) return;
  if (IsRawTime) Trigger->Icon = IsRaw ? RawIcon : NormalIcon;
  Trigger->InSpected = picked;
}

void ResourceHavest::growBack() {
  if (!hasWaited(timeTmp, ReGrowTime)) return;
  Resource = ResourceMax;
  IsRaw = true;
  timeTmp = rawTimeTmp = GameNow();
}

void ResourceHavest::goOnPicking() {
  if (Quorvel.StopPickings) {
    picked = false;
  } else if (timeTmpPicked_ < 0.3f) {
    timeTmpPicked_ += Clock::FrameTime();
  } else if (const Ref<PlayerCharacter> player = Quorvel.Player()) {
    // Asking before the hand is free would call off what it is after. So bushes that were both begun take turns.
    if (!player->ObjectHavesting) player->Havest(object());
    timeTmpPicked_ = 0;
  }
}

void ResourceHavest::ripen() {
  if (!IsRawTime || !hasWaited(rawTimeTmp, RawTimeMax)) return;
  IsRaw = false;
  rawTimeTmp = GameNow();
}

// --- picking

void ResourceHavest::Havesting(Ref<Object> consumer) {
  Quorvel.NotPick = false;
  if (Trigger && consumer) turnPicker(*consumer);
  if (AutomaticPickAll) {
    picked = true;
    Quorvel.ClearOption();
  }
  if (!beginPicking(consumer)) return;
  if (const Ref<ItemData> item = Chance::Pick(IsRawNow() ? ItemRaw : Item)) {
    if (!give(item, *consumer)) return NotPick();
    if (Quorvel.gameData) Quorvel.gameData->VarFinding += 1;
    if (!IsInfinity) {
      if (Resource <= 0) Picked();
      consumer->SendUpward(Resource <= 0 ? "BackToNormal" : "DoPicking");
    }
  }
  PlayOneOf(PickedSound, object().Position());
  if (!AutomaticPickAll) consumer->SendUpward("BackToNormal");
}

bool ResourceHavest::IsForCompanions() const {
  const Ref<CharacterInventory> bag = Played::Inventory();
  const auto hasRoom = [&](const Ref<ItemData>& item) { return !bag || bag->IsFreeSpace(item, ConsumeRate); };
  return IsNPCCanPick && Resource > 0 && !IsRawNow() && std::ranges::all_of(Item, hasRoom);
}

void ResourceHavest::AIHavesting(Ref<Object> consumer) {
  if (!beginPicking(consumer)) return;
  if (const Ref<ItemData> item = Chance::Pick(Item); item && !IsRawNow()) give(item, *consumer);
  PlayOneOf(PickedSound, object().Position());
}

void ResourceHavest::turnPicker(Object& consumer) const {
  const float away = object().Position().x - consumer.Position().x;
  if (away * consumer.Scale().x > 0) consumer.SendUpward("FlipTo", away < 0 ? 1 : -1);
}

bool ResourceHavest::beginPicking(const Ref<Object>& consumer) {
  if (Trigger) Trigger->OnPressAtMe();
  consumerObject_ = consumer;
  timeTmpPicked_ = 0;
  return consumer && !ReceiverCallback.empty() && (Resource > 0 || IsInfinity);
}

bool ResourceHavest::give(const Ref<ItemData>& item, Object& consumer) {
  ConsumePack pack{.Number = static_cast<float>(ConsumeRate), .Item = item, .IsConsumed = ItemPop};
  if (!ItemPop)
    consumer.Send(ReceiverCallback, Argument::Record(pack));
  else if (Quorvel.itemManager)
    Quorvel.itemManager->DropItem(item, ConsumeRate, (DropPoint ? *DropPoint : object()).Position(), true, true,
                                  ItemDropLifeTime, "", ForcePop, false, true);
  if (!pack.IsConsumed) return false;
  Resource -= ConsumeRate;
  if (IsInfinity) return true;
  timeTmp = GameNow();
  if (Resource <= 0) Show(PickedObj, false);
  return true;
}

void ResourceHavest::NotPick() {
  if (!consumerObject_) return;
  consumerObject_->SendUpward("BackToNormal");
  picked = false;
}

void ResourceHavest::Picked() {
  if (Quorvel.playerQuest) Quorvel.playerQuest->AddKillCount(object().Position(), NPCKey, "", 1, true);
}

// --- what it remembers

void ResourceHavest::PrepareData() { object().SendUpward("SaveData", Record::Of(Resource, timeTmp, rawTimeTmp)); }

void ResourceHavest::ApplyData(const std::string& data) {
  const Record state(data);
  if (state.Size() < 2) return;
  if (!state.Text(0).empty()) state.Read(0, Resource);
  if (!state.Text(1).empty()) state.Read(1, timeTmp);
  if (!state.Text(2).empty()) state.Read(2, rawTimeTmp);
  Resource = std::min(Resource, ResourceMax);
}
