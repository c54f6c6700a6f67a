#pragma once
#include <string>

#include "engine/objects/component.h"

class WorldText;

// What scenes carry that concerns who is in them.

// Tells how many animals live in a farm building, and how many may: "3/5".
class NPCCounter : public Component {
 public:
  Ref<WorldText> NumberText;

  void frame() override;
};

// Keeps wild creatures from a place: those that touch it are gone.
class NPCHitDestroy : public Component {
 public:
  void touchBegan(const Touch& touch) override;
};

// Sees to it that somebody exists only once in the scene: the newest figure stays.
class KeepAloneNPC : public Component {
 public:
  std::string NPCKey;

  void frame() override;
};
