#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/object.h"

// The places of the game: data/scenes/NAME.json, listed in play order in data/scenes/list.json. One is open at a time;
// loading another removes all objects that aren't lasting.
namespace Scenes {
// Both take effect between two frames. A scene that doesn't exist changes nothing and is told in the log.
bool Load(std::string_view name);  // at the end of this frame
// Reads the scene over some frames first, so that none is long; `co_await Until([&] { return !Scenes::IsLoading(); })`.
bool LoadInBackground(std::string_view name);
float Progress();  // of the load that runs, 0 to 1
bool IsLoading();  // from the call until the scene's first `started` steps are due

const std::string& Current();
bool Exists(std::string_view name);
const std::vector<std::string>& List();
bool Unloading();  // inside `disabled` and `destroyed` of objects that go with their scene: no real removal

// Reads a scene without opening it, for checks of the data: the objects at its top never live, and go after the call.
void Inspect(std::string_view name, const std::function<void(const Object& top)>& look);

// Called when the old scene has gone and nothing of the new one exists yet.
int OnOpening(std::function<void(const std::string& scene)> listener);
// Called after every `created` and `enabled` of the new scene, before its `started`.
int OnLoaded(std::function<void(const std::string& scene)> listener);
void Forget(int listener);
}  // namespace Scenes
