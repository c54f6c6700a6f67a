#include <set>

#include "core/ext/ext.h"
#include "items/crafting/crafter_system.h"
#include "items/pickups/drop_on_dead.h"
#include "items/trade/shops.h"
#include "npcs/ai/bosses.h"
#include "npcs/character/npc_character.h"
#include "quests/log/npc_quest_list.h"
#include "quests/story/last_boss_manager.h"
#include "skills/skill_manager.h"
#include "world/events/spawner.h"
#include "world/farming/holes.h"
#include "world/farming/plant.h"
#include "world/fishing/fishing_area_active.h"
#include "world/interaction/interactive_options.h"
#include "world/interaction/interactive_trigger.h"
#include "world/props/breakables.h"
#include "world/resources/consume_object.h"
#include "world/resources/first_find.h"
#include "world/resources/resource_havest.h"
#include "world/resources/resource_object.h"
#include "world/sea/pirate_ship.h"
#include "world/sea/wave_battle.h"
#include "world/yard_test.h"

// Follows all ways in which the game's data gives something, from what stands in the places and what a new character
// holds. Gifts by luck or by the calendar don't count: an item must be had by working for it.
class ItemSourcesTest : public YardTest {
 protected:
  using AnyOf = std::vector<std::string>;  // keys of items, or of quests after "done "
  using Needs = std::vector<AnyOf>;

  std::set<std::string> whatCanBeHad() {
    for (const std::string& scene : Scenes::List()) Scenes::Inspect(scene, [&](const Object& top) { meet(top, {}); });
    meetPlayer();
    for (const Ref<ItemData>& one : Quorvel.itemManager->Items) meet(one->Mod.GetSpawnObject(0), {{one->ItemKey}});

    std::set<std::string> had;
    auto isMet = [&](const AnyOf& need) {
      return std::ranges::any_of(need, [&](auto& key) { return had.contains(key); });
    };
    for (size_t before = 1; before != had.size();) {
      before = had.size();
      for (const auto& [gives, needs] : ways_)
        if (std::ranges::all_of(needs, isMet)) had.insert(gives);
    }
    return had;
  }

 private:
  static Needs with(Needs needs, AnyOf more) { return needs.push_back(std::move(more)), needs; }
  static Needs after(const Needs& needs, const std::string& quest) {
    return quest.empty() ? needs : with(needs, {"done " + quest});
  }
  static AnyOf keysOf(const std::vector<Ref<ItemData>>& items) {
    AnyOf keys;
    for (const Ref<ItemData>& one : items) keys.push_back(one->ItemKey);
    return keys;
  }
  void gives(const Ref<ItemData>& one, const Needs& needs) {
    if (one) ways_.emplace_back(one->ItemKey, needs);
  }
  void gives(const std::vector<Ref<ItemData>>& items, const Needs& needs) {
    for (const Ref<ItemData>& one : items) gives(one, needs);
  }
  void gives(const std::vector<DropItem>& rows, const Needs& needs) {
    for (const DropItem& row : rows)
      if (row.DropRate > 0) gives(row.Item, needs);
  }

  void meetPlayer() {
    for (const ItemStack& stack : bag().StarterItem) gives(stack->Item, {});
    meetStation(*player().Crafter, {});
    meet(player().DirtHole, {{"HOE"}});
    for (const auto& skill : SkillManager::OfGame()->SkillDatas) gives(skill->Skill, {});
    for (const char* dish : {"SPAGHETTI", "YUMYUM", "PANANG", "PORKKRAG", "RICEPORK"})
      cook(item(dish), {});  // a cook's
  }

  void meet(const Ref<Object>& thing, const Needs& needs) {
    if (thing) meet(*thing, needs);
  }
  void meet(const Object& thing, const Needs& needs) {
    meetHarvest(thing, needs);
    meetBeings(thing, needs);
    if (const auto station = thing.Get<CharacterCrafter>()) meetStation(*station, needs);
    if (const auto giver = thing.Get<NPCQuestList>())
      for (const auto& quest : giver->QuestAll) meetQuest(*quest, needs);
    if (const auto options = thing.Get<InteractiveOptionsList>())
      for (const InteractiveOption& option : options->Options) meetSeller(thing, option, needs);
    for (const Ref<Object>& child : thing.Children()) meet(*child, needs);
  }

