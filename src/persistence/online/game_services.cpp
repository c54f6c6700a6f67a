#include "persistence/online/game_services.h"

#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/game_data.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/device/device.h"
#include "engine/objects/find.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "hud/feedback/game_log.h"
#include "hud/panels/gui_pop_up.h"
#include "menus/characters/gui_character_start.h"
#include "menus/settings/gui_option_menu.h"
#include "persistence/game/character_manager.h"
#include "persistence/store/save_tool.h"
#include "persistence/store/transfer_cipher.h"
#include "quests/achievements/achievement_system.h"

DESCRIBE(GameServices, Component) {
  FIELDS(DownloadSFX, UploadSFX, SignInSFX, SignOutSFX, PlayerIcon, WarningIcon, SaveIcon, CloudIcon, TimeOut)
  METHODS(LevelWasLoaded)
}

namespace {
constexpr const char* kToken = "access_token";  // a secret: never shown, never logged
constexpr std::string_view kWaiting = "services";
constexpr const char* kSharedId = "LAST_CLOUD_ID";  // of the save that this device sent or fetched last

// What stays as it is on this device when the account's save comes.
constexpr std::string_view kStaysHere[] = {
    "LANGUAGE",    "upKey",       "downKey",    "leftKey",    "rightKey",   "inventoryKey", "craftKey", "questKey",
    "mapKey",      "relationKey", "shotKey1",   "shotKey2",   "shotKey3",   "shotKey4",     "shotKey5", "attackKey",
    "recentlyKey", "acceptKey",   "reload",     "RP_Setting", "SFX_V",      "BGM_V",        "GUI_Size", "GUI_Focus",
    "WELCOMEDAY",  "WELCOMETEXT", "CloudState", "PERMADEATH", "MC_LANGUAGE"};

// The records of the account. (GCC 12 can't make such lists where they are awaited.)
using Keys = std::vector<std::string>;
const Keys kCopy{"FROM", "SAVE", "SAVEID"}, kId{"SAVEID"}, kLost{"PERMADEATH"};

AccountService& account() { return AccountService::Get(); }

std::string valueOf(const AccountService::Records& records, const std::string& key) {
  const auto found = records.find(key);
  return found == records.end() ? "" : found->second;
}

bool isShared(const std::string& id) { return Ext::Has(Ext::ReadList(SaveTool::GetString(kSharedId)), id); }

std::string sizeText(size_t bytes) {
  return Str("<color=#B8620B>", Facade::ByteToFormatSize(static_cast<int64_t>(bytes)), "</color>");
}
}  // namespace

// Holds the busy state up. What took too long was given up, and nothing that it still brings counts.
class GameServices::Busy {
 public:
  explicit Busy(GameServices& services) : services_(services), turn_(services.givenUp_) {
    services.timeOutCounter_ = 0;
    if (services.busy_++ == 0) Quorvel.StartWaiting(Colors::White, kWaiting, false);
  }
  ~Busy() { Release(); }
  Busy(const Busy&) = delete;

  bool IsGivenUp() const { return !services_ || services_->givenUp_ != turn_; }
  void Release() {
    if (!IsGivenUp() && --services_->busy_ == 0) Quorvel.StopWaiting(kWaiting);
    services_ = {};
  }

 private:
  Ref<GameServices> services_;
  int turn_;
};

void GameServices::tell(std::string_view english, std::string_view thai, const Picture& icon, std::string_view id,
                        float seconds) {
  Notice(english, thai, icon, id, seconds);
}

void GameServices::tellFailure() { tell("Fail!", "ล้มเหลว!", PlayerIcon, "fail", 3); }

void GameServices::started() { CloudState = SaveTool::GetInt("CloudState"); }

void GameServices::destroyed() {
  if (!listens_) return;
  account().OnPlayerSignedIn = account().OnPlayerSignedOut = {};
  account().OnSignInFailed = {};
}

void GameServices::frame() {
  IsSignedIn = account().IsSignedIn();
  PlayerID = IsSignedIn ? account().PlayerId() : "";
  if (!IsSignedIn && busy_ == 0) return;
  const bool online = Quorvel.IsInternetReached();
  if (!online && IsSignedIn) ActualSignOut();
  if (busy_ == 0) return;
  timeOutCounter_ += Clock::RealFrameTime();
  if (timeOutCounter_ >= TimeOut || !online) {
    Log::Info("Time <color=red>Out!!!</color>");
    giveUp();
    tellFailure();
  }
}

void GameServices::giveUp() {
  givenUp_++;
  busy_ = 0;
  Quorvel.StopWaiting(kWaiting);
}

// --- beginning

void GameServices::StartService() {
  if (!std::exchange(hasStarted_, true)) Run(starting());
}

