#include "skills/jobs/farmer/field_work.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/clock/game_world.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "items/inventory/players_belongings.h"
#include "items/trade/loot.h"
#include "npcs/registry/npc_manager.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"
#include "skills/skill_manager.h"
#include "world/farming/fertilizer.h"

DESCRIBE(SkillPlantingThing, SkillBase) { FIELDS(PlantsItem) }
DESCRIBE(FarmRainCall, SkillBase) { FIELDS(ThunderObj) }
DESCRIBE(SkillGiveFartilizer, SkillBase) { FIELDS(FX) }
DESCRIBE(SkillBeFull, SkillBase) {}
DESCRIBE(SkillAddBigSprinkler, SkillBase) { FIELDS(key) }
DESCRIBE(SkillBigSprinkler, Component) {}
DESCRIBE(SkillSellAllFarmProduct, SkillBase) { FIELDS(Truck) }

void SkillPlantingThing::started() {
  begin();
  const int kinds = Numbers::ToInt(Values().SkilledPointPlus);
  if (kinds < 1 || kinds > 5 || kinds > std::ssize(PlantsItem)) return;
  Caster::Give(PlantsItem[static_cast<size_t>(Chance::Whole(0, kinds))], 5);
}

void FarmRainCall::started() {
  begin();
  if (Quorvel.world) Quorvel.world->StartRain(LifeTime, false);
}

void FarmRainCall::frame() {
  if (!liveOn() || Quorvel.TimeScale <= 0) return;
  const bool hasSky = Quorvel.SceneConfig && Quorvel.SceneConfig->HasSky;
  if (hasSky && CountTo(timeTmpAttack, 0.5f, GameFrameTime())) strike();
  if (static_cast<float>(HitCounter) > Values().SkilledHitCount) object().Destroy();
}

void FarmRainCall::strike() {
  const SkilledValuesData& v = Values();
  DamagePackage hit = Caster::Hit(v.SkilledDamage + Caster::Damage() * (v.SkilledDamagePercent + 1));
  hit.PureDamage = true;
  for (const Ref<Object>& enemy : Targets::Enemies()
                                      .With<CharacterSystem>()
                                      .Within(v.SkilledRanged, object().Position())
                                      .First(std::min(v.SkilledHitCount, 1.0f))) {
    SpawnEffect(ThunderObj, enemy->Position(), 3);
    PlaySoundFX();
    StrikeDirectly(enemy, hit);
    ++HitCounter;
  }
}

void SkillGiveFartilizer::started() {
  begin();
  if (FX) Mirror(*FX, Caster::Facing());
  const Vec3 aim = object().Position() - Vec3(1.2f * Caster::Facing(), 0);
  for (const Ref<CanReceiveFertilizer>& plant : Find::All<CanReceiveFertilizer>())
    if (Distance(plant->object().Position(), aim) <= Values().SkilledRanged)
      plant->Receiving(Values().SkilledPointPlus);
  if (Quorvel.ShowDebugObj) DebugGUI::DrawMark(aim.xy(), Colors::Red, 0.02f, 1);
}

void SkillBeFull::started() {
  beginOnce(7);
  if (!Quorvel.npcManger) return;
  for (NPCFollower& follower : Quorvel.npcManger->FollowerList) {
    follower.FoodAround = 10;
    follower.IsHungry = false;
    follower.HungryEat = follower.HungryEatMax;
    follower.HungryCount = 0;
  }
}

void SkillAddBigSprinkler::started() {
  beginOnce(3);
  if (!Quorvel.SceneConfig || !Quorvel.SceneConfig->CanPlant || !Quorvel.Player()) {
    Warn("Unable to place at this location.", "ไม่สามารถวางได้ที่จุดนี้");
    return object().Destroy();
  }
  Quorvel.Player()->SpawnThing(key);
}

void SkillSellAllFarmProduct::started() {
  beginOnce(0);
  Log::Info("Sell all!!!");
  if (!Played::Inventory()) return;
  const std::shared_ptr<SkillData> skill = SkillManager::Find("MAG_6");
  const float factor = skill && skill->GetSkillValues() ? skill->GetSkillValues()->SkilledPointPlus : 1;
  const BulkSale sale(StacksInTheBag([](ItemData& item) { return Quorvel.IsFarmProduct(&item); }),
                      [](const ItemCollector& stack) { return stack.GetSellPrice(false); });
  for (const BulkSale::Lot& lot : sale.Lots)
    Log::Info(lot.Stack->Item->Name, " x <color=yellow>", factor * static_cast<float>(lot.Worth), "</color> x ",
              factor * 100, "%");
  const float total = factor * static_cast<float>(sale.Worth);
  if (total <= 0) return Warn("You don't have farm products", "คุณไม่มีผลผลิตทางการเกษตร", "farmsell");
  Quorvel.AddActionText("+" + Numbers::Grouped(total, 0), Quorvel.MoneyIcon, "", 10, true);
  sale.Close(Numbers::ToInt(total));
  Log::Info("Has Price all <color=yellow>", total, "</color>");
  SpawnEffect(Truck, object().Position(), 3);
}
