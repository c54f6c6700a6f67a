#include "skills/jobs/fisherman/catches.h"

#include "characters/status/character_status.h"
#include "core/ext/effects.h"
#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/trade/loot.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"
#include "skills/skill_manager.h"

DESCRIBE(GiveFreeFishs, SkillBase) { FIELDS(FX, RideOffset, Offset) }
DESCRIBE(SellFishAnyPlace, SkillBase) { FIELDS(FX) }
DESCRIBE(RaftSkill, Component) {}
DESCRIBE(CaptainSkill1_Active, Component) { FIELDS(CanGiveSkill, RaftObject, BoatObject) }

namespace {
std::string rareFish() { return Chance::Pick(Kinds::Get().RaftFish); }
bool isFisherman() { return Played::Status() && Played::Status()->JobIndex == static_cast<int>(JobsName::Fisherman); }

bool isOpen(const std::string& key) {
  const std::shared_ptr<SkillData> skill = SkillManager::Find(key);
  return skill && skill->Aviarable;
}
}  // namespace

void GiveFreeFishs::started() {
  if (FX) FX->SetLocalPosition(Caster::Rides() ? RideOffset : Offset);
  beginOnce();
  PlaySoundFX();
  const int count = Chance::Whole(1, Numbers::ToInt(Values().SkilledPointPlus));
  Caster::Give("FISH", count);
  Log::Info("Give Free Fish x ", count);
}

void SellFishAnyPlace::started() {
  if (FX) FX->SetLocalPosition({0, Caster::Rides() ? 2.0f : 0});
  beginOnce();
  const BulkSale sale(
      StacksInTheBag([](const ItemData& item) { return isFisherman() && Quorvel.IsFish(item.ItemKey); }),
      [](const ItemCollector& stack) {
        const int32_t price = stack.GetSellPrice(false);
        Log::Info(price);
        return price;
      });
  Log::Info("Cost Sell <color=yellow>", sale.Worth, "</color>");

  const int pay = Numbers::ToInt(sale.Worth * Values().SkillSellFishAnyPlacePercent);
  if (pay <= 0) {
    Show(FX, false);
    Warn("You have no fishs", "คุณไม่มีปลา");
    Quorvel.PlayErrorSound(true);
    return Caster::CostNothing("S_FISH2");
  }
  sale.Close(pay);
  Quorvel.AddActionText("+" + Numbers::Grouped(pay), Quorvel.HUD ? Quorvel.HUD->IconGold : Picture(), "", 3, true);
  PlaySoundFX();
  Caster::Worked("S_FISH2");
}

Routine RaftSkill::giveFish() {
  co_await Seconds(3);
  if (!isFisherman()) co_return;
  const SkilledValuesData skills = Played::Inventory()->SkilledValue;
  if (skills.SkillFreeFishOnRaft <= 0) co_return;
  for (int count = Chance::Whole(1, Numbers::ToInt(skills.SkillFreeFishOnRaft)); count > 0; --count)
    Caster::Give(skills.SkillRareFishPercent * 100 > static_cast<float>(Chance::Whole(0, 101)) ? rareFish() : "FISH",
                 1);
}

void CaptainSkill1_Active::enabled() {
  if (CanGiveSkill) Run(giveCatch());
}

Routine CaptainSkill1_Active::giveCatch() {
  co_await Until([] { return Quorvel.IsPlayerLoaded(); });
  co_await Seconds(5);
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag || !bag->IsSkillReady("CAPTAIN_1") || !bag->UseSkill("CAPTAIN_1")) co_return;
  bag->SetCooldown("CAPTAIN_1");
  const int count = Chance::Whole(1, 10) * SkillManager::Find("CAPTAIN_1")->Level;
  Log::Info("Captain, Fish <color=yellow>x", count, "</color>");
  for (int given = 0; given < count; ++given) Caster::Give(rareFish(), 1);
  Caster::Earn(count * 100);
  Quorvel.AddActionText("+" + Numbers::Grouped(count * 100), GameIcon(&GameData::MoneyIcon), "", 3, true);
}

void CaptainSkill1_Active::lateFrame() {
  const bool hasBoat = isOpen("CAPTAIN_1");
  if (!hasBoat && !isOpen("S_FISH8")) return;
  Show(BoatObject, hasBoat);
  Show(RaftObject, !hasBoat);
}
