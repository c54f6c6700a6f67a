#pragma once
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/sound/sound.h"
#include "engine/ui/graphics.h"

class GUICharacterStart;
class PlayerAppearance;
class TextField;
class Sprite;
class UiRect;

struct ChatText {
  std::string Text, TextENG;
};

// A small speech bubble that comments on whoever wants it hard.
class CharboxCreatorWarn : public Component {
 public:
  std::vector<::ChatText> ChatTexts;
  Ref<Label> ChatText;
  Ref<Object> ChatBox;
  float FontSize = 3;  // the bubble's width for each letter
  Ref<UiRect> BG;

  void Warning();

  void enabled() override;
  void frame() override;

 private:
  float timeTmp = 0;  // until the bubble closes
  int index = -1;
};

// The page where a character is made: its look, its name, its first strengths, and how hard its life shall be.
class GUICharacterCreator : public Component {
 public:
  Ref<PlayerAppearance> Preview;
  Ref<TextField> Name;
  Ref<Label> STRTest, AGIText, INTText, PointText;
  Ref<Object> Mainmenu;
  Ref<Object> Tutorial;    // says what is still missing
  Ref<Object> EnabledImg;  // shown while death is for good
  Ref<Object> AdvancedIcon, AdvancedSelector;
  Ref<Sprite> IconJob;
  Ref<Object> IconJobClass;
  Ref<Object> WinBrutalObject, WinBrutalObjectFinal, WinAdvancedObject, WinAdvancedObjectFinal;  // always hidden here
  Ref<CharboxCreatorWarn> WarnerChat;
  Ref<Object> CharacterInfoTab;
  Ref<GUICharacterStart> CharacterStarter;
  Sound SoundCreate;

  void ChangeFace(int plus);
  void ChangeEye(int plus);
  void ChangeHair(int plus);
  void UpSTR(int plus);
  void UpAGI(int plus);
  void UpINT(int plus);
  void SelectedGameMode(bool sfx);
  void ChooseAdvanced();
  void ResetAllCharacter();
  void Create();

  void created() override;
  void enabled() override;
  void frame() override;

 private:
  void warn();
  bool isReady() const;
  static std::string suggestedName();
  void step(int& index, int plus, size_t count);
  void spend(int32_t& stat, int plus);
  void redraw();

  float buttonDelay = 0;
};
