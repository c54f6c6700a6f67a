#include "trades.h"

#include <map>
#include <set>
#include <unordered_set>

#include "devtools/walks/outfits.h"
#include "engine/physics/collider.h"
#include "items/crafting/craft_recipe.h"
#include "items/pickups/item_drop.h"
#include "late_game.h"
#include "npcs/ai/ai_controller.h"
#include "skills/jobs/chef/food_cart.h"
#include "world/farming/plant.h"
#include "world/fishing/fishing_area_active.h"
#include "world/interaction/interactive_trigger.h"
#include "world/resources/resource_havest.h"
#include "world/resources/resource_object.h"

using namespace LateGame::Steps;

namespace {
constexpr float kWay = 20;  // game seconds from place to place

// What a level has come to know. The key is the lowest level of its row.
template <class T>
const T& At(const std::map<int32_t, T>& rows, int32_t level) {
  return std::prev(rows.upper_bound(level))->second;
}
using Places = std::vector<std::string>;

float WayTo(const Component& thing) {
  return Distance(thing.object().Position(), Quorvel.Player()->object().Position());
}
template <class T>
Ref<T> Nearest(auto counts) {
  Ref<T> found;
  for (const Ref<T>& one : Find::All<T>())
    if (counts(*one) && (!found || WayTo(*one) < WayTo(*found))) found = one;
  return found;
}

// --- fights in one place all day, and takes what falls

class Hunting : public Trade {
 public:
  explicit Hunting(int32_t level) : level_(level) {}

  void Prepare() override {
    static const std::map<int32_t, std::string> places = {
        {1, "ricefield"}, {6, "wood"}, {15, "swamp"}, {24, "cave"}, {30, "woodisland"}, {44, "island"}, {52, "desert"}};
    travel(At(places, level_));
  }

  void Work(Takings& day) override {
    const Ref<PlayerCharacter> player = Quorvel.Player();
    if (!player->IsAlive) return standUp(day);
    countFallen(day);
    const Ref<NPCCharacter> foe = Nearest<NPCCharacter>(isFoe);
    if (!foe || WayTo(*foe) > 5) {
      fighter_.Fight({});
      takeLoot(foe ? WayTo(*foe) : 100) || (foe && hands_.WalkTo(foe->object().Position().x, 1));
      return;
    }
    hands_.Hold({});
    const FightTally before = fighter_.Tally();
    fighter_.Fight(foe);
    day.FightSeconds += fighter_.Tally().Seconds - before.Seconds;
    day.Swings += fighter_.Tally().Swings - before.Swings;
    day.Wounds += fighter_.Tally().Wounds - before.Wounds;
    day.BarsLost += fighter_.Tally().BarsLost - before.BarsLost;
  }

 private:
  static bool isFoe(const NPCCharacter& npc) {
    return npc.IsAlive && npc.object().HasTag("Enemy") && !npc.IsPlayerTeam && !npc.IsBoss;
  }
  void countFallen(Takings& day) {
    for (const Ref<NPCCharacter>& foe : living_)
      if (!foe || !foe->IsAlive) ++day.Foes;
    living_ = Find::All<NPCCharacter>();
    std::erase_if(living_, [](const Ref<NPCCharacter>& npc) { return !isFoe(*npc); });
  }
  void standUp(Takings& day) {
    ++day.Falls;
    Quorvel.Player()->OnRespawn();
    Quorvel.Player()->Reborn();
  }

  int32_t level_;
  std::vector<Ref<NPCCharacter>> living_;
};

// --- stands among people. What comes in then, comes by skills alone

class Idling : public Trade {
 public:
  void Prepare() override { travel("village"); }
  void Work(Takings&) override {
    fighter_.Fight({});
    if (const Ref<CartSkill> cart = Find::First<CartSkill>())
      hands_.WalkTo(cart->object().Position().x, 1.5f);
    else
      hands_.Hold({});
  }
};

// --- sits at the best water that it knows

class Fishing : public Trade {
 public:
  explicit Fishing(int32_t level) : level_(level) {}

