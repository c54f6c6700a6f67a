#include "characters/damage/damage_package.h"
#include "engine/data/templates.h"
#include "hud/hud_test.h"
#include "hud/panels/gui_status.h"
#include "items/inventory/item_equip.h"

using StatusTest = PlayerHudTest;

TEST_F(StatusTest, TheAttackIsExplainedByWhatAddsToIt) {
  const Ref<GUIStatus> status = Object::Copy(Templates::Load("HUD/Status"))->Get<GUIStatus>();
  const Ref<GUIMiniDetail> breakdown = status->object().GetBelow<GUIMiniDetail>();
  Quorvel.Language = GameLanguage::EN;
  CharacterInventory& bag = *player->Inventory;
  const Ref<ItemEquip> hand = thing<ItemEquip>();
  hand->SetEnabled(false);
  hand->Primary = true;
  hand->Collector = std::make_shared<ItemCollector>();
  hand->Collector->Item = thing<ItemData>();
  hand->Collector->Item->Mod.Damage = 25;
  bag.ItemEquipment = {hand};
  bag.SkilledValue.SkilledRangedDamagePercent = bag.SkilledValue.SkillDamageWithoutWeaponPercent = 0.2f;
  player->Status.INT = 5;
  player->Damage = 40;
  const struct {
    DamagesType weapon;
    float equipment, intelligence;
    const char *total, *parts;
  } rows[] = {{DamagesType::Watering, 0, 0, "40", "40</color>"},
              {DamagesType::Projectile, 30, 0, "35<color=#611111>+5</color>", "10</color>+25+<color=red>5</color>"},
              {DamagesType::Slash, 25, 0, "35<color=#611111>+5</color>", "10</color>+25+<color=red>5</color>"},
              {DamagesType::Projectile, 32.5f, 0.5f, "37.5<color=blue> + 2.5</color>",
               "7.5</color>+25+<color=red>5</color>+<color=blue>2.5</color>"}};
  for (const auto& row : rows) {
    hand->Collector->Item->Mod.DamageType = row.weapon;
    bag.DamageAll = row.equipment;
    bag.IntelligentMultAll = row.intelligence;
    status->frame();
    breakdown->frame();
    EXPECT_EQ(status->DamageText->Text, row.total);
    EXPECT_EQ(breakdown->Atk->Text, Str("Damage : <color=#eb6e34>", row.parts));
  }

  player->Status.Point = 1;
  status->UpgradeINT();
  status->UpgradeINT();
  EXPECT_EQ(player->Status.INT, 6);
}