Routine GameServices::starting() {
  if (!Quorvel.IsInternetReached()) {
    Log::Info("<color=red>No</color> Internet!");
    co_return;
  }
  hasStarted_ = co_await InitializingServices();  // if not, the next visit to the menu tries again
  if (hasStarted_) co_await ReSignIn();
}

Task<bool> GameServices::InitializingServices() {
  if (!account().IsInitialized()) {
    const AccountService::Result result = co_await account().Initialize();
    if (!result.ok) co_return false;
  }
  if (!std::exchange(listens_, true)) {
    account().OnPlayerSignedIn = [this] { Run(onSignInAction()); };
    account().OnPlayerSignedOut = [this] { onSignOutAction(); };
    account().OnSignInFailed = [this](const std::string& error) { onSignInFailAction(error); };
  }
  co_return true;
}

// --- signing in

Routine GameServices::ReSignIn() {
  const std::string token = Preferences::Get(kToken);
  if (token.empty()) {
    tell("You are not Signed In!", "คุณยังไม่ได้ลงชื่อเข้าใช้!", WarningIcon, "login", 10);
    co_return;
  }
  const bool signedIn = co_await signInWithToken(token);
  if (signedIn) co_await compare();
}

Task<bool> GameServices::signInWithToken(std::string token) {
  if (account().IsSignedIn()) {
    Log::Info("<color=yellow>Already</color> SignedIn");
    co_return true;
  }
  const AccountService::Result result = co_await account().SignInWithToken(token);
  if (!result.ok || !account().IsSignedIn()) co_return false;
  isUnsettled_ = true;
  PlayerID = account().PlayerId();
  Log::Info("Signin with cloud ID <color=yellow>>", PlayerID, "<</color>");
  tell("Signed In", "เชื่อมต่อแล้ว", PlayerIcon, "login", 5);
  Quorvel.Play2DSound(SignInSFX);
  co_return true;
}

Routine GameServices::SigningIn() {
  if (busy_ > 0) co_return;
  Quorvel.PlayButtonSound(false, "SigningIn");
  if (IsSignedIn) {
    SignOut();
    co_return;
  }
  Busy busy(*this);
  bool opened = co_await InitializingServices();
  if (opened) {
    const AccountService::Result result = co_await account().OpenSignIn();
    opened = result.ok;
  }
  if (!opened && !busy.IsGivenUp()) tellFailure();
}

// The player has come back from the browser.
Routine GameServices::onSignInAction() {
  Busy busy(*this);
  const std::string token = account().PlayerToken();
  const bool signedIn = co_await signInWithToken(token);
  if (!signedIn) co_return;
  Preferences::Set(kToken, token);
  co_await compare();
  Log::Info("Upload <color=red>Permadeath</color> First!");
  co_await uniteLost();
}

void GameServices::onSignInFailAction(const std::string& error) {
  GameLog::Log("<color=red>Fail!</color>");
  giveUp();
  if (!Texts::Contains(error, "unable to validate token")) return;
  tell("Signed In Timeout!", "การลงชื่อเข้าใช้ หมดเวลา!", WarningIcon, "login", 10);
  Preferences::Delete(kToken);
  Quorvel.StopWaiting("all");
  Log::Info("Time <color=red>Out!</color>");
}

// --- signing out

void GameServices::SignOut() {
  if (busy_ > 0) return;
  Quorvel.Asking(
      Tr("\n\nDo you want to Sign out the <color=#42b9f5>Cloud</color>?",
         "\n\nคุณต้องการออกจากระบบ <color=#42b9f5>Cloud</color> นี้จริงๆหรอ?"),
      [this] { ActualSignOut(); }, Tr("Signout", "ออก"), *Color::Parse("#d54848"), {}, Tr("Cancel", "อยู่ต่อ"),
      *Color::Parse("#60c268"), {}, "", {}, CloudIcon);
}

void GameServices::ActualSignOut() {
  const bool isTold = account().IsPlayerSignedIn();  // a sign-in by the kept token has no event for its end
  account().SignOutPlayer();
  account().SignOut(true);
  if (!isTold) onSignOutAction();
}

void GameServices::onSignOutAction() {
  tell("Sign Out!", "ออกจากระบบแล้ว", PlayerIcon, "signout", 5);
  Preferences::Delete(kToken);
  Quorvel.Play2DSound(SignOutSFX);
}

// --- which save is the right one

