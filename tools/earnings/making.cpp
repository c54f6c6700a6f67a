#include "devtools/walks/outfits.h"
#include "items/crafting/craft_recipe.h"
#include "trades.h"

using namespace LateGame::Steps;

namespace {
// Stands at its stoves or its bench, and makes whatever pays best there.
class Making : public Trade {
 public:
  Making(int32_t level, std::string station, int count) : level_(level), kind_(std::move(station)), count_(count) {}

  void Prepare() override {
    travel("home");
    if (kind_ == "Stove" || kind_ == "JaysKitchen") becomeCook();
    for (int i = 0; i < count_; ++i) build(i);
    const int32_t number = static_cast<int32_t>(most(*best()->Recipe));
    for (const ItemInNeed& need : best()->Recipe->ItemNeeds)
      Bag().AddItemByItemData(need.Chosen()->Item, need.RemoveAfterUsed ? number * need.Chosen()->Num : count_, "", {},
                              false);
    Bag().AddMoney(1000000);
  }
  void Work(Takings&) override {
    for (const Ref<CrafterSystem>& station : stations_) {
      if (!station->MyCrafts.empty()) station->GetComplated(station->MyCrafts.front()->RecipeInstance);
      if (station->MyCrafts.empty() && station->Craft(offerOf(*station, best()->Recipe->ItemKey), 1))
        Bag().Pay(best()->Recipe->Price);
    }
  }
  void Finish() override {
    for (const Ref<CrafterSystem>& station : stations_)
      while (!station->MyCrafts.empty()) station->CancelQue(0);
  }

 private:
  void becomeCook() {
    Outfits::Give(level_, static_cast<int32_t>(JobsName::Chef));
    for (const auto& [skill, atFirst] : {std::pair("CHEF4", 15), {"CHEF2", 8}})
      SkillManager::OfGame()->GetSkillData(skill)->Level = std::clamp((level_ - atFirst) / 8 + 1, 0, 5);
  }
  void build(int number) {
    const Ref<CrafterSystem> station = Object::Copy(Templates::Load("Stations/" + kind_))->Get<CrafterSystem>();
    station->KeySuffix = Str("earnings", number);
    station->PreInventory = Bag();
    station->IsRestored = true;
    stations_.push_back(station);
    LateGame::Pass(0.5f);
  }
  // How many can be made in a day: there is only so much time, and of what no shop sells only what half a day brings
  // in.
  double most(const CraftRecipe& recipe) const {
    static const std::map<int32_t, double> halfADay = {{1, 150}, {6, 400}, {15, 1500}, {28, 3000}, {44, 7500}};
    double own = 0;
    for (const ItemInNeed& need : recipe.ItemNeeds)
      if (const std::string& key = need.Chosen()->Item->ItemKey; need.RemoveAfterUsed && !Worth::IsOnAShelf(key))
        own += need.Chosen()->Num * Worth::Sold(key);
    const double inTime = count_ * Quorvel.timer->SecPerDay / (recipe.TimeBuild * recipe.FoodTimeFactor());
    return std::floor(own > 0 ? std::min(inTime, At(halfADay, level_) / own) : inTime);
  }
  double gain(const CraftRecipe& recipe) const {
    double sum = recipe.NumResult * Worth::Sold(recipe.ItemKey) - recipe.Price;
    for (const ItemInNeed& need : recipe.ItemNeeds)
      if (need.RemoveAfterUsed) sum -= need.Chosen()->Num * Worth::Bought(need.Chosen()->Item->ItemKey);
    return sum * most(recipe);
  }
  CraftOffer best() {
    if (best_) return best_;
    for (const CraftOffer& offer : stations_[0]->GetCraftAble())
      if (offer->Recipe && (!best_ || gain(*offer->Recipe) > gain(*best_->Recipe))) best_ = offer;
    return best_;
  }
  static CraftOffer offerOf(CrafterSystem& station, const std::string& key) {
    for (const CraftOffer& offer : station.GetCraftAble())
      if (offer->Recipe && offer->Recipe->ItemKey == key) return offer;
    return nullptr;
  }

  int32_t level_;
  std::string kind_;
  int count_;
  CraftOffer best_;
  std::vector<Ref<CrafterSystem>> stations_;
};

struct Cooking : Making {
  explicit Cooking(int32_t level) : Making(level, "Stove", std::min(1 + level / 10, 4)) {}
};
struct Carpentry : Making {
  explicit Carpentry(int32_t level) : Making(level, "Workbench", 1) {}
};
struct Smithing : Making {
  explicit Smithing(int32_t level) : Making(level, "Forge", 1) {}
};
struct Stewing : Making {
  explicit Stewing(int32_t level) : Making(level, "JaysKitchen", 1) {}  // where a cook learns
};
const bool makingIsKnown = Trade::Add<Cooking>("cooking") && Trade::Add<Carpentry>("carpentry") &&
                           Trade::Add<Smithing>("smithing") && Trade::Add<Stewing>("stewing", 10);
}  // namespace
