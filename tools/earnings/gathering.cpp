#include <unordered_set>

#include "trades.h"
#include "world/farming/plant.h"
#include "world/interaction/interactive_trigger.h"
#include "world/resources/resource_havest.h"
#include "world/resources/resource_object.h"

using namespace LateGame::Steps;

namespace {
// Goes round and picks, fells and breaks whatever has grown back. Creatures keep away.
class Gathering : public Trade {
 public:
  explicit Gathering(int32_t level) : level_(level) { Days = 6; }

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
    static const std::map<int32_t, std::vector<std::string>> rounds = {{1, {"home", "ricefield"}},
                                                                       {6, {"wood", "waterfall", "hill", "woodpalm"}},
                                                                       {15, {"hill", "deepwood", "wood"}},
                                                                       {26, {"cave", "hill"}},
                                                                       {35, {"cave", "woodisland", "hill"}},
                                                                       {44, {"island", "cave"}},
                                                                       {52, {"desert", "ufo", "island", "cave"}}};
    const std::vector<std::string>& round = At(rounds, level_);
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

const bool gatheringIsKnown = Trade::Add<Gathering>("gathering");
}  // namespace