  void Prepare() override {
    static const std::map<int32_t, std::string> places = {
        {1, "home"}, {6, "waterfall"}, {15, "swamp"}, {28, "raft"}, {44, "island"}};
    static const std::map<int32_t, std::string> rods = {{1, "BETE"}, {15, "BETE2"}, {28, "BETE3"}};
    travel(At(places, level_));
    Shortcut("Hold", At(rods, level_));
  }

  // Four pulls a second while that is no effort.
  void Work(Takings&) override {
    keepCreaturesAway();
    fighter_.Fight({});
    const Ref<FishingAreaActive> spot = Nearest<FishingAreaActive>([](auto&) { return true; });
    ++frame_;
    const CharacterStatus& status = Quorvel.Player()->Status;
    const bool pulls = frame_ % 15 < 5 && status.Energy > status.EnergyMax * 0.3f;
    if (spot->isFightingFish) return hands_.Hold(pulls ? std::set<std::string>{"E"} : std::set<std::string>{});
    if (Quorvel.Player()->IsFishing || WayTo(*spot) < 0.6f) return cast(*spot);
    hands_.WalkTo(spot->object().Position().x, 0.4f);
  }

 private:
  void cast(FishingAreaActive& spot) {
    const bool isRight = spot.HookedPoint->Position().x > Quorvel.Player()->object().Position().x;
    const bool faces = isRight == (Quorvel.Player()->object().Scale().x < 0);
    hands_.Hold(faces ? std::set<std::string>{} : std::set<std::string>{isRight ? "D" : "A"});
    if (faces && !spot.Trigger->InSpected && frame_ % 20 == 0) spot.Trigger->DoActive(Quorvel.Player()->object());
  }

  int32_t level_;
  int frame_ = 0;
};

// --- goes round and picks, fells and breaks whatever has grown back. Creatures keep away.

class Gathering : public Trade {
 public:
  explicit Gathering(int32_t level) : level_(level) { Days = 3; }

  void Prepare() override {
    for (const char* needed : {"AXE2", "PICKAXE2", "AXE", "PICKAXE"}) Shortcut("Hold", needed);
    moveOn();
  }

  void Work(Takings&) override {
    keepCreaturesAway();
    fighter_.Fight({});
    spent_ += Clock::FrameTime();
    if (spent_ > 100 && aim_) givenUp_.insert(aim_);
    if (!aim_ || !isDue(*aim_) || spent_ > 100) {
      if (takeLoot(12)) return;
      aim_ = next();
      spent_ = 0;
      if (!aim_) return moveOn();
    }
    const bool breaks = bool(aim_->Get<ResourceObject>());
    if (!isNear(breaks ? 0.9f : 0.6f)) return;
    breaks ? strike() : pick();
  }

