#pragma once
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "engine/ui/graphics.h"

class CharacterStatus;
class PlayerCharacter;
class ValueBar;

// The character in numbers, and the buttons that spend its points.
class GUIStatus : public Component {
 public:
  Ref<Object> StarsBadge, PermadeathObj;
  Ref<Label> STR, AGI, INT, Name, Point, DamageText, DefendText, Level, EXP;
  Ref<Object> STRbtUp, AGIbtUp, INTbtUp;
  Ref<Control> Explain;
  Ref<ValueBar> ExpBar, HungryBar, EnergyBar, HealthyBar, STRexpBar, AGIexpBar, INTexpBar, InfectedBar1, InfectedBar2;

  void UpgradeSTR();
  void UpgradeAGI();
  void UpgradeINT();

  void frame() override;

 private:
  void spendPoint(const char* button, void (CharacterStatus::*raise)()) const;
  void showStats(const CharacterStatus& status);
  void showAttackAndDefence(const PlayerCharacter& player);
  void showBars(const PlayerCharacter& player);
};

// Where attack and defence come from, and the lesser numbers.
class GUIMiniDetail : public Component {
 public:
  Ref<Label> Atk, Def, MoveSpeedNum, AtkSpeedNum, BlockRate, Happyness, Dps, Flee;

  void Show() { object().Show(!object().IsShown()); }
  void Close() { object().Hide(); }

  void frame() override;
};

// What is seen while a stat is being trained. The HUD runs the training.
class StatusAdding : public Component {
 public:
  int32_t StateType = 0;  // 0 strength, 1 agility, 2 intelligence
  Ref<ValueBar> Value, ExpBar;
  Ref<Label> NameText;
  Ref<Image> IconStatus;
  std::vector<Picture> StatusIcons;

  void Close() { object().Hide(); }
  void applyColor(const std::string& hex);

  void frame() override;

 private:
  Ref<Image> barImage_;
};
