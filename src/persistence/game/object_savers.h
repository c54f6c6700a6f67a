#pragma once
#include <string>

#include "engine/objects/component.h"

// Small components that keep one piece of a scene for the played character, without a manager of their own.

// Remembers this scene as the one where the player slept.
class SaveSleepScene : public Component {
 public:
  void started() override;
};

// One number under a key of its own.
class ValueSaveObject : public Component {
 public:
  std::string Key;
  float Value = 0, ValueMax = 0;

  void SaveValue();
  void LoadValue();

 private:
  bool isRestored_ = false;
};

// Holds what a neighbour on the same object wants to have saved.
class CanSaveObj : public Component {
 public:
  std::string UID, Data;
};
