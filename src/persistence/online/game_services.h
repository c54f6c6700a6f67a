#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/net/account.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

// Signs the player in to an online account and keeps a copy of the whole save there, so that it follows the player from
// device to device. What can't be decided without the player is asked: a save is never replaced by an older one unseen.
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
  Task<bool> InitializingServices();
  Routine SigningIn();  // the cloud button
  Routine ReSignIn();
  void SignOut();  // asks first
  void ActualSignOut();
  Routine UploadSaveFile(bool showText, bool preload);
  Routine DownloadSaveFile();
  void DirectSave();      // after a full save
  void UploadNews();      // when the game is put away
  Routine UploadAtEnd();  // of the program
  void GetPermadeath() { Run(uniteLost()); }
  Routine uploadToCloud();  // the player asks for it, and is told when it can't be
  void LevelWasLoaded(const std::string& scene);
  Routine LookForOther();  // asks if another device has saved meanwhile
  // The player is still to tell which save is the right one, or goes on with this one until the menu.
  bool IsAsking() const { return asking_.IsRunning() || fetchesInMenu_; }
  Routine uniteLost();       // who is dead for good on one device is so on all
  bool LostAreSent = false;  // by the last of these

  void started() override;
  void frame() override;
  void destroyed() override;

 private:
  class Busy;

  Routine starting();
  Task<bool> signInWithToken(std::string token);
  Routine compare();
  Routine ask(std::string id, std::string cloud, std::string own);
  Routine answer(std::string id, bool publishes);
  Routine send(std::string replaced, bool showText);
  Task<bool> sendCopy(std::string replaced);
  Routine takeSave(std::optional<std::string> save, std::string id);
  Routine uploadAfterSave();
  void lose(const std::string& uid);
  Routine onSignInAction();
  void onSignOutAction();
  void onSignInFailAction(const std::string& error);
  void giveUp();
  void tellFailure();
  void tell(std::string_view english, std::string_view thai, const Picture& icon, std::string_view id, float seconds);

  bool hasStarted_ = false, listens_ = false;
  int busy_ = 0;     // how many things are under way
  int givenUp_ = 0;  // counts the times that all of them were
  float timeOutCounter_ = 0;
  Running asking_;              // which save is the right one
  bool fetchesInMenu_ = false;  // the player chose the account's, and goes on with this one until then
  int copiesUnderWay_ = 0;
  bool uploadWaits_ = false, uploadTells_ = false, uploadBlocks_ = false;
};
