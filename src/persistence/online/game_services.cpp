#include "persistence/online/game_services.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "core/store/transfer_cipher.h"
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
#include "quests/achievements/achievement_system.h"

DESCRIBE(GameServices, Component) {
  FIELDS(DownloadSFX, UploadSFX, SignInSFX, SignOutSFX, PlayerIcon, WarningIcon, SaveIcon, CloudIcon, TimeOut)
  METHODS(LevelWasLoaded)
}

namespace {
constexpr const char* kToken = "access_token";  // a secret: never shown, never logged
constexpr std::string_view kWaiting = "services";
constexpr const char* kSharedIds = "LAST_CLOUD_ID";  // the account has one of these saves, or another device's

// The records of the account. (GCC 12 can't make such lists where they are awaited.)
using Keys = std::vector<std::string>;
const Keys kCopy{"FROM", "SAVE", "SAVEID"}, kId{"SAVEID"}, kLost{"PERMADEATH"};

AccountService& account() { return AccountService::Get(); }

std::string valueOf(const AccountService::Records& records, const std::string& key) {
  const auto found = records.find(key);
  return found == records.end() ? "" : found->second;
}

bool isShared(const std::string& id) { return Ext::Has(Ext::ReadList(SaveTool::GetString(kSharedIds)), id); }

// Whether no other device has saved since this one did.
bool isOwn(const AccountService::LoadResult& cloud) {
  const std::string id = valueOf(cloud.records, "SAVEID");
  return id.empty() || id == Quorvel.SaveID || isShared(id);
}

// Whether this device has saved since.
bool hasNews() { return account().IsSignedIn() && SaveTool::GetString(kSharedIds) != Quorvel.SaveID; }

// When the game of a save was played last; 0 where it doesn't tell.
int64_t lastPlayed(const std::string& save) {
  const SaveStore::Values values = SaveStore::Parse(save).value_or(SaveStore::Values());
  const auto found = values.find("LAST_PLAYED");
  const std::string* time = found == values.end() ? nullptr : std::get_if<std::string>(&found->second);
  return time ? Numbers::Int64Or0(*time) : 0;
}

bool isPlayed(const std::string& uid) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player && player->IsAlive && player->UID == uid;
}

std::string sizeText(size_t bytes, bool isNewer) {
  return Str("<color=yellow>", Facade::ByteToFormatSize(static_cast<int64_t>(bytes)), "</color>",
             isNewer ? Tr(" (newer)", " (ใหม่กว่า)") : "");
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
  Quorvel.TellConnection();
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
  // What fails is tried again at the next visit to the menu.
  hasStarted_ = co_await InitializingServices();
  if (!hasStarted_) co_return;
  co_await ReSignIn();
  hasStarted_ = account().IsSignedIn() || Preferences::Get(kToken).empty();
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
  if (!result.ok || !account().IsSignedIn()) co_return false;  // the line may have gone meanwhile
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
  Busy busy(*this);
  const AccountService::LoadResult cloud = co_await account().Load(kCopy);
  if (busy.IsGivenUp()) co_return;
  if (!cloud.ok) co_return tellFailure();
  if (!cloud.records.contains("FROM")) Log::Info("<color=red>Don't</color> Have FROM key");
  if (!cloud.records.contains("SAVE")) Log::Info("<color=red>Don't</color> Have SAVE key");
  const std::string save = valueOf(cloud.records, "SAVE"), id = valueOf(cloud.records, "SAVEID");
  if (valueOf(cloud.records, "FROM").empty() || save.empty()) {
    Log::Info("<color=green>New</color> Player!, <color=yellow>Upload</color> Save");
    co_await send(id, true);
    co_return;
  }
  Log::Info("<color=yellow>Old</color> Player!, <color=green>Download</color> Save");
  if (id == Quorvel.SaveID) {
    // The cloud has this very game, or an older copy of it: only who died for good is still to be settled.
    SaveTool::SetString(kSharedIds, id);
    co_await uniteLost();
  } else if (isShared(id)) {
    co_await send(id, true);  // nobody else has saved since: this device has only played on
  } else {
    const std::string ownSave = SaveTool::GetSaveData();
    const std::optional<std::string> own = co_await TransferCipher::EncryptAside(ownSave);
    const std::optional<std::string> other = co_await TransferCipher::DecryptAside(save);
    if (busy.IsGivenUp() || asking_.IsRunning()) co_return;
    if (Quorvel.character && Quorvel.character->GetPlayers().empty()) {  // there is nothing to lose
      if (!Quorvel.IsPlaying) co_await takeSave(other, id);
      co_return;
    }
    const int64_t ownTime = lastPlayed(ownSave), otherTime = lastPlayed(other.value_or(""));
    asking_ = Run(
        ask(id, sizeText(save.size(), otherTime > ownTime), sizeText(own.value_or("").size(), ownTime > otherTime)));
  }
}

