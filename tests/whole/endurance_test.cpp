#include <malloc.h>

#include <cstdlib>
#include <set>

#include "core/ext/record.h"
#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "core/travel/scene_loader.h"
#include "devtools/auto_play.h"
#include "engine/storage/save_store.h"
#include "engine/text/font.h"
#include "engine/ui/graphics.h"
#include "game_test.h"
#include "late_game.h"
#include "quests/screens/daily_reward.h"
#include "quests/unasked.h"

// The automatic player plays a late character, and presses its skills too. Here for a minute; tools/endure asks for
// longer rounds, which also show whether it gets everywhere and whether memory or the save grow from lap to lap.

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
static size_t BytesInUse() { return __sanitizer_get_current_allocated_bytes(); }
#else
static size_t BytesInUse() { return mallinfo2().uordblks + mallinfo2().hblkhd; }
#endif

namespace {
int Asked(const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; }

// What must come to an end within so many seconds.
struct Passing {
  const char* what;
  int seconds;
  bool (*lasts)();
  int frames = 0;
};

// Measured on each coming home.
struct Lap {
  size_t memory, save;
};

void ExpectTalliedOnce(const std::vector<Record>& tallies) {
  std::set<std::string> seen;
  for (const Record& tally : tallies)
    EXPECT_TRUE(seen.insert(tally.Text(1) + " for " + tally.Text(3)).second) << tally.Text(1) << " stands there twice";
}

// Three parts of the save grow with what is done, each up to a limit: a place remembers twenty leftovers and what the
// last minutes have left, each kind that has fallen is tallied once a quest, and what is put down needs room. They
// still fill up after an hour, so they count apart.
size_t SizeWithoutFillingParts(const SaveStore::Values& save) {
  size_t size = 0;
  for (const auto& [key, value] : save) {
    const std::string text = std::visit([](const auto& plain) { return Str(plain); }, value);
    if (key.starts_with("ITEMDROP_") || key.starts_with("ITEMSHERE_")) {
      EXPECT_LT(Record::AllIn(text, '&', '|').size(), 200u) << key;
    } else if (key.starts_with("OBJ_")) {
      EXPECT_LT(Record::AllIn(text, '&', '|').size(), 100u) << key;
    } else if (key.ends_with("_Q_KILLED")) {
      ExpectTalliedOnce(Record::AllIn(text, ',', '|', 4));
    } else {
      size += key.size() + text.size();
    }
  }
  return size;
}

class Endurance : public GameTest {
 protected:
  void TearDown() override {
    Log::Unlisten(listener_);
    Unasked::MaySpeak = false;
    GameTest::TearDown();
  }

  void begin(int job) {
    DataFiles::SetFolder(ProjectRoot() + "/data");
    Chance::Seed(static_cast<uint64_t>(Asked("ENDURE_SEED", job)));
    listener_ = Log::Listen([this](const Log::Line& line) {
      if (line.level == Log::Level::Error) ADD_FAILURE() << where() << line.text;
    });
    ASSERT_TRUE(LateGame::Begin(job));
    for (const std::shared_ptr<SkillData>& skill : SkillManager::OfGame()->SkillDatas)
      if (skill->JobIndex == job && skill->IsActive) skills_.push_back(skill);
    Unasked::MaySpeak = true;
    const Ref<AutoPlay> bot = Find::First<AutoPlay>();
    bot->PreventScene = Kinds::Get().Backstage;
    bot->KillsCount = 5;  // enough to go on from any place
    bot->StarterKit();    // else the bosses take a third of the hour
    bot->StartPlay();
  }

  void playFrame() {
    Frame::Run(false);
    if (++frame_ % 45 == 0) pressSomething();
    if (frame_ % 120 == 0 && IsShown(Quorvel.HUD->DayReward->Frame)) Quorvel.HUD->DayReward->GetReward();
    const bool isDreaming = Scenes::Current() == "spacewar";
    if (isDreaming && frame_ % 1200 == 0) wakeUp();
    if ((LateGame::HasArrived() || isDreaming) && place_ != Scenes::Current()) noteArrival();
    for (Passing& state : passing_) {
      state.frames = state.lasts() ? state.frames + 1 : 0;
      ASSERT_LT(state.frames, state.seconds * 60) << where() << "stuck: " << state.what;
    }
  }

