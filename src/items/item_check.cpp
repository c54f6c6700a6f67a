#include <algorithm>
#include <set>

#include "core/quorvel.h"
#include "engine/data/data_files.h"
#include "engine/data/data_place.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "items/crafting/character_repair.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/screens/gui_craft_loader.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_upgrade_item.h"
#include "items/trade/chests.h"
#include "items/trade/shops.h"
#include "skills/skill_manager.h"

// What items, recipes, stations and their screens silently rely on. Data that breaks it would load, and then lose or
// double what the player owns, or hide a button.

namespace {
class ItemInspection {
 public:
  DataPlace Place;  // of what is looked at now

  void OfItem(const ItemData& item) {
    using enum EquipType;
    const std::string& key = item.ItemKey;
    const bool isClothing =
        item.Type == BodyEquip || (item.Type >= SecondaryHandEquip && item.Type <= BracerEquip && item.Type != NPC);
    const bool isCreature = item.Type == NPC || item.Type == Bike || item.Type == Pet;
    ofKey(key);
    demand(!item.Name.empty() && !item.NameENG.empty(), key, "Name", "is needed in Thai and in English");
    demand(!item.Description.empty() && !item.DescriptionENG.empty(), key, "Description",
           "is needed in Thai and in English");
    demand(keys_.insert(key).second, key, "ItemKey", "another item has it already");
    demand(!item.Stack || !(isClothing || item.CanUpgrade), key, "Stack",
           "what is worn or forged lies there one by one");
    demand(!isClothing || item.Mod.AtkSpeed != 1 || item.Mod.MoveSpeed != 1, key, "Mod.AtkSpeed",
           "it and MoveSpeed add to the wearer's speeds; plain clothes have 0");
    demand(!item.CanUpgrade || item.DataMax <= 0, key, "CanUpgrade",
           "the level and the meter of DataMax are one number");
    demand(!item.WeightCarryEffect || item.DataMax > 0, key, "WeightCarryEffect", "needs a DataMax");
    demand(!isCreature || item.Mod.GetSpawnObject(0), key, "Mod.ObjectSpawn", "must name what is bought");
  }

  void OfRecipe(const CraftRecipe& recipe) {
    if (!recipe.ItemResult) return demand(false, "a recipe", "ItemResult", "is missing");
    const std::string& name = recipe.ItemResult->ItemKey;
    demand(made_.insert(name).second, name, "ItemResult", "another recipe makes it already");
    if (!recipe.ItemKey.empty()) ofKey(recipe.ItemKey);
    demand(recipe.TimeBuild > 0, name, "TimeBuild", "must be above 0");
    for (const ItemInNeed& need : recipe.ItemNeeds)
      for (const ItemStack& one : need.Optional) ofMaterial(name, "ItemNeeds", one->Item, one->Num);
  }

  void OfStation(const CrafterSystem& station, const CraftingManager& book) const {
    const std::string& name = station.object().Name();
    for (const Ref<ItemData>& item : station.Crafts) {
      if (!item) continue;  // that is told already
      const Shared<CraftRecipe> recipe = book.FindCraftByItem(item);
      demand(recipe && recipe->Mode != CraftMode::Reparing, name, "Crafts", Str("no recipe makes ", item->ItemKey));
    }
    demand(!station.Get<CharacterRepair>() || station.WaitingForPick, name, "WaitingForPick",
           "repairs must be collected");
  }

  // Two with the same suffix would overwrite each other.
  void OfScene(const Object& top) {
    for (const Ref<CrafterSystem>& station : top.GetAllBelow<CrafterSystem>())
      demand(!station->KeySuffix.empty() && stations_.insert(station->KeySuffix).second, station->object().Name(),
             "KeySuffix", "each station of a scene needs one of its own");
    for (const Ref<CharacterInventory>& chest : top.GetAllBelow<CharacterInventory>())
      demand(!chest->SelfSave || chests_.insert(chest->KeySuffix).second, chest->object().Name(), "KeySuffix",
             "each chest of a scene needs one of its own");
    for (const Ref<CopyChest>& copy : top.GetAllBelow<CopyChest>()) ofMirror(copy->TargetChest);
    for (const Ref<CopyItemChest>& copy : top.GetAllBelow<CopyItemChest>()) ofMirror(copy->Get<CharacterInventory>());
  }

  void OfScreens(const Object& top) const {
    for (const Ref<GUIItem>& slot : top.GetAllBelow<GUIItem>())
      demand(slot->ButtonOptions.empty() || slot->ButtonOptions.size() >= 7, top.Name(), "GUIItem.ButtonOptions",
             "needs 7 entries");
    for (const Ref<GUIDetail>& paper : top.GetAllBelow<GUIDetail>())
      demand(paper->ButtonOptions.size() >= 9, top.Name(), "GUIDetail.ButtonOptions", "needs 9 entries");
    for (const Ref<GUICraftRecipe>& row : top.GetAllBelow<GUICraftRecipe>())
      demand(row->Mode.size() >= 4, top.Name(), "GUICraftRecipe.Mode", "needs 4 entries");
    for (const Ref<GUIUpgradeItem>& forge : top.GetAllBelow<GUIUpgradeItem>()) {
      demand(forge->ItemsNeededs.size() >= GUIUpgradeItem::kLevelsPriced, top.Name(), "ItemsNeededs", "needs 10 lists");
      for (const ItemNeedList& step : forge->ItemsNeededs)
        for (const ItemUpgradeNeeded& need : step.ItemsNeeded)
          ofMaterial(top.Name(), "ItemsNeededs", need.Item, need.Count);
    }
  }

