#pragma once
#include <string>

#include "engine/objects/component.h"

// Keeps the text of a thing that belongs to its scene, as ObjectPlaced does for what the player puts down: a well, a
// tree, a bush. Each character has its own.
class ObjectEnvironment : public Component {
 public:
  std::string UID;  // within the scene
  std::string Data;
  bool AutoUID = true;  // it is known by where it stands

  void LoadData();
  void Save();
  void SaveData(const std::string& data);

  void enabled() override;

 protected:
  virtual void refreshUID() {}

 private:
  std::string saveKey();

  bool isRestored_ = false;
};
