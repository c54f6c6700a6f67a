#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

class LevelConfig;
class RootNodes;

// Takes the character from scene to scene and keeps the books of the journey: where it stays, where it came from,
// through which door it arrives, where it has been. Others decide where to go and when.
class SceneLoader : public Component {
 public:
  std::string LastScene, LastSceneEntered;
  std::string SceneLoaded;  // the scene that finished loading last: the present one
  int SceneCountMax = 30;
  std::vector<std::string> Reached;
  Ref<LevelConfig> CurrentLevelConfig;
  float processBarValue = 0, processBarValueTarget = 0;
  std::string StayingScene, PreviousScene;
  std::string BuildedPreviiusScene;  // from which a building was entered
  std::string SceneKey;              // the door of arrival
  std::string HomeScene = "myhouse", HomeSceneKey = "myhouse";
  Ref<RootNodes> MapRoot;
  Ref<Object> RuinForPick;  // a blessing that appears under the open sky

  Routine ChangeScene(std::string enterScene, float timeTravel, std::string sceneKey);
  static bool FromBuilding(std::string_view scene);
  std::string OutsideOf(const std::string& scene) const;  // where a building stands; any other scene is its own
  static bool IsPlace(std::string_view scene);            // one of the listed scenes in which a character can stay
  void BackToPermaDeath();
  void DirectlyChangeScene(std::string_view sceneName);
  void DirectlyChangeScene(int index);  // in the list of scenes
  Routine setPreviousSceneDelay(std::string scene, float time);
  void EnterGame();
  void SaveAsHome();  // the save tells that the player has gone home from here
  void SpawningRuin();

  void enabled() override;
  void disabled() override;
  void frame() override;

 private:
  void leave(const std::string& enterScene);
  void takeUpJourney(std::string& enterScene, std::string& sceneKey);
  void recordJourney(const std::string& left, const std::string& enterScene, const std::string& sceneKey);
  std::string doorOnMap(const std::string& enterScene);
  void arrive(bool fromMenu);
  void OnLevelFinishedLoading(const std::string& scene);

  std::vector<int> listeners_;
};