 private:
  static bool isDue(const Object& thing) {
    if (const auto bush = thing.Get<ResourceHavest>()) return bush->Resource > 0;
    if (const auto rock = thing.Get<ResourceObject>()) return rock->IsAlive;
    const auto tree = thing.Get<Plant>();
    return tree && tree->FruitCount > 0 && tree->growFactor >= 0.8f;
  }
  Ref<Object> next() const {
    Ref<Object> found;
    auto look = [&]<class T>(const std::vector<Ref<T>>& all) {
      for (const Ref<T>& one : all)
        if (isDue(one->object()) && !givenUp_.contains(one->object()) &&
            (!found || WayTo(*one) < WayTo(*found->Get<T>())))
          found = one->object();
    };
    look(Find::All<ResourceHavest>());
    if (!found) look(Find::All<ResourceObject>());
    if (!found) look(Find::All<Plant>());
    return found;
  }
  void moveOn() {
    static const std::map<int32_t, Places> rounds = {{1, {"home", "ricefield"}},
                                                     {6, {"wood", "waterfall", "hill", "woodpalm"}},
                                                     {15, {"hill", "deepwood", "wood"}},
                                                     {26, {"cave", "hill"}},
                                                     {35, {"cave", "woodisland", "hill"}},
                                                     {44, {"island", "cave"}},
                                                     {52, {"desert", "ufo", "island", "cave"}}};
    const Places& round = At(rounds, level_);
    hands_.Hold({});
    travel(round[place_++ % round.size()]);
    givenUp_.clear();
  }
  bool isNear(float reach) {
    const float x = aim_->Position().x;
    if (std::abs(Quorvel.Player()->object().Position().x - x) > reach) return hands_.WalkTo(x, reach), false;
    return true;
  }
  void pick() {
    hands_.Hold({});
    const Ref<InteractiveTrigger> offer = aim_->GetBelow<InteractiveTrigger>();
    if (++frame_ % 30 == 0 && offer && !offer->InSpected) offer->DoActive(Quorvel.Player()->object());
  }
  void strike() {
    const bool fells = aim_->Get<ResourceObject>()->DestroyType == DamagesType::Chop;
    const std::string tool = std::string(fells ? "AXE" : "PICKAXE") + (level_ >= 15 ? "2" : "");
    if (!Bag().IsEquiped(tool)) Shortcut("Hold", tool);
    const bool isRight = aim_->Position().x > Quorvel.Player()->object().Position().x;
    const bool faces = isRight == (Quorvel.Player()->object().Scale().x < 0);
    hands_.Hold({faces ? "J" : isRight ? "D" : "A"});
  }

  int32_t level_;
  size_t place_ = 0;
  int frame_ = 0;
  float spent_ = 0;
  Ref<Object> aim_;
  std::unordered_set<Ref<Object>> givenUp_;
};

// --- a field of what one can buy by then: harvested, watered and sown anew once a day

struct Field {
  int plots;
  std::vector<std::string> seeds;
  Places places = {"home"};
};

class Farming : public Trade {
 public:
  explicit Farming(int32_t level) : field_(At(fields(), level)) { Days = 6; }

  void Prepare() override {
    Shortcut("GrantEvent", "BUYFIELD");
    for (const std::string& place : field_.places) {
      travel(place);
      for (int i = 0; i < field_.plots; ++i)
        sow(field_.seeds[static_cast<size_t>(i) % field_.seeds.size()],
            (place == "home" ? 42 : 14) + static_cast<float>(i));
    }
    for (int day = 0; day < 9; ++day) tendAll();
    for (const std::string& seed : field_.seeds) Bag().AddItemByItemData(Item(seed), 500, "", {}, false);
  }
  void Work(Takings&) override { tendAll(); }

 private:
  static const std::map<int32_t, Field>& fields() {
    static const std::map<int32_t, Field> all = {
        {1, {12, {"CARROTSEED", "CORNSEED", "POTATOSEED", "ONIONSEED"}}},
        {6, {24, {"TOMATOSEED", "CHILLISEED", "EGGPLANTSEED", "PINEAPPLESEED"}}},
        {15, {24, {"GRAPESEED", "GRAPEGSEED", "LEMONSEED", "ORANGESEED"}}},
        {28, {30, {"DURIANSEED", "CHERRYSEED", "DRAGONSEED", "GRAPEGSEED"}}},
        {44, {30, {"DURIANSEED", "DURIANSEED", "CHERRYSEED"}, {"home", "ricefield"}}}};
    return all;
  }
  void sow(const std::string& seed, float x) {
    Put("HOE", x);
    if (const Ref<Object> plant = Put(seed, x)) plant->Send("GetWet");
  }

