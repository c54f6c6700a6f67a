#include <functional>

#include "characters/status/character_buff_manager.h"
#include "core/game_data.h"
#include "engine/drawing/sprite.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "world/vehicles/bike.h"
#include "world/yard_test.h"

// Each item of the game's own data is used, and does what its paper says. Seeds and what is put down have their own.
class EveryItemTest : public YardTest {
 protected:
  static std::vector<Ref<ItemData>> all(const std::function<bool(const ItemData&)>& fits) {
    std::vector<Ref<ItemData>> items = Quorvel.itemManager->Items;
    std::erase_if(items, [&](const Ref<ItemData>& one) { return !fits(*one); });
    EXPECT_FALSE(items.empty());
    return items;
  }
  void take(const ItemData& one) {
    game_->Send("Hold", one.ItemKey);
    frames(2);
  }
  void strip() {
    bag().UnEquipAll();
    frames(2);
  }
};

TEST_F(EveryItemTest, FoodFeedsHealsAndBuffs) {
  CharacterStatus& status = player().Status;
  status.STR = status.AGI = status.INT = 99;
  frames(2);
  for (const Ref<ItemData>& food : all([](const ItemData& one) { return one.Type == EquipType::Eatable; })) {
    SCOPED_TRACE(food->ItemKey);
    const ItemEquipData& meal = food->Mod;
    Quorvel.RestartBuff();
    player().HealthPoint = status.Food = status.Energy = 5;
    status.Infected = 0.5f;
    give(food->ItemKey, 1);
    const int before = bag().GetItemNumber(food->ItemKey);
    bag().EquipItem(bag().GetCollector(food->ItemKey), true);

    EXPECT_EQ(bag().GetItemNumber(food->ItemKey), before - 1);
    EXPECT_FLOAT_EQ(status.Food, 5 + meal.Food + meal.FoodPercent * status.FoodMax);
    EXPECT_FLOAT_EQ(status.Energy, 5 + meal.Energy + meal.EnergyPercent * status.EnergyMax);
    EXPECT_FLOAT_EQ(player().HealthPoint, 5 + static_cast<float>(meal.HP) + meal.HPPercent * player().HealthPointMax);
    EXPECT_FLOAT_EQ(status.Infected, 0.5f + meal.Infected);
    EXPECT_EQ(Quorvel.gameData->Buffs->IsStacked(BuffType::Damage), meal.Buff_Damage > 0);
    EXPECT_EQ(Quorvel.gameData->Buffs->IsStacked(BuffType::Defend), meal.Buff_Defend > 0);
    const bool doesMore = status.STR == 1 || bag().EatPill();
    EXPECT_TRUE(status.Food > 5 || status.Energy > 5 || player().HealthPoint > 5 || doesMore) << "it does nothing";
    status.STR = 99;
    Quorvel.playerManager->RemoveEvented("EATPILL");
  }
}

TEST_F(EveryItemTest, ItsPaperIsEnglishInTheEnglishGame) {
  Quorvel.Language = GameLanguage::EN;
  constexpr const char* kThai = "\xE0\xB8";
  for (const Ref<ItemData>& one : all([](const ItemData&) { return true; })) {
    const std::string paper = one->NameNow() + one->DescriptionENG + one->Mod.GetModText(one->Type, nullptr);
    EXPECT_EQ(paper.find(kThai), std::string::npos) << one->ItemKey << ": " << paper;
  }
}

TEST_F(EveryItemTest, WhatIsWornGivesItsValues) {
  using enum EquipType;
  auto isWorn = [](const ItemData& one) {
    return one.Type >= BodyEquip && one.Type <= BracerEquip && one.Type != NPC && one.Type != PrimaryHandEquip;
  };
  player().Status.INT = 99;
  strip();
  const float defend = player().Defend, damage = player().Damage, pace = player().RealMoveSpeed;
  const float space = bag().SpaceLimited;
  for (const Ref<ItemData>& piece : all(isWorn)) {
    SCOPED_TRACE(piece->ItemKey);
    const ItemEquipData& mod = piece->Mod;
    take(*piece);
    ASSERT_TRUE(bag().IsEquiped(piece));
    EXPECT_EQ(player().Defend > defend, mod.Defend > 0);
    EXPECT_EQ(player().Damage > damage, mod.Damage > 0 || mod.IntMult > 0);
    EXPECT_EQ(player().RealMoveSpeed > pace * 1.01f, mod.MoveSpeed > 0 && !mod.OnlyNight) << "by day";
    EXPECT_FLOAT_EQ(bag().SpaceLimited, space + mod.SpacePlus);
    EXPECT_FLOAT_EQ(bag().BlockRateAll, mod.BlockRate);
    EXPECT_FLOAT_EQ(player().SickPrevent, mod.SickPrevent);
    EXPECT_LE(mod.SickPrevent, player().RainInfected) << "more than all of the rain";
    EXPECT_TRUE(piece->DataEffect == 0 || bag().IsDataEffectPassed(piece->DataEffect));
    strip();
  }
}

TEST_F(EveryItemTest, WeaponsHurtAndSpendTheirAmmunition) {
  using enum DoActionType;
  auto isWeapon = [](const ItemData& one) {
    const DoActionType use = one.Mod.UseType;
    return one.Type == EquipType::PrimaryHandEquip && (use == MeleeAttack || use == Throw || use == Magic);
  };
  for (const Ref<Object>& rat : Find::Tagged("Enemy")) rat->Destroy();
  player().Immortal = true;
  for (const Ref<ItemData>& weapon : all(isWeapon)) {
    SCOPED_TRACE(weapon->ItemKey);
    standAt(60);
    const Vec3 place = player().object().Position() + Vec3(weapon->Mod.UseType == MeleeAttack ? 1 : 5, 0);
    const Ref<NPCCharacter> boar = Object::Copy(Templates::Load("NPCS/WILD"), place)->Get<NPCCharacter>();
    boar->AI->SetEnabled(false);
    frames(1);
    const float health = boar->HealthPoint = boar->HealthPointMax = 1e6f;
    if (weapon->Mod.Consume) give(weapon->Mod.Consume->ItemKey, 40);
    take(*weapon);
    const int rounds = bag().GetItemNumber(weapon->Mod.Consume);
    for (int frame = 0; frame < 900 && boar->HealthPoint == health; ++frame) {
      player().Status.Energy = 100;
      player().Attack();
      frames(1);
    }
    EXPECT_LT(boar->HealthPoint, health);
    if (weapon->Mod.Consume) {
      EXPECT_LT(bag().GetItemNumber(weapon->Mod.Consume), rounds);
    }
    boar->object().Destroy();
  }
}

TEST_F(EveryItemTest, AnimalsVehiclesAndHaircutsComeWhenTheyAreBought) {
  using enum EquipType;
  const Ref<CharacterInventory> shop = thing<CharacterInventory>();
  bag().AddMoney(1000000);
  for (const Ref<ItemData>& one :
       all([](auto& i) { return i.Type == NPC || i.Type == Pet || i.Type == Bike || i.Type == Hair; })) {
    SCOPED_TRACE(one->ItemKey);
    ASSERT_TRUE(shop->Buy(bag(), one, 1));
    frames(2);
    if (one->Type == Hair) {
      EXPECT_EQ(bag().HairObj->Image, one->Mod.Hair);
    } else if (one->Type == Bike) {
      EXPECT_EQ(Find::All<::Bike>().back()->Key, one->ItemKey);
    } else {
      EXPECT_EQ(Quorvel.npcManger->FollowerList.back().NPCKey, one->ItemKey);
    }
  }
}