Routine GameServices::compare() {
  if (!account().IsSignedIn()) co_return;
  isUnsettled_ = true;
  Busy busy(*this);
  const AccountService::LoadResult cloud = co_await account().Load(kCopy);
  if (busy.IsGivenUp()) co_return;
  if (!cloud.ok) co_return tellFailure();
  if (!cloud.records.contains("FROM")) Log::Info("<color=red>Don't</color> Have FROM key");
  if (!cloud.records.contains("SAVE")) Log::Info("<color=red>Don't</color> Have SAVE key");
  const std::string save = valueOf(cloud.records, "SAVE");
  if (valueOf(cloud.records, "FROM").empty() || save.empty()) {
    Log::Info("<color=green>New</color> Player!, <color=yellow>Upload</color> Save");
    isUnsettled_ = false;
    co_await UploadSaveFile(true, true);
    co_return;
  }
  Log::Info("<color=yellow>Old</color> Player!, <color=green>Download</color> Save");
  const std::string id = valueOf(cloud.records, "SAVEID");
  if (id == Quorvel.SaveID) {
    isUnsettled_ = false;
    // The cloud has this very game, or an older copy of it: only who died for good is still to be settled.
    co_await uniteLost();
  } else if (isShared(id)) {
    isUnsettled_ = false;  // nobody else has saved since: this device has only played on
    co_await UploadSaveFile(true, true);
  } else {
    const std::optional<std::string> own = co_await TransferCipher::EncryptAside(SaveTool::GetSaveData());
    if (!busy.IsGivenUp()) Run(ask(save.size(), own ? own->size() : 0));
  }
}

// Nobody has asked for this question: it waits until no other stands in its window, and for the end of a journey, which
// closes all windows.
Routine GameServices::ask(size_t cloudSize, size_t ownSize) {
  const Ref<GUIPopUp> window = Quorvel.gameData ? Quorvel.gameData->QuorvelAskingPopup : Ref<GUIPopUp>();
  co_await Until([&] { return !Quorvel.IsLoadingScene && (!window || !window->object().IsShown()); });
  if (!account().IsSignedIn()) co_return;
  const std::string cloud = sizeText(cloudSize), own = sizeText(ownSize);
  Quorvel.Asking(
      Tr("Already have save in <color=#42b9f5>Cloud</color>,\ndo you want to download " + cloud + "\nor publish " +
             own + " to override?",
         "มีบันทึกอยู่บน <color=#42b9f5>Cloud</color> อยู่แล้ว\nคุณจะรับบันทึกบนนั้นขนาด " + cloud +
             " ลงมา หรือจะเผยแพร่บันทึกของเครื่องนี้ขนาด " + own + " ขึ้นไปทับละ ? "),
      [this] { Run(answer(true)); }, Tr("publish", "เผยแพร่"), *Color::Parse("#824F1D"), [this] { Run(answer(false)); },
      Tr("download", "รับมา"), *Color::Parse("#353535"),
      [this] {
        Quorvel.CloseWarningBadge();
        ActualSignOut();
      },
      "", {}, GameIcon(&GameData::SaveIcon));
}

Routine GameServices::answer(bool publishes) {
  if (publishes) {
    isUnsettled_ = false;
    co_await UploadSaveFile(true, true);
  } else {
    co_await DownloadSaveFile();
  }
  Quorvel.CloseWarningBadge();
  if (isUnsettled_) co_return;
  CloudState = publishes ? 0 : 1;
  SaveTool::SetInt("CloudState", CloudState);
}

// --- up

Routine GameServices::UploadSaveFile(bool showText, bool preload) {
  if (!account().IsSignedIn() || !Quorvel.IsInternetReached()) co_return;
  if (isUnsettled_) {
    Log::Info("The account's save is kept until the two have been compared.");
    co_await uniteLost();
    co_return;
  }
  std::optional<Busy> busy;
  if (preload) busy.emplace(*this);
  if (Quorvel.SaveID.empty()) Quorvel.GenerateNewSaveID();
  const std::string id = Quorvel.SaveID;
  const std::optional<std::string> save = co_await TransferCipher::EncryptAside(SaveTool::GetSaveData());
  if (!save) {
    if (showText) tellFailure();
    co_return;
  }
  const AccountService::Records copy{{"SAVEID", id}, {"SAVE", *save}, {"FROM", Device::Id()}};
  // If the game ends before the answer, the account may have the last one or this.
  SaveTool::SetString(kSharedId, SaveTool::GetString(kSharedId) + "," + id);
  const AccountService::Result sent = co_await account().Save(copy);
  if (!sent.ok) {
    Log::Warning("The save could not be uploaded: ", sent.error);
    tellFailure();
    co_return;
  }
  SaveTool::SetString(kSharedId, id);
  co_await uniteLost();
  IsUploader = true;
  Log::Info("<color=yellow>Upload</color> Save File to Cloud!");
  if (!showText) co_return;
  tell("Upload Save to <color=#42b9f5>Cloud!</color>", "เผยแพร่บันทึกของเครื่องนี้ไปที่ <color=#42b9f5>Cloud</color> แล้ว",
       SaveIcon, "cloudsave", 6);
  if (!Quorvel.IsPlaying) Quorvel.Play2DSound(UploadSFX, true);
}