// Nobody has asked for this question: it waits until no other stands in its window, for the end of a journey, which
// closes all windows, and until whoever has fallen is up again or in the menu.
Routine GameServices::ask(std::string id, std::string cloud, std::string own) {
  const Ref<GUIPopUp> window = Quorvel.gameData ? Quorvel.gameData->QuorvelAskingPopup : nullptr;
  const auto isFree = [&] { return !window || !window->object().IsShown(); };
  const auto isCalm = [] { return !Quorvel.IsPlaying || (Quorvel.Player() && Quorvel.Player()->IsAlive); };
  co_await Until([&] { return isFree() && isCalm() && !Quorvel.IsLoadingScene; });
  if (!account().IsSignedIn()) co_return;
  Quorvel.Asking(
      Tr("Already have save in <color=#42b9f5>Cloud</color>,\ndo you want to download " + cloud + "\nor publish " +
             own + " to override?",
         "มีบันทึกอยู่บน <color=#42b9f5>Cloud</color> อยู่แล้ว\nคุณจะรับบันทึกบนนั้นขนาด " + cloud +
             " ลงมา หรือจะเผยแพร่บันทึกของเครื่องนี้ขนาด " + own + " ขึ้นไปทับละ ? "),
      [this, id] { Run(answer(id, true)); }, Tr("publish", "เผยแพร่"), *Color::Parse("#824F1D"),
      [this, id] { Run(answer(id, false)); }, Tr("download", "รับมา"), *Color::Parse("#353535"),
      [this] {
        Quorvel.CloseWarningBadge();
        ActualSignOut();
      },
      "", {}, GameIcon(&GameData::SaveIcon));
  if (window) window->Surprise();
  co_await Until(isFree);
}

Routine GameServices::answer(std::string id, bool publishes) {
  Busy busy(*this);
  Quorvel.CloseWarningBadge();  // what follows may tell who has died on another device
  if (publishes)
    co_await send(id, true);
  else
    co_await DownloadSaveFile();
  if (!publishes && Quorvel.SaveID != id) co_return;  // it has failed, or waits for the menu
  CloudState = publishes ? 0 : 1;
  SaveTool::SetInt("CloudState", CloudState);
}

// A device that was left open may hold an old one.
Routine GameServices::LookForOther() {
  if (!account().IsSignedIn()) co_return;
  const AccountService::LoadResult cloud = co_await account().Load(kId);
  if (cloud.ok && !isOwn(cloud)) co_await compare();
}

// --- up

// Another device may have saved since: its save isn't written over unasked.
Routine GameServices::UploadSaveFile(bool showText, bool preload) {
  if (!account().IsSignedIn() || !Quorvel.IsInternetReached()) co_return;
  std::optional<Busy> busy;
  if (preload) busy.emplace(*this);
  const AccountService::LoadResult cloud = co_await account().Load(kId);
  if (!cloud.ok) co_return tellFailure();
  if (isOwn(cloud)) {
    co_await send(valueOf(cloud.records, "SAVEID"), showText);
  } else {
    co_await uniteLost();
    if (!fetchesInMenu_) co_await compare();
  }
}

// In place of the save with this id.
Task<bool> GameServices::sendCopy(std::string replaced) {
  if (Quorvel.SaveID.empty()) Quorvel.GenerateNewSaveID();
  const std::string id = Quorvel.SaveID;
  const std::optional<std::string> save = co_await TransferCipher::EncryptAside(SaveTool::GetSaveData());
  if (!save) co_return false;
  const AccountService::Records copy{{"SAVEID", id}, {"SAVE", *save}, {"FROM", Device::Id()}};
  // If the game ends before the answer, it may be either, or an earlier copy that is still on its way.
  const std::string earlier = copiesUnderWay_++ ? SaveTool::GetString(kSharedIds) + "," : "";
  const std::string possible = earlier + replaced + "," + id;
  SaveTool::SetString(kSharedIds, possible);
  const AccountService::Result sent = co_await account().Save(copy);
  const bool isAlone = --copiesUnderWay_ == 0 && SaveTool::GetString(kSharedIds) == possible;
  if (sent.ok && isAlone) SaveTool::SetString(kSharedIds, id);
  if (!sent.ok) Log::Warning("The save could not be uploaded: ", sent.error);
  co_return sent.ok;
}

Routine GameServices::send(std::string replaced, bool showText) {
  const bool isSent = co_await sendCopy(replaced);
  if (!isSent) co_return tellFailure();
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
  fetchesInMenu_ = false;  // the player may have thought better of it
  co_await UploadSaveFile(true, true);
}

// After a save and after a journey. Several that wait for the same save need one upload, and that of a journey holds
// nobody up.
void GameServices::DirectSave() {
  uploadTells_ = true;
  if (std::exchange(uploadWaits_, true)) return;
  uploadBlocks_ = true;
  Run(uploadAfterSave());
}

// Whoever puts the device away doesn't wait for it.
void GameServices::UploadNews() {
  if (!hasNews()) return;
  uploadTells_ = true;
  if (!std::exchange(uploadWaits_, true)) Run(uploadAfterSave());
}

