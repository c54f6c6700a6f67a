#pragma once
#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "world/interaction/interactive_options.h"

// One round button of the ring of options. It pops in after its neighbour; a press runs its option.
class GUIObjectOptions : public Component {
 public:
  int Index = 0;
  Ref<Image> Icon, ReadyIcon;
  Ref<Button> BT;
  Ref<Label> Caption;
  Ref<Object> Level;  // words don't lean with the button
  bool HasSound = true;
  std::optional<InteractiveOption> Option;
  Ref<ItemData> UsedItem;  // a cost of the button itself
  int UsedItemNum = 1;
  Ref<Object> Owner;
  float ShowSpeed = 0.1f;  // seconds between two neighbours

  void Active();

  void started() override;
  void lateFrame() override;

 private:
  void appear();
  void setAlpha(float alpha);

  Vec3 scale_;
  float alpha_ = 0, waited_ = 0;
  bool shown_ = false;
};

// The ring of options over somebody or something. It is empty, or shows what one list offers now.
class GUIObjectOptionLists : public Component {
 public:
  Ref<GUIObjectOptions> OptionObject;  // template
  float Spacing = 10;
  int MaxNumber = 10;  // places on a full circle
  Ref<UiRect> Canvas;  // else its own rectangle
  float SizeX = 1, SizeY = 0.5f;
  std::map<std::string, std::array<std::string, 2>> Captions;  // by method: English, Thai

  void GetObjectOption(Ref<InteractiveOptionsList> list);
  void DrawOption(const std::vector<InteractiveOption>& options, Ref<Object> owner);
  void ClearOption();
  static bool CanShowByTag(const NPCCharacter& npc, const InteractiveOption& option);
  static float SpacingAt(float guiScale);

  void created() override;
  void lateFrame() override;

 private:
  Routine drawSoon(std::vector<InteractiveOption> options, Ref<Object> owner);
  void addButton(const InteractiveOption& option, int index, const Ref<Object>& owner);
  void place(GUIObjectOptions& button) const;

  Ref<InteractiveOptionsList> current_;
  std::vector<Ref<GUIObjectOptions>> buttons_;
};