Routine GameServices::uploadToCloud() {
  if (!account().IsSignedIn() || !Quorvel.IsInternetReached()) co_return tellFailure();
  if (isUnsettled_)
    co_await compare();
  else
    co_await UploadSaveFile(true, true);
}

// After a save and after a journey. Several that wait for the same save need one upload.
void GameServices::DirectSave() {
  uploadTells_ = uploadBlocks_ = true;
  if (!std::exchange(uploadWaits_, true)) Run(uploadAfterSave());
}

void GameServices::LevelWasLoaded(const std::string& scene) {
  if (scene == "menu" && isUnsettled_) return void(Run(compare()));  // here the account's save can be taken
  if (!Quorvel.IsPlaying || !account().IsSignedIn()) return;
  const std::string left = Quorvel.sceneLoader ? Quorvel.sceneLoader->LastScene : "menu";
  uploadTells_ |= left != "menu" && left != "permadeath";
  if (!std::exchange(uploadWaits_, true)) Run(uploadAfterSave());
}

Routine GameServices::uploadAfterSave() {
  co_await Until([] { return !Quorvel.playerManager || Quorvel.playerManager->IsSavedGame; });
  uploadWaits_ = false;
  const AccountService::LoadResult cloud = co_await account().Load(kId);
  const std::string id = valueOf(cloud.records, "SAVEID");
  if (!isUnsettled_ && !id.empty() && id != Quorvel.SaveID && !isShared(id)) co_await compare();  // another has saved
  co_await UploadSaveFile(std::exchange(uploadTells_, false), std::exchange(uploadBlocks_, false));
}

// --- down

Routine GameServices::DownloadSaveFile() {
  if (!account().IsSignedIn() || !Quorvel.IsInternetReached()) co_return;
  Busy busy(*this);
  const AccountService::LoadResult cloud = co_await account().Load(kCopy);
  const std::string text = valueOf(cloud.records, "SAVE");
  if (!cloud.ok || text.empty()) co_return tellFailure();
  const std::optional<std::string> save = co_await TransferCipher::DecryptAside(text);
  if (busy.IsGivenUp()) co_return;
  if (Quorvel.IsPlaying)  // the save that is being played can't be replaced
    co_return tell("Go to the main menu to download the save", "กลับหน้าแรกก่อน แล้วค่อยรับบันทึกจาก Cloud", CloudIcon,
                   "download", 10);
  if (!takeSave(save, valueOf(cloud.records, "SAVEID"))) {
    Log::Warning("The account's save can't be read. This device keeps its own.");
    tellFailure();
    co_return;
  }
  co_await uniteLost();
}

bool GameServices::takeSave(const std::optional<std::string>& save, const std::string& id) {
  if (!save || !SaveTool::ApplySaveData(*save, kStaysHere)) return false;
  if (SaveTool::GetFloat("SFX_V") <= 0) SaveTool::SetFloat("SFX_V", 1);
  if (SaveTool::GetFloat("BGM_V") <= 0) SaveTool::SetFloat("BGM_V", 0.1f);
  Quorvel.SaveID = id;
  SaveTool::SetString("SAVEID", id);
  SaveTool::SetString(kSharedId, id);
  if (Ref<GUIOptionMenu> options = Find::First<GUIOptionMenu>()) options->SaveSetting(true);
  if (Ref<GUICharacterStart> page = Find::First<GUICharacterStart>()) page->Reload();
  IsUploader = isUnsettled_ = false;
  if (Quorvel.Achievements) Quorvel.Achievements->ReloadAchievements();
  Log::Info("Game Saves <color=#17b2ff>Downloaded!</color> Save Data");
  tell("Downloaded Save from <color=#42b9f5>Cloud</color>!", "รับข้อมูลบันทึกเกมจาก <color=#42b9f5>Cloud</color> แล้ว!",
       PlayerIcon, "download", 5);
  Quorvel.Play2DSound(DownloadSFX, true);
  return true;
}

// --- who is lost for good

Routine GameServices::uniteLost() {
  LostAreSent = false;
  if (!account().IsSignedIn()) co_return;
  const AccountService::LoadResult cloud = co_await account().Load(kLost);
  if (!cloud.ok) co_return;
  const std::string there = valueOf(cloud.records, "PERMADEATH");
  std::vector<std::string> lost = Ext::ReadList(SaveTool::GetString("PERMADEATH"));
  for (const std::string& uid : Ext::ReadList(there)) Ext::AddOnce(lost, uid);
  const std::string all = Ext::WriteList(lost);
  SaveTool::SetString("PERMADEATH", all);
  if (Quorvel.character) Quorvel.character->PermadeathList = all;
  const AccountService::Records changed{{"PERMADEATH", all}};
  if (all != there) {
    const AccountService::Result sent = co_await account().Save(changed);
    if (!sent.ok) co_return Log::Warning("The list of the lost could not be uploaded: ", sent.error);
  }
  LostAreSent = true;
}
