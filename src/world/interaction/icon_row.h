#pragma once
#include <string>
#include <vector>

#include "engine/ui/controls.h"

class GUIInteractive;
class InteractiveGUIScaner;
class InteractiveTrigger;

// One icon of the row: it stands for a prompt in the world, and tells with small signs why the thing is worth a look.
class InteractiveGUI : public Component {
 public:
  Ref<Image> BG, Icon;
  Ref<Image> AutoSign, AimSign, ReadySign;  // has a quest to give, is needed by one, has finished its work
  Ref<UiRect> Rect;
  Ref<Component> BTEffect;  // switched off when the icon leaves
  Ref<GUIInteractive> TargetTrigger;
  std::string MyUID;
  float Alpha = 1, IconAlphaMult = 3;
  Ref<InteractiveGUIScaner> Scaner;

  void SelectMe();
  void RemoveThis();

  void created() override;
  void frame() override;

 private:
  void showSigns(const InteractiveTrigger& trigger);
  void fade();

  bool leaving_ = false, ready_ = false;
};

// Keeps an icon for each prompt in a row under the player's thumbs.
class InteractiveGUIScaner : public Component {
 public:
  Ref<InteractiveGUI> Instance;  // template
  Ref<UiRect> DrawCanvas;
  std::vector<Ref<InteractiveGUI>> SpawnedInteractives;
  float IconScale = 0.7f;
  int Limit = 3;
  float SizeMult = 1, YOffset = 5;

  void ResetScaner();
  void SelectMe() { pause_ = 0.5f; }
  void Reload();

  void frame() override;

 private:
  void addIcon(const Ref<GUIInteractive>& prompt, float cell);
  void arrange(float factor, float cell);

  float pause_ = 0;
};
