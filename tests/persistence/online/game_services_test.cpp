#include "persistence/online/game_services.h"

#include "characters/player/player_character.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "core/store/transfer_cipher.h"
#include "core/travel/player_manager.h"
#include "engine/base/texts.h"
#include "engine/net/web.h"
#include "engine/storage/save_store.h"
#include "engine/ui/graphics.h"
#include "game_test.h"
#include "hud/feedback/action_texts.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "menus/characters/gui_character_start.h"
#include "persistence/game/character_manager.h"
#include "persistence/game_save.h"

// The stand-in for an account, which also writes down what is asked of it.
class WatchedAccount : public LocalAccount {
 public:
  std::string calls;

  Answer<Result> SignInWithToken(const std::string& token) override {
    calls += "sign in; ";
    return LocalAccount::SignInWithToken(token);
  }
  void SignOut(bool clearToken) override {
    calls += "sign out; ";
    LocalAccount::SignOut(clearToken);
  }
  Answer<LoadResult> Load(const std::vector<std::string>& keys) override {
    calls += "load " + Texts::Join(keys, "+") + "; ";
    return LocalAccount::Load(keys);
  }
  Answer<Result> Save(const Records& records) override {
    calls += "save";
    for (const auto& [key, value] : records) calls += " " + key;
    calls += "; ";
    return LocalAccount::Save(records);
  }
};

class QuietGameRoot : public GameData {  // without what it does at the start and in every frame
 public:
  void started() override {}
  void frame() override {}
  void lateFrame() override {}
};
DESCRIBE(QuietGameRoot, GameData) {}

class ServicesTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    write(
        "templates/Line.json",
        R"({ "UiRect": {}, "GUIActionText": { "TextAction": "Text" }, "children": [ { "name": "Text", "Label": {} } ] })");
    TemplateStore::Get().Forget();
    AccountService::Use(&account);
    Web::PretendReachable(true);
    Quorvel.IsInternetWarning = 2;  // told already
    Quorvel.Language = GameLanguage::EN;
    root_->Add<QuietGameRoot>()->QuorvelAskingPopup = thing<GUIPopUp>();
    Quorvel.gameData->QuorvelAskingPopup->object().Hide();
    Quorvel.gameData->QuorvelAskingPopup->Header = thing<Label>("Question");
    feed = thing<GUIActionTextManager>("Feed");
    feed->TextInstance = Templates::Load<GUIActionText>("Line");
    Quorvel.HUD = thing<PlayerHUD>("HUD");
    Quorvel.HUD->SetEnabled(false);
    Quorvel.HUD->ActionText = feed;
    manager(Quorvel.playerManager)->SetEnabled(false);
  }
  void TearDown() override {
    GameTest::TearDown();
    AccountService::Use(nullptr);
    Web::PretendReachable({});
  }

  // What another device, or this one in the past, has left in the account.
  void fillAccount(const AccountService::Records& records) {
    account.Initialize();
    account.SignInWithToken(Storage::OwnSecret("account", 24));
    account.Save(records);
    account.SignOut(false);
    account.calls.clear();
  }
  static AccountService::Records otherSave(const std::string& id) {
    SaveStore other;
    other.Set("LAST_PLAYED", "1790000000");
    other.Set("CHAR", "B,");
    other.Set("B_NAME", "Boon");
    other.Set("LANGUAGE", 7);
    other.Set("SAVEID", id);
    return {
        {"SAVE", *TransferCipher::Encrypt(other.Export())}, {"SAVEID", id}, {"FROM", "phone"}, {"PERMADEATH", "X,"}};
  }
  void begin() {
    manager(Quorvel.Services);
    Quorvel.Services->StartService();
    wait();
  }
  void wait() { frames(60); }
  std::string said() {
    std::vector<std::string> all;
    for (const Ref<GUIActionText>& line : feed->object().GetAllBelow<GUIActionText>())
      if (!line->object().IsDoomed()) all.push_back(Texts::WithoutTags(line->TargetText));
    return Texts::Join(all, "; ");
  }

  WatchedAccount account;
  Ref<GUIActionTextManager> feed;
};

