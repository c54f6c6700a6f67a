#include "trades.h"

using namespace LateGame::Steps;

std::map<std::string, Trade::Maker>& Trade::All() {
  static std::map<std::string, Maker> all;
  return all;
}

void Trade::travel(const std::string& scene) {
  constexpr float kWay = 20;  // game seconds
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

void Trade::fight(const Ref<NPCCharacter>& foe, Takings& day) {
  hands_.Hold({});
  const FightTally before = fighter_.Tally();
  fighter_.Fight(foe);
  day.FightSeconds += fighter_.Tally().Seconds - before.Seconds;
  day.Swings += fighter_.Tally().Swings - before.Swings;
  day.Wounds += fighter_.Tally().Wounds - before.Wounds;
  day.BarsLost += fighter_.Tally().BarsLost - before.BarsLost;
}

void Trade::standUp(Takings& day) {
  ++day.Falls;
  Quorvel.Player()->OnRespawn();
  Quorvel.Player()->Reborn();
}