// If another device has saved since, the next start asks.
Routine GameServices::UploadAtEnd() {
  if (!hasNews()) co_return;
  const AccountService::LoadResult cloud = co_await account().Load(kId);
  if (cloud.ok && isOwn(cloud)) co_await sendCopy(valueOf(cloud.records, "SAVEID"));
}

void GameServices::LevelWasLoaded(const std::string& scene) {
  if (scene == "menu") fetchesInMenu_ = false;
  if (!Quorvel.IsPlaying || !account().IsSignedIn()) return;
  const std::string left = Quorvel.sceneLoader ? Quorvel.sceneLoader->LastScene : "menu";
  uploadTells_ |= left != "menu" && left != "permadeath";
  if (!std::exchange(uploadWaits_, true)) Run(uploadAfterSave());
}

// The copy is of one moment, as the file is.
Routine GameServices::uploadAfterSave() {
  co_await Until(
      [] { return !Quorvel.playerManager || (Quorvel.playerManager->IsSavedGame() && !SaveTool::IsHeld()); });
  uploadWaits_ = false;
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
  fetchesInMenu_ = Quorvel.IsPlaying;  // the save that is being played can't be replaced
  if (fetchesInMenu_)
    co_return tell("Go to the main menu to download the save", "กลับหน้าแรกก่อน แล้วค่อยรับบันทึกจาก Cloud", CloudIcon,
                   "download", 10);
  co_await takeSave(save, valueOf(cloud.records, "SAVEID"));
}

Routine GameServices::takeSave(std::optional<std::string> save, std::string id) {
  if (!save || !SaveTool::ApplySaveData(*save, SaveTool::OfThisDevice({"WELCOMEDAY", "WELCOMETEXT", "PERMADEATH"}))) {
    Log::Warning("The account's save can't be read. This device keeps its own.");
    co_return tellFailure();
  }
  if (SaveTool::GetFloat("SFX_V") <= 0) SaveTool::SetFloat("SFX_V", 1);
  if (SaveTool::GetFloat("BGM_V") <= 0) SaveTool::SetFloat("BGM_V", 0.1f);
  Quorvel.SaveID = id;
  SaveTool::SetString("SAVEID", id);
  SaveTool::SetString(kSharedIds, id);
  if (Ref<GUIOptionMenu> options = Find::First<GUIOptionMenu>()) options->SaveSetting(true);
  if (Ref<GUICharacterStart> page = Find::First<GUICharacterStart>()) page->Reload();
  IsUploader = false;
  if (Quorvel.Achievements) Quorvel.Achievements->ReloadAchievements();
  Log::Info("Game Saves <color=#17b2ff>Downloaded!</color> Save Data");
  tell("Downloaded Save from <color=#42b9f5>Cloud</color>!", "รับข้อมูลบันทึกเกมจาก <color=#42b9f5>Cloud</color> แล้ว!",
       PlayerIcon, "download", 5);
  Quorvel.Play2DSound(DownloadSFX, true);
  co_await uniteLost();
}

// --- who is lost for good

Routine GameServices::uniteLost() {
  LostAreSent = false;
  if (!account().IsSignedIn()) co_return;
  const AccountService::LoadResult cloud = co_await account().Load(kLost);
  if (!cloud.ok) co_return;
  const std::string there = valueOf(cloud.records, "PERMADEATH");
  const std::vector<std::string> known = Ext::ReadList(SaveTool::GetString("PERMADEATH"));
  std::vector<std::string> lost = known;
  for (const std::string& uid : Ext::ReadList(there)) Ext::AddOnce(lost, uid);
  const std::string all = Ext::WriteList(lost);
  SaveTool::SetString("PERMADEATH", all);
  if (Quorvel.character) Quorvel.character->PermadeathList = all;
  for (const std::string& uid : lost)
    if (!Ext::Has(known, uid) || isPlayed(uid)) lose(uid);
  const AccountService::Records changed{{"PERMADEATH", all}};
  if (all != there) {
    const AccountService::Result sent = co_await account().Save(changed);
    if (!sent.ok) co_return Log::Warning("The list of the lost could not be uploaded: ", sent.error);
  }
  LostAreSent = true;
}

// Whoever has died on another device is gone from this one, also in the middle of a game.
void GameServices::lose(const std::string& uid) {
  const std::string name = SaveTool::GetString(uid + "_NAME");
  if (name.empty()) return;
  Quorvel.WarningBadge(
      Tr(name + " died on another device. Death is for good.", name + " ตายที่อีกเครื่องไปแล้ว ตายแล้วหายไปเลย"), 10);
  if (Ref<GUICharacterStart> page = Find::First<GUICharacterStart>()) page->Reload();
  if (!isPlayed(uid)) return;
  Quorvel.Player()->IsNotPermaDeath = false;
  Quorvel.Player()->Dead();
}