TEST_F(ServicesTest, ASaveIsNeverReplacedUnasked) {
  enum Answer { None, Publish, Download, Close };
  const std::string compares = "sign in; load FROM+SAVE+SAVEID; ", unites = "load PERMADEATH; save PERMADEATH; ",
                    uploads = "save FROM SAVE SAVEID; " + unites;
  struct Row {
    const char* name;
    const char* token;  // "" none, "good", or a foreign one
    AccountService::Records cloud;
    Answer answer;
    std::string calls, characters, said;
    int state = 5;            // what the player has chosen at last; 5: as before
    std::string shared = "";  // the id that this device sent or fetched last
  };
  AccountService::Records cut = otherSave("other");
  cut["SAVE"].resize(cut["SAVE"].size() / 2);
  const Row rows[] = {
      {"signed out", "", otherSave("other"), None, "", "A,", "You are not Signed In!"},
      {"an old token", "stale", otherSave("other"), None, "sign in; ", "A,", "Signed In Timeout!"},
      {"a new account", "good", {}, None, compares + uploads, "A,", "Signed In; Upload Save to Cloud!"},
      {"a record without a save",
       "good",
       {{"FROM", "phone"}},
       None,
       compares + uploads,
       "A,",
       "Signed In; Upload Save to Cloud!"},
      {"the same save", "good", otherSave("mine"), None, compares + unites, "A,", "Signed In"},
      {"played on since", "good", otherSave("other"), None, compares + uploads, "A,",
       "Signed In; Upload Save to Cloud!", 5, "other"},
      {"not answered", "good", otherSave("other"), None, compares, "A,", "Signed In"},
      {"published", "good", otherSave("other"), Publish, compares + uploads, "A,", "Signed In; Upload Save to Cloud!",
       0},
      {"downloaded", "good", otherSave("other"), Download, compares + "load FROM+SAVE+SAVEID; " + unites, "B,",
       "Signed In; Downloaded Save from Cloud!", 1},
      {"cut off", "good", cut, Download, compares + "load FROM+SAVE+SAVEID; ", "A,", "Signed In; Fail!"},
      {"closed", "good", otherSave("other"), Close, compares + "sign out; ", "A,", "Signed In; Sign Out!"},
  };
  for (const Row& row : rows) {
    SCOPED_TRACE(row.name);
    SetUp();
    SaveTool::SetString("CHAR", "A,");
    SaveTool::SetInt("LANGUAGE", 1);
    SaveTool::SetString("PERMADEATH", "Y,");
    SaveTool::SetInt("CloudState", 5);
    SaveTool::SetString("LAST_CLOUD_ID", row.shared);
    Quorvel.SaveID = "mine";
    fillAccount(row.cloud);
    Preferences::Set("access_token", std::string(row.token) == "good" ? Storage::OwnSecret("account", 24) : row.token);

    begin();
    GUIPopUp& question = *Quorvel.gameData->QuorvelAskingPopup;
    if (row.answer == Publish) question.callBack1Tmp();
    if (row.answer == Download) question.callBack2Tmp();
    if (row.answer == Close) question.callBack3Tmp();
    wait();
    EXPECT_EQ(account.calls, row.calls);
    EXPECT_EQ(SaveTool::GetString("CHAR"), row.characters);
    EXPECT_EQ(said(), row.said);
    EXPECT_EQ(SaveTool::GetInt("CloudState"), row.state);
    EXPECT_EQ(SaveTool::GetInt("LANGUAGE"), 1) << "the device's own";
    EXPECT_EQ(Quorvel.SaveID, row.characters == "B," ? "other" : "mine");
    const bool isUnited = Texts::Contains(row.calls, unites);
    EXPECT_EQ(SaveTool::GetString("PERMADEATH"), isUnited && row.cloud.contains("PERMADEATH") ? "Y,X," : "Y,");
    EXPECT_TRUE(Quorvel.gameData->PreloadID.empty()) << "nothing waits for ever";
    TearDown();
  }
  SetUp();
}

TEST_F(ServicesTest, WhereNobodyLivesNothingIsAsked) {
  manager(Quorvel.character);
  Quorvel.SaveID = "mine";
  fillAccount(otherSave("other"));
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  begin();
  EXPECT_FALSE(Quorvel.Services->IsAsking());
  EXPECT_EQ(said(), "Signed In; Downloaded Save from Cloud!");
  EXPECT_EQ(Quorvel.character->GetPlayers().size(), 1u);

  account.Save(otherSave("third"));
  Quorvel.Services->Run(Quorvel.Services->LookForOther());
  wait();
  EXPECT_TRUE(Quorvel.Services->IsAsking()) << "before the game begins";
}

