#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/pictures/picture.h"
#include "quests/log/quest_records.h"

class Image;
class Label;
class NPCDialogList;
class NPCOptionLoader;
class UiRect;
class ValueBar;

// The window in which people and the story talk to the player: one page at a time, typed out letter by letter, and a
// moment later its answers.
class GUIDialog : public Component {
 public:
  Ref<NPCOptionLoader> OptionLoader;
  Ref<Label> DialogText, HeaderText, NPCBigName;
  Ref<UiRect> HeaderBadge;
  Ref<Object> NamePlate;  // hidden while nobody speaks in person
  Ref<ValueBar> Hearts;   // how close the speaker is
  Ref<UiRect> Content;    // as high as the text
  Ref<Object> Hurry;      // shown until all of the page stands there, and the keys answer
  Ref<Image> NPCIcon;
  Picture NPCImage, IconForNothing, IconDefault;
  float OptionDelay = 1;

  std::vector<NPCDialog> CurrentDialog;
  int DialogIndex = 0;
  std::optional<NPCDialog> ReadedDialog;  // the page that is shown
  std::string TargetText, TargetDialogText;
  Ref<Object> NPCObject;  // whose conversation it is

  static Ref<GUIDialog> OfGame();  // the one of the screen, where there is one

  // --- pages
  void GetWelcomeDialog(Ref<NPCDialogList> npc);
  void StartDialog(std::vector<NPCDialog> dialogs, int index = 0);
  void GetDialog(std::vector<NPCDialog> dialogs) { StartDialog(std::move(dialogs)); }
  void SetDialog(std::vector<NPCDialog> dialogs);
  void SetDialog(const NPCDialog& dialog) { SetDialog(std::vector{dialog}); }
  void RunDialog();
  void RunDialogAt(int index);
  void NextDialog() { GoToDialog(DialogIndex + 1); }
  void GoToDialog(int index);
  Routine drawOption(NPCDialog dialog);
  bool IsBeingWritten() const { return indexText < textLength || dialogWaitingDraw; }
  void GoOn();  // all of the page stands there at once

  // --- for buttons
  void CallAction(const std::string& text);
  void OpenHUD(const std::string& text);
  void MakeContact();
  void AcceptQuest() { indexText = 0; }
  void CompleteQuest() { indexText = 0; }
  void ShowMain() { indexText = 0; }
  void GoBack();  // out of a talk; the story has no such button, and Back turns its page

  void enabled() override;
  void frame() override;
  void disabled() override { ReadedDialog.reset(); }
  void pointerPressed(const PointerPress&) override { pressedTooSoon_ = isStartled() || IsBeingWritten(); }
  void pointerClicked(const PointerPress& press) override;  // anywhere beside the answers

 private:
  bool hasPage(int index) const { return index >= 0 && index < static_cast<int>(CurrentDialog.size()); }
  void ReadDialog(NPCDialog dialog);
  bool isStory() const;
  bool isStartled();
  void readOn();
  void lendKeys();
  void setText(const std::string& written);
  void findSpeaker() const;
  void type();
  void showSpeaker();
  void drawOptions();
  void fitContent();

  bool dialogWaitingDraw = false;
  double timeTmp = 0, timeCooldownTextTmp = 0;  // when the page was opened, and the last letter typed
  int indexText = 0, textLength = 0;            // in letters
  bool pressedTooSoon_ = false;
  double keysReadUntil_ = 0, openedAt_ = 0, pressedAt_ = 0;
};
