#pragma once
#include <string>

#include "engine/objects/component.h"

class Image;
class Label;
class ScrollView;
class ValueBar;
struct NPC;
struct RelationShip;

// One acquaintance: who, where, how close, and whether away just now.
class GUIRelationshipInstance : public Component {
 public:
  Ref<Image> Icon;
  Ref<ValueBar> Heart;
  Ref<Label> Name, Level;
  Ref<Object> RestoreButton, Timeoff;
  std::string UsedKey;

  void Setup(const std::string& key);
  void Restore();  // sends a close companion to the player's house

  void frame() override;

 private:
  void showCloseness(const NPC& person);
};

// The list of everybody whom the player knows, the closest first.
class GUIRelationshipLoader : public Component {
 public:
  Ref<ScrollView> Scroll;
  Ref<GUIRelationshipInstance> Instance;
  Ref<Object> Canvas;
  Ref<Object> Nobody;  // shown in place of an empty list
  float Spacing = 1;
  int raw = 0;  // rows so far

  void LoadRelation();
  void Clear();
  void AddRelationList(const RelationShip& record);

  void enabled() override;
};
