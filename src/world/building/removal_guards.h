#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class InteractiveOptionsList;
class TeleportOnPress;

// Keeps what can be entered from being taken down while something of the player's is inside: things on the floor,
// followers, a bike.
class RemovalGuard : public Component {
 public:
  Ref<TeleportOnPress> Teleport;    // its door...
  std::string SceneName, SceneKey;  // ... and where that leads
  bool keep = false;

  void OnGetOption() const;  // tells why it can't be taken down

 protected:
  void lookInside();
  bool holdsFollowers() const;

 private:
  bool holdsItems() const;
  bool holdsBike() const;
};

// For a tent: it loses its option "DestroyMe", and can't be harmed.
class PreventDestroy : public RemovalGuard {
 public:
  Ref<InteractiveOptionsList> optionList;

  void started() override { Run(lookLater()); }
  void frame() override;

 private:
  Routine lookLater();
};

// For a house: what offers to tear it down is hidden.
class PreventDestroyBuilder : public RemovalGuard {
 public:
  Ref<Object> DestroyTrigger;

  void started() override { lookInside(); }
  void frame() override;
};

// Stands in an interior that many buildings share, so that its doors lead out of the one that was entered.
class ForBuildedObject : public Component {
 public:
  std::string SceneKey;
  std::vector<Ref<TeleportOnPress>> TeleportList;

  void started() override;
  void frame() override;
};