  void meetHarvest(const Object& thing, Needs needs) {
    if (const auto rock = thing.Get<ResourceObject>()) {
      needs.emplace_back();
      for (const Ref<ItemData>& tool : Quorvel.itemManager->Items)
        if (tool->Mod.DamageType == rock->DestroyType) needs.back().push_back(tool->ItemKey);
    }
    if (const auto loot = thing.Get<DropOnDead>()) gives(loot->ItemDrops, needs);
    if (const auto crate = thing.Get<BreakableObject>()) gives(crate->ItemDrops, needs);
    if (const auto body = thing.Get<ConsumeObject>()) gives(body->Items, needs);
    if (const auto hole = thing.Get<DirtHole>()) gives(hole->Drops, needs);
    if (const auto bush = thing.Get<ResourceHavest>()) gives(bush->Item, needs);
    if (const auto find = thing.Get<FirstFind>()) gives(find->Item, needs);
    if (const auto plant = thing.Get<Plant>()) gives({plant->Fruit, plant->Seed}, with(needs, {"HOE"}));
    if (const auto water = thing.Get<FishingAreaActive>())
      gives(water->Fishs, with(needs, keysOf(thing.Get<InteractiveTrigger>()->RequiredCarry)));
  }

  void meetBeings(const Object& thing, const Needs& needs) {
    std::vector<Ref<Object>> comers;
    if (const auto spawner = thing.Get<Spawner>()) comers = spawner->Spawn;
    if (const auto lair = thing.Get<BossSpawner>()) comers.push_back(lair->Boss);
    if (const auto last = thing.Get<LastBossManager>())
      comers.insert(comers.end(), {last->NextFormBoss, last->FinalBoss});
    if (const auto ship = thing.Get<PirateShip>())
      comers.insert(comers.end(), {ship->PiratePerson, ship->PirateRangedPerson});
    if (thing.Get<SpawnerWave>()) gives({item("DEVYJONE"), item("PIRATEHELM2")}, needs);  // the winner's
    if (const auto being = thing.Get<NPCCharacter>()) {
      gives(being->Result, needs);
      comers.insert(comers.end(), {being->NewAge, being->DeadReplace});
    }
    for (const Ref<Object>& comer : comers) meet(comer, needs);
  }

  void meetSeller(const Object& seller, const InteractiveOption& option, const Needs& needs) {
    std::vector<Ref<ItemData>> goods;
    if (option.Method == "OpenShop") goods = seller.Get<CharacterSpecificShop>()->Items;
    if (option.Method == "NPCOpenInventory")
      for (const ItemStack& stack : seller.Get<CharacterInventory>()->Items) goods.push_back(stack->Item);
    for (const Ref<ItemData>& one : goods) gives(one, after(after(needs, option.Quested), one->NeedCompleteQuestKey));
  }

  void meetStation(const CharacterCrafter& station, const Needs& needs) {
    for (const Ref<ItemData>& one : station.Crafts) cook(one, needs);
  }
  void cook(const Ref<ItemData>& result, Needs needs) {
    const Shared<CraftRecipe> recipe = Quorvel.crafter->FindCraftByItem(result);
    for (const ItemInNeed& slot : recipe->ItemNeeds) {
      needs.emplace_back();
      for (const ItemStack& one : slot.Optional) needs.back().push_back(one->Item->ItemKey);
    }
    gives(result, needs);
    for (const ItemStack& rest : recipe->OptionalResults) gives(rest->Item, needs);
  }

  void meetQuest(const NPCQuestInstance& quest, Needs needs) {
    if (!quest.CompleteQuestKey.starts_with("JOBBED")) needs = after(needs, quest.CompleteQuestKey);
    for (const QuestObjective& objective : quest.Objective)
      if (objective.Item) needs = with(needs, {objective.Item->ItemKey});
    ways_.emplace_back("done " + quest.QuestKey, needs);
    for (const QuestReward& reward : quest.QuestRewards) gives(reward.Item, needs);
  }

  std::vector<std::pair<std::string, Needs>> ways_;
};

TEST_F(ItemSourcesTest, EveryItemCanBeHadByPlaying) {
  const std::set<std::string> had = whatCanBeHad();
  const AnyOf neverInABag{"BIGSPRINKERSKILL", "DIGER"};  // a skill and the buffalo put them down
  for (const Ref<ItemData>& one : Quorvel.itemManager->Items)
    EXPECT_NE(had.contains(one->ItemKey), Ext::Has(neverInABag, one->ItemKey))
        << one->ItemKey << ": nobody can come by it, or it is in the list though somebody can";
}
