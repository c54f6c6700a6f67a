// The data check's look at doors and prompts: none may lead into the void.

#include <map>
#include <set>

#include "characters/player/player_character.h"
#include "engine/data/data_files.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "hud/player_hud.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/teleport_on_press.h"

namespace {
bool IsHeardUpward(Ref<Object> receiver, const std::string& method) {
  for (; receiver; receiver = receiver->Parent())
    for (const Ref<Component>& component : receiver->Components())
      if (component->Class().HasMethod(method)) return true;
  return false;
}

bool IsAnswered(const InteractiveTrigger& prompt) {
  switch (prompt.Type) {
    case InteractType::CallHUD:
      return IsHeardUpward(Templates::Load("HUD/HUD"), prompt.ActiveMethod);
    case InteractType::CallPlayer:
      return IsHeardUpward(Templates::Load("Characters/Player"), prompt.ActiveMethod);
    case InteractType::CallSelf:
      return IsHeardUpward(prompt.Target ? prompt.Target : Ref<Object>(prompt.object()), prompt.ActiveMethod);
    default:
      return true;
  }
}

void CheckPrompts(const std::string& file, const Object& top) {
  for (const Ref<InteractiveTrigger>& prompt : top.GetAllBelow<InteractiveTrigger>())
    if (!prompt->ActiveMethod.empty() && !IsAnswered(*prompt))
      DataFiles::Mistake(file, 0, Str(prompt->object().Name(), ": nobody has the method ", prompt->ActiveMethod));
}

struct WayOut {
  std::string from, to, key;
};

void CheckScenes() {
  std::map<std::string, std::set<std::string>> keys;  // at which one arrives, by scene
  std::vector<WayOut> ways;
  for (const std::string& scene : Scenes::List())
    Scenes::Inspect(scene, [&](const Object& top) {
      CheckPrompts("scenes/" + scene, top);
      for (const Ref<TeleportOnPress>& door : top.GetAllBelow<TeleportOnPress>()) {
        if (door->spawner) keys[scene].insert(door->EnterSceneKey);
        // The way out of a building learns where it leads from the way in.
        if (door->EnterWay != EnterTypeWay::Exit && !door->EnterScene.empty())
          ways.push_back({scene, door->EnterScene, door->EnterSceneKey});
      }
    });
  for (const auto& [from, to, key] : ways)
    if (!keys[to].contains(key))
      DataFiles::Mistake("scenes/" + from, 0, Str("the door \"", key, "\" has no partner in a scene \"", to, "\""));
}

// A piece of other templates, which bring the method.
bool IsBarePrompt(const Object& thing) { return thing.Components().size() == 1 && thing.Get<InteractiveTrigger>(); }

// What is put down or spawned stands in no scene.
void CheckSpawnedThings() {
  for (const char* folder : {"Items", "Placed", "Stations", "NPCS"})
    for (const std::string& path : Templates::Paths(folder))
      if (const Ref<Object> thing = Templates::Load(path); !IsBarePrompt(*thing))
        CheckPrompts("templates/" + path, *thing);
}

const bool waysAreChecked = DataFiles::AddReader("scenes/list.json", [] {
  CheckScenes();
  CheckSpawnedThings();
});
}  // namespace
