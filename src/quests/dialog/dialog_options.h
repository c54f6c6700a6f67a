#pragma once
#include <string>
#include <vector>

#include "engine/pictures/picture.h"
#include "quests/log/quest_records.h"

class Button;
class Image;
class Label;
class UiRect;

// One answer of a dialog. Its actions go by name to whoever talks when they hold "NPC", else to the screen.
class GUINPCOption : public Component {
 public:
  Ref<Label> text;
  Ref<Image> Icon;
  NPCOption Option;
  Ref<Button> BT;

  void SetOption(const NPCOption& option);
  void ActiveOption();

 private:
  static void CallMessage(std::string action, const Ref<Object>& target);
};

// The row of answers under a page of talk; the last one stands at the right end.
class NPCOptionLoader : public Component {
 public:
  Ref<GUINPCOption> OptionObject;  // the template
  Picture FirstButton;             // makes the first answer stand out
  Ref<UiRect> Canvas;
  Ref<Image> NPCIcon;

  void Clear();
  void LoadOption(const std::vector<NPCOption>& options);
};
