#pragma once
#include <string>
#include <vector>

#include "engine/ui/graphics.h"
#include "persistence/game/character_manager.h"

class GUICharacterStart;
class ToolTips;

// The flag beside the chosen character: its trade.
class FlagEnd : public Component {
 public:
  Picture NoJobIcon;
  std::vector<Picture> JobIcons;  // from the first trade on
  Ref<Sprite> IconFlag;
  Ref<GUICharacterStart> CharacterStarter;

  void ShowJob();
  void enabled() override { ShowJob(); }
};

// What the chosen character is best at.
class ShowTypeOfCharacter : public Component {
 public:
  Ref<Image> IconRenderer;
  std::vector<Picture> IconTypes;  // strength, agility, wits
  CharacterSet Set;
  Ref<ToolTips> TT;
  Ref<Label> TypeText;

  void frame() override;

 private:
  std::string lastSuffix;
  int str_state = 0, agi_state = 0, int_state = 0;
};

// Moves a flag into view while it is enabled.
class WinFlagMenuShow : public Component {
 public:
  Ref<Object> Flag;

  void enabled() override;
  void disabled() override;
};