  // A skill, with a weapon that suits it, as a slot of the quick bar would.
  void pressSomething() {
    if (!LateGame::HasArrived() || Quorvel.HUD->IsDialogOpenned()) return;
    const std::shared_ptr<SkillData> skill = Chance::Pick(skills_);
    const std::string key = skill->Skill->ItemKey;
    CharacterInventory& bag = *Quorvel.Player()->Inventory;
    if (!bag.IsSkillReady(key)) return;
    bag.Money = std::max(bag.Money, 100000);
    LateGame::Steps::Shortcut("Hold", skill->DT == DamagesType::Projectile ? "AK47" : "KATANA");
    if (skill->ItemTypeRequest == 2) LateGame::Steps::Shortcut("Hold", "SHIELD3");
    if (bag.UseSkill(key)) used_.insert(key);
  }

  // The automatic player can't fly, and knows no way out of the dream.
  static void wakeUp() {
    for (const Ref<Object>& root : Find::Roots())
      if (!root->IsLasting()) root->SendDown("Done");
  }

  void noteArrival() {
    place_ = Scenes::Current();
    passing_.back().frames = 0;
    ++journeys_;
    reached_.insert(place_);
    sinceLap_.insert(place_);
    if (place_ != "home" || sinceLap_.size() < 25) return;  // a skill may lead home too
    sinceLap_.clear();
    for (int i = 0; i < 4000; ++i) Font::Measure(Str(i), {});  // the last texts are kept laid out; that is no growth
    const size_t memory = BytesInUse();
    const std::string save = SaveTool::GetSaveData();
    laps_.push_back({memory, SizeWithoutFillingParts(*SaveStore::Parse(save))});
    std::printf("%smemory %zu kB, save %zu bytes, %zu without what fills up, %zu components\n", where().c_str(),
                memory / 1024, save.size(), laps_.back().save, Find::Everything().size());
    std::fflush(stdout);
  }

  // The first laps read every place. The last two must add little: some trades still find new things for the bag.
  void expectNoGrowth() const {
    ASSERT_GE(laps_.size(), 5u);
    const Lap& settled = laps_[laps_.size() - 3];
    EXPECT_LT(laps_.back().memory, settled.memory * 103 / 100);
    EXPECT_LT(laps_.back().save, settled.save * 103 / 100);
  }

  void expectToHaveSeenAll() const {
    for (const std::string& scene : Scenes::List())
      EXPECT_TRUE(!SceneLoader::IsPlace(scene) || reached_.contains(scene)) << "never in " << scene;
    for (const std::shared_ptr<SkillData>& skill : skills_)
      EXPECT_TRUE(used_.contains(skill->Skill->ItemKey)) << "never used " << skill->Skill->ItemKey;
  }

  std::string where() const { return Str("frame ", frame_, " in ", Scenes::Current(), ": "); }

  std::vector<Passing> passing_ = {
      {"the waiting sign", 30, [] { return !Quorvel.gameData->PreloadID.empty(); }},
      {"the loading screen", 30, [] { return Quorvel.IsLoadingScene; }},
      {"the black screen", 30, [] { return Quorvel.Player() && Quorvel.HUD->BlackTexture->Tint.a > 0.5f; }},
      {"the pause", 90, [] { return Quorvel.TimeScale <= 0; }},
      {"a window", 90, [] { return Quorvel.HUD->IsDialogOpenned(); }},
      {"one place", 600, [] { return true; }},
  };
  std::vector<std::shared_ptr<SkillData>> skills_;
  std::set<std::string> reached_, sinceLap_, used_;
  std::vector<Lap> laps_;
  std::string place_ = "home";
  int frame_ = 0, journeys_ = 0, listener_ = 0;
};
}  // namespace

TEST_F(Endurance, TheAutomaticPlayerMeetsNoFault) {
  const int minutes = Asked("ENDURE_MINUTES", 1);
  ASSERT_NO_FATAL_FAILURE(begin(Asked("ENDURE_JOB", 4)));
  while (frame_ < minutes * 3600 && !HasFatalFailure()) playFrame();
  std::printf("%d frames, %d journeys, %zu places, %zu of %zu skills\n", frame_, journeys_, reached_.size(),
              used_.size(), skills_.size());
  EXPECT_GT(journeys_, 0);
  EXPECT_FALSE(used_.empty());
  if (minutes < 60) return;
  expectToHaveSeenAll();
  expectNoGrowth();
}
