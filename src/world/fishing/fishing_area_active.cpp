#include "world/fishing/fishing_area_active.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "quests/achievements/achievement_system.h"
#include "quests/log/player_quests_manager.h"
#include "world/fishing/line_bait.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(FishingAreaActive, Component) {
  FIELDS(Fishs, HookedPoint, Direction, Distance, fishPowerMax, FishingSound, HookSound, CompleteSound, AimOffset,
         OwnerGameObject)
  METHODS(Fishing, Hooking, Cancel)
}

namespace {
constexpr float kWeakestFish = 5, kTiringAFrame = 0.05f, kOutOfMind = 5;

bool holdsRod(const PlayerCharacter& player) {
  return player.Inventory && player.Inventory->EquipDoActionType == DoActionType::Fishing && player.HasFreeHand();
}

bool isLucky(float share) { return share * 100 > static_cast<float>(Chance::Whole(0, 101)); }
}  // namespace

void FishingAreaActive::enabled() {
  if (!OwnerGameObject) OwnerGameObject = object();
  items_.clear();
  for (const Ref<ItemData>& item : Fishs)
    if (item) items_.push_back(item->ItemKey);
}

void FishingAreaActive::started() {
  fishPowerCountMax = fishPowerMax;
  Trigger = Get<InteractiveTrigger>();
}

// The swing of the rod does the rest: it throws the line and opens the panel.
void FishingAreaActive::Fishing() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->GetUp();
  if (player->Status.RestLevel > 0) return Cancel();
  player->Attack();
  player->FishingDirection = Direction;
  player->FishingPosition = (HookedPoint ? *HookedPoint : object()).Position();
  player->FishedArea = this;
  fishPowerMax = Chance::Real(kWeakestFish, fishPowerCountMax);
  PlayOneOf(FishingSound, object().Position());
  if (Trigger) Trigger->InSpected = true;
  castLeft_ = 2;
}

void FishingAreaActive::Hooking() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory) return;
  player->Status.UseEnergy(1);
  fishPower += 1 + 2 * player->Inventory->SkilledValue.SkillFishingIncreasePercent;
  PlayOneOf(HookSound, object().Position());
}

void FishingAreaActive::Cancel() {
  isFightingFish = false;
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) {
    player->FishedArea = {};
    player->IsFishing = false;
  }
}

// --- every frame

void FishingAreaActive::frame() {
  if (Quorvel.ShowDebugObj) Quorvel.DrawTriangle(object().Position() + AimOffset, 0.2f, Colors::Red);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const float away = player ? ::Distance(player->object().Position(), object().Position()) : 0;
  if (away > kOutOfMind) {
    // A fight that could never end would keep the player from moving.
    if (player->FishedArea == this) Cancel();
    return;
  }
  markForQuests();
  if (isFightingFish) fight(away);
  if (Trigger) offerCast();
}

void FishingAreaActive::markForQuests() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  const bool hasRod = bag && std::ranges::any_of(Kinds::Get().FishingRods,
                                                 [&](const std::string& rod) { return bag->GetItemNumber(rod) > 0; });
  aimMe.Show(*OwnerGameObject, hasRod && Quorvel.playerQuest && Quorvel.playerQuest->IsItemKeysNeeded(items_),
             AimOffset);
}

void FishingAreaActive::fight(float away) {
  fishPower += kTiringAFrame;
  if (fishPower >= fishPowerMax)
    FishingCompleted();
  else if (away > Distance)
    Cancel();
}

// Only to who faces the water. A cast waits until the blow before it is over.
void FishingAreaActive::offerCast() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (castLeft_ > 0) {
    castLeft_ -= Clock::FrameTime();
    Trigger->InSpected = true;
    if (player && player->FishedArea == this && !isFightingFish && holdsRod(*player)) player->Attack();
  } else if (HookedPoint && player) {
    const bool isToTheRight = HookedPoint->Position().x > player->object().Position().x;
    Trigger->InSpected = isFightingFish || isToTheRight != (player->object().Scale().x < 0);
  }
}

// --- the catch

void FishingAreaActive::FishingCompleted() {
  if (const Ref<LineBait> line = Find::First<LineBait>()) line->CompletedFishing();
  Cancel();
  if (Quorvel.HUD && Quorvel.HUD->Interactives) Quorvel.HUD->Interactives->ClearPressObtion();
  if (!Quorvel.itemManager) return;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const Ref<ItemData> caught = drawCatch(Played::Inventory() ? Played::Inventory()->SkilledValue : SkilledValuesData());
  if (!caught) return;
  count(*caught);
  Quorvel.itemManager->DropItem(caught, 1, (player ? player->object() : object()).Position(), true, true, 10000, "", {},
                                false, false);
  if (player) reward(*player, caught->Price);
  PlayOneOf(CompleteSound, object().Position());
}

Ref<ItemData> FishingAreaActive::drawCatch(const SkilledValuesData& skills) const {
  const Ref<ItemData> bitten = Chance::Pick(Fishs);
  if (!bitten) return {};
  std::string key = bitten->ItemKey;
  if (isLucky(skills.SkillFishingJunkDecrease) && !Facade::IsFish(key)) {
    Log::Info(key, " Not a fish!");
    Log::Info("Give Fish because of junk decrease ", skills.SkillFishingJunkDecrease * 100, '%');
    key = "FISH";
  }
  if (isLucky(skills.SkillGoldFishPercent)) {
    Log::Info("Change fish to gold fish");
    key = "FISH2";
  }
  if (isLucky(skills.SkillRareFishPercent)) key = Chance::Pick(Kinds::Get().RareFish);
  return Quorvel.itemManager->GetItemDataByItemKey(key);
}

void FishingAreaActive::count(const ItemData& caught) {
  if (!Facade::IsFish(caught.ItemKey)) return;
  Quorvel.AddScore("fishing", 1);
  if (++fishCount >= 10) Achieve("ACHIEVEMENT_1_16");
}

void FishingAreaActive::reward(PlayerCharacter& angler, int price) {
  const bool isByTrade = static_cast<JobsName>(angler.Status.JobIndex) == JobsName::Fisherman;
  angler.ApplyEXP(static_cast<float>(isByTrade ? 2 * price : price));
  if (isByTrade) angler.ApplyJobEXP(static_cast<float>(Chance::Whole(price / 2, 2 * price)));
}
