#pragma once
#include <string>

#include "engine/objects/component.h"

class GUIPopUp;
class Label;
class TextField;

// The panel that moves a whole save between devices, as a text on the clipboard. The device keeps its own settings. It
// also starts everything anew.
class ApplySaveData : public Component {
 public:
  Ref<Object> ButtonForCopy, ButtonForPaste;
  Ref<Label> Size, Tips;
  Ref<TextField> DeviceIDField;
  Ref<GUIPopUp> RemovePopup;
  bool Working = false;
  std::string TextCopiedSave = "•";

  void Copy();
  void GetSaveFile(bool showActionText);
  void CopyDeviceID();
  void Apply();
  void ResetGame();
  void Cancel(bool sfx);

  void enabled() override;
  void frame() override;
  void disabled() override;

 private:
  void refreshTip();
  void lookAtClipboard();
  bool examine(const std::string& text);
  void showReady();
  bool takeSave(const std::string& text);
  Routine applying();
  Routine tellIncomplete();
  Routine askAgainToReset();
  Routine resetting();

  std::string ownCopy_;  // the text that this panel has laid on the clipboard
  float nextLook_ = 0;
  std::string clipboard_;
  bool offered_ = false;
};
