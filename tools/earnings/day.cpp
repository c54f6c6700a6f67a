#include "day.h"

#include <unistd.h>

#include <filesystem>
#include <memory>

#include "devtools/walks/outfits.h"
#include "engine/app.h"
#include "items/screens/gui_item.h"
#include "late_game.h"
#include "quests/unasked.h"
#include "trades.h"

using namespace LateGame::Steps;

namespace {
void BeginPlaying() {
  StartOptions options;
  options.headless = options.waits = true;
  options.draws = false;
  options.seed = 1;
  options.saveFolder = std::filesystem::temp_directory_path() / Str("quorvel-earnings-", getpid());
  std::filesystem::remove_all(options.saveFolder);
  App::Start(options);
  Unasked::MaySpeak = false;
  Object::Copy(Templates::Load("Game/Root"));
  Object::Copy(Templates::Load("HUD/HUD"));
  for (MonthPreset& month : Quorvel.timer->WorldDate.Preset) month.RainRate = -1;
  Quorvel.character->RegisterPlayer(Quorvel.GetUniqueID(), "1,1,1", "Earner", 0);
  Quorvel.character->SelectPlayer(Quorvel.character->GetPlayers().back().UID);
  Quorvel.IsPlaying = true;
  Scenes::Load("myhouse");
  LateGame::Pass(0.1f);
  Quorvel.StopWaiting("loadingscene");
  LateGame::Within(60, LateGame::HasArrived);
}

// As strong as one is at this level, with food and tonics for a long day in the quick slots and an endless bag.
void GetReady(int32_t level, int32_t job) {
  Trade::CarryAnything();
  Quorvel.AutoPicking = true;
  Shortcut("Grant", "MASK,DIVEMASK,SANDSCARF");
  Outfits::Give(level, job);
  if (const int32_t jobLevel = level * 3 / 4; job > 0 && jobLevel > 32) {
    SkillManager::OfGame()->AddSkillByJobIndex(job, false, 2);
    Quorvel.Player()->ApplyJobNextLevel(jobLevel - 32);
  }
  LateGame::Pass(1);
  for (int slot = 0; const Ref<GUIItem> meal = Quorvel.HUD->shortcuts->Slot(slot); ++slot)
    if (meal->Item) Bag().AddItemByItemData(meal->Item, 200, "", {}, false);
}

// Those of a job. Each point goes to the weakest of them.
class Skills {
 public:
  explicit Skills(int32_t job) {
    for (const std::shared_ptr<SkillData>& skill : SkillManager::OfGame()->SkillDatas)
      if (skill->JobIndex == job && skill->Aviarable) all_.push_back(skill);
    for (int32_t& points = Quorvel.Player()->Status.JobPoint; points > 0 && !all_.empty(); --points) {
      const auto weakest = std::ranges::min_element(all_, {}, &SkillData::Level);
      if ((*weakest)->Level >= 5) return;
      ++(*weakest)->Level;
    }
  }
  void Use() {
    if (all_.empty() || ++frame_ % 30 != 0 || Quorvel.HUD->IsDialogOpenned()) return;
    const SkillData& next = *all_[static_cast<size_t>(frame_ / 30) % all_.size()];
    if (next.IsActive && Bag().IsSkillReady(next.Skill->ItemKey)) Bag().UseSkill(next.Skill->ItemKey);
  }

 private:
  std::vector<std::shared_ptr<SkillData>> all_;
  int frame_ = 0;
};
}  // namespace

std::vector<std::string> Day::Activities() {
  std::vector<std::string> names;
  for (const auto& [name, make] : Trade::All()) names.push_back(name);
  return names;
}

Takings Day::Play(const std::string& activity, int32_t level, int32_t job) {
  BeginPlaying();
  GetReady(level, job);
  Skills skills(job);
  Takings day{.Activity = activity, .Level = level};
  const std::unique_ptr<Trade> trade = Trade::All().at(activity)(level);
  trade->Prepare();
  Ledger ledger;
  ledger.Open();
  const int64_t start = Quorvel.timer->GameTime;
  while (Quorvel.timer->GameTime - start < static_cast<int64_t>(Quorvel.timer->SecPerDay * trade->Days)) {
    trade->Work(day);
    skills.Use();
    if (Quorvel.TimeScale <= 0) Quorvel.Player()->CloseAll();
    Frame::Run(false);
    ledger.Watch();
  }
  trade->Finish();
  ledger.CloseInto(day);
  for (double* sum : {&day.Earned, &day.Spent, &day.Experience}) *sum /= trade->Days;
  const std::string saves = App::Options().saveFolder;
  App::Stop();
  std::filesystem::remove_all(saves);
  return day;
}
