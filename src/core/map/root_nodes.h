#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

// A door between two scenes, as the map knows it. It counts both ways.
struct EnteredSceneKey {
  std::string SceneKey, SceneFrom, SceneTo;
};

// A scene on the world map, with its neighbours.
class MapNode : public Component {
 public:
  std::string SceneName;
  std::vector<Ref<MapNode>> Connected;
  bool Available = true;  // the character has been there

  void AddNode(Ref<MapNode> node);

  void started() override;
  void frame() override;
};

// The world map as a graph: finds the shortest way between two scenes, the door through which it ends, and how long it
// takes.
class RootNodes : public Component {
 public:
  std::vector<EnteredSceneKey> SceneKeys;
  std::vector<Ref<MapNode>> Maps;

  // Also lets the journey's time pass.
  std::string FindDoorSceneEntered(std::string_view stayScene, std::string_view goScene);
  int FindDistanceBetween(std::string_view scene1, std::string_view scene2) const;  // in scenes, both ends counted

  void started() override;
};
