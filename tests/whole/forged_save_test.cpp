#include <sys/resource.h>

#include <cstdlib>

#include "engine/base/texts.h"
#include "game_test.h"
#include "late_game.h"
#include "menus/characters/gui_character_start.h"
#include "whole/forgery.h"

// A late save is spoiled, entered by the menu and played. Here in a few ways; tools/forge asks for all.

namespace {
using namespace LateGame;

// The values on the left are worked out from those on the right, or point into them, and so change with them. Each is
// named by a part of its key; "" is any.
constexpr std::pair<const char*, const char*> kDependent[] = {
    {"_Happy _SUCCESS _Var _Energy _Food _HP", ""},
    {"_EXP _LEVEL _Point", "_EXP _LEVEL"},
    {"_Job", "_Job"},
    {"_STR _AGI _INT", "_STRExp _AGIExp _INTExp"},
    {"SHORT AllEquip_INV", "AllInventory_INV _SHORT"},
    {"_ALLINS _TPRICES _CANDLES _TDAY", "_ALLINS _TPRICES _TDAY GAMETIME"},
    {"LAST_DAY _BUFFED", "GAMETIME"},
    {"FOODTRAY", "OBJ_"},
    {"ITEMDROP_home", "ITEMSHERE PreviousScene"},  // by another door it passes, and picks up, other finds
    {"FollowerNPC", "_HP"},                        // a bride-to-be goes home when the player falls
};

class ForgedSave : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    DataFiles::SetFolder(ProjectRoot() + "/data");
    ASSERT_TRUE(Begin(3));
    uid_ = Quorvel.PlayerUID();
    late_ = saved();
    Frame::Stop();
    ASSERT_TRUE(enter(late_) && play());
    played_ = saved();
    Frame::Stop();
  }
  void TearDown() override {
    startAnew();
    GameTest::TearDown();
  }

  static SaveStore::Values saved() { return *SaveStore::Parse(SaveTool::GetSaveData()); }

  void startAnew() {
    Quorvel.Reset();
    Storage::SetFolder((folder_ / Str("save", getpid())).string());
    StartOptions options;
    options.headless = options.waits = true;
    options.draws = false;
    Frame::Start(options);
    Chance::Seed(1);
    Clock::SetToday({.year = 2026});  // the save tells when it was played
  }

  // False: the menu offers nobody.
  bool enter(const SaveStore::Values& save) {
    startAnew();
    SaveStore store;
    for (const auto& [key, value] : save) store.Set(key, value);
    SaveTool::ApplySaveData(store.Export());
    Scenes::Load("boot");
    Within(30, [] { return Scenes::Current() == "menu"; });
    Pass(0.5f);
    const Ref<GUICharacterStart> page = Find::AllWithHidden<GUICharacterStart>().at(0);
    page->object().Show();
    Pass(0.5f);
    page->StartGame();
    return Within(5, [] { return Quorvel.IsPlaying; });
  }

  // Looks into every window, fights, lets an hour pass and goes into the house. False: it got stuck.
  static bool play() {
    if (!Within(30, HasArrived)) return false;
    PlayerHUD& hud = *Quorvel.HUD;
    for (const auto open : {&PlayerHUD::OpenPlayerInventory, &PlayerHUD::OpenJobLevelUp, &PlayerHUD::OpenQuestList,
                            &PlayerHUD::OpenRelationList, &PlayerHUD::OpenNPCList, &PlayerHUD::OpenMap,
                            &PlayerHUD::OpenCalendar, &PlayerHUD::OpenCraft})
      lookAt([&] { (hud.*open)(); });
    for (const Ref<CrafterSystem>& station : Find::All<CrafterSystem>())
      lookAt([&] { hud.OpenCraftObject(station->object()); });
    lookAt([&] { hud.OpenInvester({}); });
    Quorvel.Player()->Attack();
    Steps::Bag().UseSkill("MERCHANT7");
    Quorvel.timer->TimeTravel(25);
    Pass(2);
    if (Quorvel.Player()->IsAlive)
      Quorvel.playerManager->Teleport("myhouse", 0, "myhouse_home");
    else
      hud.Respawn();
    if (!Within(60, [] { return Scenes::Current() == "myhouse" && HasArrived(); })) return false;
    Quorvel.playerManager->SaveAtOnce();
    return true;
  }

  static void lookAt(const std::function<void()>& open) {
    open();
    Pass(0.1f);
    Quorvel.HUD->CloseAll();
  }

  // In a process of its own, so that a crash or a hang is told and the next trial still runs.
  [[noreturn]] void trial(const Forgery& forgery) {
    const rlimit hang{60, 61};  // seconds of the processor's own
    setrlimit(RLIMIT_CPU, &hang);
    SaveStore::Values save = late_;
    forgery.ApplyTo(save);
    std::vector<std::string> faults;
    if (!enter(save) && !hidesTheCharacter(forgery)) faults.push_back("nobody to play");
    if (Quorvel.IsPlaying && !play()) faults.push_back("stuck in " + Scenes::Current());
    for (const std::string& loss : forgery.Losses(late_, played_, saved()))
      if (!follows(loss, forgery)) faults.push_back(loss);
    for (const std::string& fault : faults) std::fprintf(stderr, "%s\n", Texts::Replace(fault, uid_, "").c_str());
    std::_Exit(faults.empty() ? 0 : 1);
  }

  bool hidesTheCharacter(const Forgery& forgery) const {
    return forgery.keys.size() == 1 && (forgery.keys[0] == "CHAR" || forgery.keys[0] == uid_ + "_NAME");
  }

  bool follows(const std::string& loss, const Forgery& forgery) const {
    if (loss.starts_with(uid_ + " ")) return forgery.Touches("_NAME");  // the name once more
    const auto isLost = [key = loss.substr(0, loss.find(' '))](const std::string& part) {
      return Texts::Contains(key, part);
    };
    const auto isSpoiled = [&](const std::string& part) { return forgery.Touches(part); };
    return std::ranges::any_of(kDependent, [&](const auto& pair) {
      return std::ranges::any_of(Texts::Split(pair.first, ' '), isLost) &&
             std::ranges::any_of(Texts::Split(pair.second, ' '), isSpoiled);
    });
  }

  std::string uid_;
  SaveStore::Values late_, played_;
};
}  // namespace

TEST_F(ForgedSave, IsPlayedAndLosesNothingElse) {
  const std::vector<Forgery> all = Forgery::AllOf(late_);
  size_t first = 9, every = 71;
  if (const char* share = std::getenv("FORGE_SHARE")) std::sscanf(share, "%zu/%zu", &first, &every);
  for (size_t i = first; i < all.size(); i += every)
    EXPECT_EXIT(trial(all[i]), testing::ExitedWithCode(0), "") << "forgery " << i << ": " << all[i].Name();
  std::printf("every %zu. of %zu forgeries\n", every, all.size());
}