TEST_F(ServicesTest, AGameThatIsClosedLeavesItsSaveInTheAccountUnlessAnotherDeviceHasSaved) {
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  begin();
  const auto close = [&] {
    Quorvel.GenerateNewSaveID();
    account.behaviour.delay = 0.2f;
    for (const Running last = RunLasting(Quorvel.Services->UploadAtEnd()); last.IsRunning(); usleep(1000))
      Frame::RunRoutines();
    account.behaviour.delay = 0;
    return account.Load({"SAVEID"}).Value().records.at("SAVEID");
  };
  EXPECT_EQ(close(), Quorvel.SaveID);
  account.Save(otherSave("other"));
  EXPECT_EQ(close(), "other");
}

TEST_F(ServicesTest, AsksWhereNothingClosesTheQuestionAndNoOtherStands) {
  Quorvel.SaveID = "mine";
  fillAccount(otherSave("other"));
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  GUIPopUp& question = *Quorvel.gameData->QuorvelAskingPopup;
  bool isAnswered = false;
  question.callBack1Tmp = [&] { isAnswered = true; };
  question.object().Show();
  begin();
  question.Yes();
  EXPECT_TRUE(isAnswered);
  Quorvel.IsLoadingScene = true;
  frames(1);
  EXPECT_FALSE(question.object().IsShown());
  Quorvel.IsLoadingScene = false;
  frames(1);
  EXPECT_TRUE(question.callBack3Tmp) << "which save is the right one";
  question.Yes();
  frames(1);
  EXPECT_TRUE(question.object().IsShown()) << "nobody can have seen it yet";
}

TEST_F(ServicesTest, WhatComesTooLateDoesNotCount) {
  SaveTool::SetString("CHAR", "A,");
  fillAccount(otherSave("other"));
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  begin();
  Quorvel.Services->TimeOut = 0.5f;
  account.behaviour.delay = 1;
  Quorvel.Services->Run(Quorvel.Services->DownloadSaveFile());
  EXPECT_FALSE(Quorvel.gameData->PreloadID.empty());
  frames(40);
  EXPECT_EQ(said(), "Signed In; Fail!");
  EXPECT_TRUE(Quorvel.gameData->PreloadID.empty());
  frames(60);
  wait();
  EXPECT_EQ(SaveTool::GetString("CHAR"), "A,");
}

TEST_F(ServicesTest, NobodyIsHeldUpByAnUploadBehindADoor) {
  const Ref<Image> blocker = Quorvel.gameData->BlockerClick = thing<Image>();
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  begin();
  Quorvel.IsPlaying = true;
  account.behaviour.delay = 2;
  {
    SaveTool::Together saving;
    Quorvel.Services->LevelWasLoaded("home");
    Quorvel.Services->DirectSave();
  }
  wait();
  EXPECT_TRUE(account.calls.ends_with("load SAVEID; ")) << account.calls;
  EXPECT_FALSE(blocker->CatchesTouches);
}

TEST_F(ServicesTest, ItsOwnCopiesAreNoOtherDevices) {
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  begin();
  const auto upload = [this](float delay) {
    account.behaviour.delay = delay;
    Quorvel.GenerateNewSaveID();
    Quorvel.Services->Run(Quorvel.Services->UploadSaveFile(false, false));
    frames(40);
  };
  upload(0.5f);  // is on its way while the next arrives
  upload(0);
  upload(0);
  EXPECT_FALSE(Quorvel.Services->IsAsking());
}

TEST_F(ServicesTest, SignsInThroughTheBrowserAndOutAgain) {
  begin();
  GameServices& services = *Quorvel.Services;
  services.Run(services.SigningIn());
  wait();
  EXPECT_TRUE(services.IsSignedIn);
  EXPECT_EQ(Preferences::Get("access_token"), Storage::OwnSecret("account", 24));
  EXPECT_NE(Quorvel.SaveID, "") << "by which this device knows its first copy again";
  account.calls.clear();

  std::optional<SaveTool::Together> save(std::in_place);  // one that runs; both wait for its end
  Quorvel.IsPlaying = true;
  services.LevelWasLoaded("home");
  services.DirectSave();
  wait();
  EXPECT_EQ(account.calls, "");
  save.reset();
  wait();
  EXPECT_EQ(account.calls, "load SAVEID; save FROM SAVE SAVEID; load PERMADEATH; ");

  services.Run(services.SigningIn());  // the same button
  EXPECT_TRUE(services.IsSignedIn) << "it asks first";
  Quorvel.gameData->QuorvelAskingPopup->callBack1Tmp();
  wait();
  EXPECT_FALSE(services.IsSignedIn);
  EXPECT_EQ(Preferences::Get("access_token"), "");
  EXPECT_EQ(said(), "Signed In; Upload Save to Cloud!; Sign Out!");
}