 private:
  void demand(bool holds, std::string_view name, std::string_view field, std::string_view rule) const {
    Place.Demand(holds, name, field, rule);
  }
  void ofKey(const std::string& key) const {
    demand(Facade::IsUpperChar(key) && key.find_first_of(" ,|#*^&!@+$<") == key.npos, key, "ItemKey",
           "needs a capital letter, and none of the signs that saves are cut at");
  }
  void ofMaterial(std::string_view name, std::string_view field, const Ref<ItemData>& item, int32_t count) const {
    if (item) demand(count <= 1 || item->Stack, name, field, Str("several of ", item->ItemKey, " must share a stack"));
  }
  void ofMirror(const Ref<CharacterInventory>& chest) const {
    if (chest) demand(!chest->SelfSave, chest->object().Name(), "SelfSave", "a mirrored chest would wipe the other");
  }

  std::set<std::string> keys_, made_, stations_, chests_{""};  // the player's bag has none in data
};

// Looks for goods that somebody could buy in one place and sell at a profit in another, for ever. All is told in shares
// of a thing's price; a festival doubles both sides.
class DealInspection {
 public:
  DealInspection() {
    for (const Ref<JobSkills>& job : Templates::All<JobSkills>("Skills/Jobs")) traders_.push_back(bestOf(*job));
  }

  void OfBuyer(const Object& top) {
    for (const Ref<CharacterInventory>& buyer : top.GetAllBelow<CharacterInventory>())
      byThePiece_ = std::max(byThePiece_, buyer->PriceSellMult);
    for (const Ref<GlobalSell>& scale : top.GetAllBelow<GlobalSell>())
      forProducts_ = std::max(forProducts_, scale->SellPriceMult);
  }

  void OfShop(const CharacterInventory& shop, const DataPlace& place) const {
    const auto inspect = [&](const Ref<ItemData>& item) {
      if (!item) return;  // that is told already
      for (const Trader& trader : traders_)
        if (const float cost = shop.PriceMult * (1 - trader.Discount), gain = gainOf(item, trader);
            gain > cost + 0.001f)
          place.Demand(false, shop.object().Name(), "PriceMult",
                       Str("a ", trader.Name, " buys ", item->ItemKey, " here for ", cost,
                           " of its price and sells it for ", gain));
    };
    for (const ItemStack& stack : shop.Items) inspect(stack->Item);
    if (const Ref<CharacterSpecificShop> chosen = shop.Get<CharacterSpecificShop>())
      std::ranges::for_each(chosen->Items, inspect);
    if (const Ref<SpecialItemInInventory> ofMonths = shop.Get<SpecialItemInInventory>())
      std::ranges::for_each(ofMonths->SpecialItems, inspect, &SpecialItem::Item);
  }

 private:
  struct Trader {
    std::string Name;
    float Discount = 0, Better = 0, Farm = 0, Fish = 0, Truck = 0;  // what the skills give at their best
  };

  static Trader bestOf(const JobSkills& job) {
    Trader best{.Name = job.Job.NameEng};
    for (const SkillData& skill : job.Skills)
      for (const SkilledValuesData& level : skill.SkillActives.LevelValues) {
        best.Discount = std::max(best.Discount, level.SkilledDiscountPercent);
        best.Better = std::max(best.Better, level.SkilledBestSellPercent);
        best.Farm = std::max(best.Farm, level.SkilledSellFarmPercent);
        best.Fish = std::max(best.Fish, level.SkillSellFishPercent);
        if (skill.Skill && skill.Skill->ItemKey == "MAG_6") best.Truck = std::max(best.Truck, level.SkilledPointPlus);
      }
    return best;
  }

  // At one's own stall a customer pays up to half as much again.
  float gainOf(const Ref<ItemData>& item, const Trader& trader) const {
    constexpr float kHaggled = 1.5f;
    const bool isProduct = Facade::IsFarmProduct(item);
    float share = byThePiece_ * std::max(kHaggled, isProduct ? trader.Truck : 0);
    if (isProduct) share = std::max(share, forProducts_);
    if (Facade::IsFish(item->ItemKey)) share += trader.Fish * kHaggled;
    return share * (1 + trader.Better) * (isProduct ? 1 + trader.Farm : 1);
  }

  std::vector<Trader> traders_;
  float byThePiece_ = 0, forProducts_ = 0;
};

const bool itemsAreChecked = DataFiles::AddReader("templates/Game/Recipes.json", [] {
  const Ref<CraftingManager> book = Templates::Load<CraftingManager>("Game/Recipes");
  if (!book) return;
  ItemInspection inspection;
  for (size_t i = 0; i < book->Recipes.size(); ++i) {
    inspection.Place = DataPlace::OfTemplate("Game/Recipes").Entry("Recipes", i);
    inspection.OfRecipe(*book->Recipes[i]);
  }
  DealInspection deals;
  for (const std::string& path : Templates::Paths("")) {
    const Ref<Object> top = Templates::Load(path);
    inspection.Place = DataPlace::OfTemplate(path);
    if (const Ref<ItemData> item = top->Get<ItemData>()) inspection.OfItem(*item);
    if (const Ref<CrafterSystem> station = top->Get<CrafterSystem>()) inspection.OfStation(*station, *book);
    if (path.starts_with("GUI/")) inspection.OfScreens(*top);
    deals.OfBuyer(*top);
  }
  for (const std::string& scene : Scenes::List()) {
    ItemInspection ofScene;
    DataPlace::InspectScene(scene, [&](const Object& top, const DataPlace& place) {
      ofScene.Place = place;
      ofScene.OfScene(top);
      deals.OfBuyer(top);
    });
  }
  for (const std::string& path : Templates::Paths("NPCS"))
    if (const Ref<CharacterInventory> shop = Templates::Load(path)->Get<CharacterInventory>())
      deals.OfShop(*shop, DataPlace::OfTemplate(path));
});
}  // namespace
