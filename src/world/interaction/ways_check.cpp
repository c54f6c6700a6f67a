// The data check's look at doors and prompts: none may lead into the void.

#include <map>
#include <set>

#include "core/game_data.h"
#include "core/map/mini_map.h"
#include "core/map/root_nodes.h"
#include "engine/data/data_files.h"
#include "engine/data/data_place.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "world/interaction/interactive_options.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/teleport_on_press.h"
#include "world/interaction/teleporter.h"
#include "world/scene/ground_run.h"

namespace {
bool isHeardUpward(Ref<Object> receiver, const std::string& method) {
  for (; receiver; receiver = receiver->Parent())
    for (const Ref<Component>& component : receiver->Components())
      if (component->Class().HasMethod(method)) return true;
  return false;
}

bool IsAnswered(InteractType type, const std::string& method, const Ref<Object>& target, const Ref<Object>& own) {
  if (method.empty()) return true;
  switch (type) {
    case InteractType::CallHUD:
      return isHeardUpward(Templates::Load("HUD/HUD"), method);
    case InteractType::CallPlayer:
      return isHeardUpward(Templates::Load("Characters/Player"), method);
    case InteractType::CallSelf:
      return isHeardUpward(target ? target : own, method);
    default:
      return true;
  }
}

void checkPrompts(const DataPlace& place, const Object& top) {
  const auto demand = [&](bool isAnswered, const Component& asking, std::string_view field, const std::string& method) {
    place.Demand(isAnswered, asking.object().Name(), field, Str("nobody has the method ", method));
  };
  const float usual = InteractiveTrigger().Distance;
  for (const Ref<InteractiveTrigger>& prompt : top.GetAllBelow<InteractiveTrigger>()) {
    place.Demand(prompt->Distance == usual || prompt->Distance >= InteractiveTrigger::kLeastDistance,
                 prompt->object().Name(), "Distance",
                 Str("every prompt reaches at least ", InteractiveTrigger::kLeastDistance, " units, so ",
                     prompt->Distance, " does nothing"));
    const std::string& tag = prompt->object().Tag();
    place.Demand(tag.empty() || tag == "Interactable", prompt->object().Name(), "tag",
                 Str("is lost: the prompt puts its own in the place of ", tag, ", so one of them goes onto a child"));
    demand(IsAnswered(prompt->Type, prompt->ActiveMethod, prompt->Target, prompt->object()), *prompt, "ActiveMethod",
           prompt->ActiveMethod);
  }
  for (const Ref<InteractiveOptionsList>& ring : top.GetAllBelow<InteractiveOptionsList>())
    for (const InteractiveOption& option : ring->Options)
      demand(IsAnswered(option.Type, option.Method, option.ActionTarget, ring->object()), *ring, "Options",
             option.Method);
}

struct WayOut {
  std::string from, to, key;
};

// The world map finds only ways that it knows, and a gate shows the name of the place behind it.
void checkWorld(const std::vector<WayOut>& ways) {
  const Ref<GameData> names = Templates::Load<GameData>("Game/World");
  const Ref<Object> places = Templates::Load("Game/Places"), screen = Templates::Load("GUI/Map");
  if (!names || !places || !screen) return;
  std::set<std::pair<std::string, std::string>> known, doors;
  for (const Ref<RootNodes>& map : places->GetAllBelow<RootNodes>())
    for (const EnteredSceneKey& door : map->SceneKeys)
      doors.insert({{door.SceneFrom, door.SceneTo}, {door.SceneTo, door.SceneFrom}});
  for (const Ref<MapNode>& node : places->GetAllBelow<MapNode>())
    for (const Ref<MapNode>& next : node->Connected) known.emplace(node->SceneName, next ? next->SceneName : "");
  for (const std::string& scene : Scenes::List())
    if (names->GetSceneName(scene).empty())
      DataFiles::Mistake("templates/Game/World.json", 0, Str("SceneName: has no name for the place ", scene));
  const DataPlace map = DataPlace::OfTemplate("GUI/Map");
  for (const Ref<MapPoint>& point : screen->GetAllBelow<MapPoint>())
    map.Demand(point->WarpToScene.empty() || Scenes::Exists(point->WarpToScene), point->object().Name(), "WarpToScene",
               Str("there is no place ", point->WarpToScene));
  for (const auto& [from, to, key] : ways) {
    if (!known.contains({from, to}))
      DataFiles::Mistake("templates/Game/Places.json", 0,
                         Str("MapNode: Connected: ", from, " must name ", to, ", to which it has a door"));
    if (!doors.contains({from, to}))
      DataFiles::Mistake("templates/Game/Places.json", 0, Str("SceneKeys: lacks the door from ", from, " to ", to));
  }
}

void checkScenes() {
  std::map<std::string, std::set<std::string>> keys;  // at which one arrives, by scene
  std::vector<WayOut> ways;
  for (const std::string& scene : Scenes::List())
    DataPlace::InspectScene(scene, [&](const Object& top, const DataPlace& place) {
      checkPrompts(place, top);
      for (const Ref<GroundRun>& ground : top.GetAllBelow<GroundRun>())
        place.Demand(ground->Kind.empty() || Picture::Exists("world/ground/ground_" + ground->Kind), top.Name(), "Kind",
                     Str("there is no drawing pictures/world/ground/ground_", ground->Kind, ".svg"));
      for (const Ref<TeleportOnPress>& door : top.GetAllBelow<TeleportOnPress>()) {
        if (door->spawner) keys[scene].insert(door->EnterSceneKey);
        // The way out of a building learns where it leads from the way in.
        if (door->EnterWay != EnterTypeWay::Exit && !door->EnterScene.empty())
          ways.push_back({scene, door->EnterScene, door->EnterSceneKey});
      }
      for (const Ref<Teleporter>& pad : top.GetAllBelow<Teleporter>()) ways.push_back({scene, pad->EnterScene, ""});
    });
  for (const auto& [from, to, key] : ways)
    if (!keys[to].contains(key))
      DataFiles::Mistake("scenes/" + from, 0, Str("the door \"", key, "\" has no partner in a scene \"", to, "\""));
  checkWorld(ways);
}

// A piece of other templates, which bring the method.
bool isBarePrompt(const Object& thing) { return thing.Components().size() == 1 && thing.Get<InteractiveTrigger>(); }

// What is put down or spawned stands in no scene.
void checkSpawnedThings() {
  for (const char* folder : {"Items", "Placed", "Stations", "NPCS"})
    for (const std::string& path : Templates::Paths(folder))
      if (const Ref<Object> thing = Templates::Load(path); !isBarePrompt(*thing))
        checkPrompts(DataPlace::OfTemplate(path), *thing);
}

const bool waysAreChecked = DataFiles::AddReader("scenes/list.json", [] {
  checkScenes();
  checkSpawnedThings();
});
}  // namespace
