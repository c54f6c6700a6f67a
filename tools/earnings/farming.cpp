#include "trades.h"
#include "world/farming/plant.h"

using namespace LateGame::Steps;

namespace {
struct Field {
  int plots;
  std::vector<std::string> seeds;
  std::vector<std::string> places = {"home"};
};

// Has a field of what one can buy by then: harvested, watered and sown anew once a day.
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

const bool farmingIsKnown = Trade::Add<Farming>("farming");
}  // namespace