  // A day goes by, away from the field.
  void tendAll() {
    const int64_t dawn = Quorvel.timer->GameTime;
    for (const std::string& place : field_.places) {
      travel(place);
      tend();
    }
    travel("myhouse");
    Quorvel.timer->TimeTravel(
        std::max(0.0f, Quorvel.timer->SecPerDay - static_cast<float>(Quorvel.timer->GameTime - dawn)));
  }
  void tend() {
    std::vector<float> bare;
    std::vector<std::string> again;
    for (const Ref<Plant>& plant : Find::All<Plant>()) {
      if (!plant->Get<ObjectPlaced>()) continue;
      const float x = plant->object().Position().x;
      const std::string seed = plant->Get<ObjectPlaced>()->ItemKey;
      while (plant && plant->FruitCount > 0 && !plant->object().IsDoomed()) {
        Quorvel.Player()->object().SetPosition(Facade::GetGroundTouch({x, 6}) + Vec2(0, 0.05f));
        plant->Havesting(Quorvel.Player()->object());
        LateGame::Pass(0.5f);
      }
      if (plant && !plant->object().IsDoomed()) {
        plant->GetWet();
        continue;
      }
      bare.push_back(x);
      again.push_back(seed);
    }
    for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>()) drop->Select(Quorvel.Player()->object());
    for (size_t i = 0; i < bare.size(); ++i) {
      Bag().RemoveQuietly(Bag().GetCollector(again[i]), 1);
      sow(again[i], bare[i]);
    }
  }

  const Field& field_;
};

// --- stands at its stoves or its bench, and makes whatever pays best there

class Making : public Trade {
 public:
  Making(int32_t level, std::string station, int count) : level_(level), kind_(std::move(station)), count_(count) {}

  void Prepare() override {
    travel("home");
    if (kind_ == "Stove") becomeCook();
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
}  // namespace

void Trade::travel(const std::string& scene) {
  Quorvel.playerManager->Teleport(scene, kWay, "");
  LateGame::Within(60, LateGame::HasArrived);
  CarryAnything();
  static const std::map<std::string, std::string> overTheFace = {
      {"cave", "MASK"}, {"undersea", "DIVEMASK"}, {"desert", "SANDSCARF"}};
  if (const auto wants = overTheFace.find(scene); wants != overTheFace.end()) Shortcut("Hold", wants->second);
}

void Trade::CarryAnything() {
  Bag().SpaceLimitBase = 1e6f;
  LateGame::Pass(1);
}

void Trade::keepCreaturesAway() {
  for (const Ref<AIController>& brain : Find::All<AIController>())
    if (brain->object().HasTag("Enemy")) brain->object().Destroy();
}

bool Trade::takeLoot(float reach) {
  const Ref<ItemDrop> drop =
      Nearest<ItemDrop>([](const ItemDrop& one) { return !one.picked && one.IsPickAble && !one.object().IsDoomed(); });
  if (!drop || WayTo(*drop) > reach) return false;
  if (hands_.WalkTo(drop->object().Position().x, 0.3f)) drop->Select(Quorvel.Player()->object());
  return true;
}

const std::vector<std::string>& Day::Activities() {
  static const std::vector<std::string> all = {"hunting", "fishing",   "gathering", "farming",
                                               "cooking", "carpentry", "smithing"};
  return all;
}

std::unique_ptr<Trade> Trade::Called(const std::string& activity, int32_t level) {
  if (activity == "hunting") return std::make_unique<Hunting>(level);
  if (activity == "fishing") return std::make_unique<Fishing>(level);
  if (activity == "gathering") return std::make_unique<Gathering>(level);
  if (activity == "idling") return std::make_unique<Idling>();
  if (activity == "cooking") return std::make_unique<Making>(level, "Stove", std::min(1 + level / 10, 4));
  if (activity == "carpentry") return std::make_unique<Making>(level, "Workbench", 1);
  if (activity == "smithing") return std::make_unique<Making>(level, "Forge", 1);
  return std::make_unique<Farming>(level);
}
