#pragma once
#include <string>

#include "engine/drawing/picture.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

// Signs the player in to an online account and keeps a copy of the whole save there, so that it follows the player from
// device to device. One busy state serves all that it does.
class GameServices : public Component {
 public:
  Sound DownloadSFX, UploadSFX, SignInSFX, SignOutSFX;
  Picture PlayerIcon, WarningIcon, SaveIcon, CloudIcon;
  std::string PlayerID;
  bool IsSignedIn = false;
  float TimeOut = 30;  // seconds for one thing
  bool IsUploader = false;
  int32_t CloudState = 0;  // 0 the player published this device's save, 1 took the account's

  void StartService();
  Routine SigningIn();  // the cloud button
  Routine ReSignIn();
  void SignOut();  // asks first
  void ActualSignOut();
  Routine UploadSaveFile(bool showText, bool preload);
  Routine DownloadSaveFile();
  void DirectSave();  // after a full save
  void GetPermadeath();
  void uploadToCloud();
  void LevelWasLoaded(const std::string& scene);

  void started() override;
  void frame() override;
  void destroyed() override;
};
