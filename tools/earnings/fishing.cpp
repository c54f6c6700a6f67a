#include "trades.h"
#include "world/fishing/fishing_area_active.h"
#include "world/interaction/interactive_trigger.h"

using namespace LateGame::Steps;

namespace {
// Sits at the best water that it knows.
class Fishing : public Trade {
 public:
  explicit Fishing(int32_t level) : level_(level) { Days = 3; }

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

const bool fishingIsKnown = Trade::Add<Fishing>("fishing");
}  // namespace
