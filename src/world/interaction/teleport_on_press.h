#pragma once
#include <string>

#include "engine/objects/component.h"

class PlayerSpawner;

enum class EnterTypeWay { None, Enter, Exit };

// A door. Doors come in pairs with the same key: who enters one comes out at the other.
class TeleportOnPress : public Component {
 public:
  Ref<PlayerSpawner> spawner;  // where arriving players stand; a door without it leads nowhere
  std::string EnterScene, EnterSceneKey;
  float TimeTravel = 60;  // game seconds
  EnterTypeWay EnterWay = EnterTypeWay::None;
  bool ClearFreeBike = false;

  void Select();
  void ApplyKey(const std::string& key) { EnterSceneKey = key; }
  void clearFreeBike();
  void NameAgain();  // after where it leads, unless it has a name of its own

  void started() override;

 private:
  void learnWayBack();

  bool namesItsWay_ = false;
};
