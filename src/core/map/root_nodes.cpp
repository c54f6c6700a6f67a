#include "core/map/root_nodes.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/log.h"
#include "items/inventory/character_inventory.h"

RECORD(EnteredSceneKey) { FIELDS(SceneKey, SceneFrom, SceneTo) }
DESCRIBE(MapNode, Component) { FIELDS(SceneName, Connected) }
DESCRIBE(RootNodes, Component) { FIELDS(SceneKeys) }

using Nodes = std::vector<Ref<MapNode>>;

void MapNode::AddNode(Ref<MapNode> node) {
  if (!Ext::Has(Connected, node)) Connected.push_back(node);
}
void MapNode::started() {
  for (const Ref<MapNode>& neighbour : Nodes(Connected))
    if (neighbour) neighbour->AddNode(*this);
}
void MapNode::frame() { Available = Quorvel.playerManager && Quorvel.playerManager->IsReached(SceneName); }

void RootNodes::started() {
  for (const Ref<MapNode>& node : object().GetAllBelow<MapNode>())
    if (node->object().IsActive()) Maps.push_back(node);
}

static Ref<MapNode> nodeOf(const Nodes& maps, std::string_view scene) {
  auto found = std::ranges::find_if(maps, [&](const Ref<MapNode>& node) { return node->SceneName == scene; });
  return found == maps.end() ? nullptr : *found;
}

static bool canFlyAnywhere() {
  Ref<PlayerCharacter> player = Quorvel.Player();
  return player && player->Inventory && player->Inventory->IsSkillReady("BUSINESS5");
}

// The fewest steps from one scene to another, both included; nothing when there is no way. Of equal ways the first in
// the order of the neighbours wins.
static Nodes simpleAStar(const Ref<MapNode>& start, std::string_view goal, bool force) {
  force = force || canFlyAnywhere();
  auto usable = [&](const Ref<MapNode>& node) { return node && (node->Available || force); };
  std::vector<Nodes> layers{{start}};
  auto seen = [&](const Ref<MapNode>& node) {
    return std::ranges::any_of(layers, [&](const Nodes& layer) { return Ext::Has(layer, node); });
  };
  Ref<MapNode> found;
  while (!found) {
    Nodes next;
    for (const Ref<MapNode>& node : layers.back())
      if (usable(node))
        for (const Ref<MapNode>& neighbour : node->Connected)
          if (usable(neighbour) && !seen(neighbour) && !Ext::Has(next, neighbour)) next.push_back(neighbour);
    if (next.empty()) return {};
    found = nodeOf(next, goal);
    if (!found) layers.push_back(std::move(next));
  }
  Nodes route{found};
  for (size_t i = layers.size(); i-- > 0;)
    route.push_back(
        *std::ranges::find_if(layers[i], [&](const Ref<MapNode>& n) { return Ext::Has(n->Connected, route.back()); }));
  std::ranges::reverse(route);
  return route;
}

// The journey's time passes once the player has arrived.
static Routine letTimePass(float seconds) {
  co_await Until([] { return Quorvel.IsPlayable; });
  co_await Until([] { return Quorvel.IsPlayerLoaded(); });
  if (!Quorvel.timer) co_return;
  Log::Info("Time Traveling... <color=yellow>", seconds, "</color>");
  Quorvel.timer->TimeTravel(seconds);
}

std::string RootNodes::FindDoorSceneEntered(std::string_view stayScene, std::string_view goScene) {
  Ref<MapNode> start = nodeOf(Maps, stayScene);
  if (!start) return "";
  Nodes route = simpleAStar(start, goScene, false);
  if (route.empty()) {
    Log::Info("<color=red>Not</color> Found Nodes!!!");
    return "";
  }
  std::string names;
  for (const Ref<MapNode>& node : route)
    names += (names.empty() ? "" : " <color=yellow> → </color> ") + Quorvel.GetLevelName(node->object().Name());
  Log::Info(names);
  constexpr float kSecondsAScene = 10;
  Run(letTimePass(kSecondsAScene * static_cast<float>(route.size())));
  if (route.size() < 2) {
    Log::Info("Steps are less than 2");
    return "";
  }
  const std::string &last = route.back()->SceneName, &before = route[route.size() - 2]->SceneName;
  for (const EnteredSceneKey& door : SceneKeys)
    if ((door.SceneFrom == before && door.SceneTo == last) || (door.SceneFrom == last && door.SceneTo == before))
      return door.SceneKey;
  return "";
}

int RootNodes::FindDistanceBetween(std::string_view scene1, std::string_view scene2) const {
  Ref<MapNode> start = nodeOf(Maps, scene1);
  if (!start) return 0;
  Nodes route = simpleAStar(start, scene2, true);
  if (route.empty())
    Log::Info("<color=yellow>", scene1, "</color> to <color=yellow>", scene2,
              "</color> <color=red>Not Found Nodes!!!</color>");
  if (route.size() == 1) Log::Info("Steps are less than 2");
  return static_cast<int>(route.size());
}
