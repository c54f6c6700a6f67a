#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "hud/feedback/action_texts.h"

class ApplySaveData;
class FrameDrawing;
class GUICharacterStart;
class GUIPopUp;
class Label;
class Particles;
class Sprite;
class RatingDialog;
class UiRect;

// The main menu: turns its pages, has a notice feed of its own, and looks after the save as a whole: the cloud copy,
// the clipboard, the end of everything.
class GUIMainmenu : public MenuFeed {
 public:
  Ref<RatingDialog> Rater;
  Ref<Object> StartButton, FirstCreateButton;  // the first hides while the other is shown
  Ref<Object> StoreProfile;
  Ref<GUIPopUp> ExitAskingPopup, AskingPopup;
  std::vector<Ref<Object>> Page;  // one is shown at a time, chosen by its name
  Ref<Object> PointerInCanvas, CloudIcon, MainIDIcon, MainIDIcon2;
  Ref<UiRect> SFXHanddle, BGMHanddle, SizeHanddle;
  Ref<Sprite> LastReachedImage;
  Ref<Label> SaveGamePathText;
  Ref<GUICharacterStart> CreateStarter;
  Ref<ApplySaveData> ApplySaver;
  int Mc_Language = 0;  // above 0 the player has chosen the language
  Ref<Object> WinnerPanelObject;
  Ref<Particles> LeafFX;
  Ref<::FrameDrawing> FrameDrawing;
  std::string OpenningPage;

  void OpenPage(const std::string& page);

  // --- buttons
  void DownlaodSave();
  void UploadSave();
  void ToggleUseCloud();
  void OnCreateCharacter();
  void QuitProgram();
  void OpenTellowWeb();
  void OpenMail();
  void ChooseMainID();
  void OpenConsole();
  void OpenAchievement();
  void WinnerOption();
  void DeleteSave();  // asks first
  void PlayButtonSound();
  void TryingToCopySave();
  void Preloading(bool show);

  void enabled() override;
  void started() override;
  void frame() override;
  void lateFrame() override;
  void drawGui() override;

 private:
  void resetGame();
  void startServices();
  void watchCopyGesture();
  void showCloudState();
  void pauseLeaves();
  void chooseLanguage();
  Routine tellConnection();
  Routine flashRemovedFigure();

  Ref<Object> askRemovePopup, askPermanence;
  bool settingLanguage = false;
  int pressCount = 0;
};
