#pragma once
#include <vector>

#include "engine/objects/component.h"

// In a game that a developer's command has touched.
class ShowIfCheated : public Component {
 public:
  std::vector<Ref<Object>> Objects;
  void frame() override;
};

// Hides its object from players who want no blood.
class ShowIfHasBlood : public Component {
 public:
  void enabled() override;
};

// Switches things a moment after the start.
class EnableGroupDelay : public Component {
 public:
  std::vector<Ref<Object>> Objects;
  bool Enable = true;
  float Delay = 1;
  bool Actived = false;

  void started() override;
};