TEST_F(ServicesTest, TheSaveThatThePlayerChoseToKeepIsNotWrittenOver) {
  Quorvel.SaveID = "mine";
  Quorvel.IsPlaying = true;
  Quorvel.playerManager->Player = thing<PlayerCharacter>("Player");
  fillAccount(otherSave("other"));
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  begin();
  GUIPopUp& question = *Quorvel.gameData->QuorvelAskingPopup;
  question.No();
  wait();
  EXPECT_EQ(said(), "Signed In; Go to the main menu to download the save");
  Quorvel.Services->DirectSave();
  wait();
  EXPECT_FALSE(question.object().IsShown()) << "once is enough";
  Quorvel.Services->Run(thing<GameSave>()->UploadSaveToCloud());
  wait();
  EXPECT_FALSE(Texts::Contains(account.calls, "save FROM")) << account.calls;
  EXPECT_TRUE(question.object().IsShown()) << "instead it asks again";
  question.CloseAsking();

  manager(Quorvel.character);
  const Ref<GUICharacterStart> page = thing<GUICharacterStart>();
  Quorvel.Services->LevelWasLoaded("menu");
  Quorvel.IsPlaying = false;
  wait();
  question.No();
  wait();
  EXPECT_EQ(SaveTool::GetString("CHAR"), "B,");
  EXPECT_EQ(page->CharacterList.size(), 1u) << "the page shows who is there now";
}

TEST_F(ServicesTest, WhatAnotherDeviceHasSavedMeanwhileIsNotWrittenOver) {
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  begin();
  SaveTool::SetString("LAST_PLAYED", "946684800");  // by a clock that had lost the year
  account.Save(otherSave("other"));
  Quorvel.Services->DirectSave();
  wait();
  EXPECT_EQ(account.Load({"SAVEID"}).Value().records.at("SAVEID"), "other");
  const GUIPopUp& question = *Quorvel.gameData->QuorvelAskingPopup;
  EXPECT_TRUE(question.object().IsShown());
  EXPECT_TRUE(Texts::Contains(question.Header->Text, "(newer)\nor publish")) << question.Header->Text;
}

TEST_F(ServicesTest, WhoHasDiedForGoodOnAnotherDeviceDiesHereToo) {
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  begin();
  const Ref<PlayerCharacter> player = Quorvel.playerManager->Player = thing<PlayerCharacter>("Player");
  player->UID = "X";
  SaveTool::SetString("X_NAME", "Boon");
  Quorvel.Services->DirectSave();
  wait();
  EXPECT_TRUE(player->IsAlive);
  account.Save(otherSave("other"));
  Quorvel.Services->DirectSave();
  wait();
  EXPECT_FALSE(player && player->IsAlive);
}

TEST_F(ServicesTest, AGameThatEndsWhileItUploadsKnowsItsOwnSaveAgain) {
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  begin();
  account.behaviour.neverAnswer = true;
  Quorvel.SaveID = "sent";
  Quorvel.Services->Run(Quorvel.Services->UploadSaveFile(false, false));
  wait();

  account.behaviour.neverAnswer = false;
  account.SignOut(false);
  Quorvel.SaveID = "played on";
  begin();
  EXPECT_FALSE(Quorvel.gameData->QuorvelAskingPopup->object().IsShown());
  EXPECT_TRUE(account.calls.ends_with("save FROM SAVE SAVEID; load PERMADEATH; ")) << account.calls;
}

TEST_F(ServicesTest, WhoLosesTheLineMeanwhileIsNotSignedIn) {
  Preferences::Set("access_token", Storage::OwnSecret("account", 24));
  account.Initialize();
  account.behaviour.delay = 0.5f;
  manager(Quorvel.Services)->StartService();
  frames(5);
  Web::PretendReachable(false);
  wait();
  EXPECT_EQ(said(), "Your Internet Lost Connected; Sign Out!");
}
