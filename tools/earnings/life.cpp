#include "life.h"

#include <unistd.h>

#include <filesystem>

#include "devtools/walks/outfits.h"
#include "engine/app.h"
#include "items/screens/gui_item.h"
#include "late_game.h"
#include "quests/unasked.h"
#include "trades.h"

using namespace LateGame::Steps;

namespace {
void BeginPlaying(uint32_t seed) {
  StartOptions options;
  options.headless = options.waits = true;
  options.draws = false;
  options.seed = seed;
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
}  // namespace

void Life::Begin(int32_t level, int32_t job, uint32_t seed) {
  BeginPlaying(seed);
  GetReady(level, job);
}

void Life::End() {
  const std::string saves = App::Options().saveFolder;
  App::Stop();
  std::filesystem::remove_all(saves);
}

Skills::Skills(int32_t job) {
  for (const std::shared_ptr<SkillData>& skill : SkillManager::OfGame()->SkillDatas)
    if (skill->JobIndex == job && skill->Aviarable) all_.push_back(skill);
  for (int32_t& points = Quorvel.Player()->Status.JobPoint; points > 0 && !all_.empty(); --points) {
    const auto weakest = std::ranges::min_element(all_, {}, &SkillData::Level);
    if ((*weakest)->Level >= 5) return;
    ++(*weakest)->Level;
  }
}

// The hardest blows a trade has by then; trades without a line here take their newest skills.
void Skills::KeepThreeForFights() {
  constexpr size_t kThree = 3;
  static const std::vector<std::string_view> hardest = {
      "GUARD7",    "GUARD5",    "GUARD3",  "SOLDIER3", "SOLDIER1",  "SOLDIER5",              // soldier
      "PREDATOR4", "PREDATOR2", "HUNTER7",                                                   // hunter
      "WIZARD5",   "WIZARD4",   "WIZARD2", "WIZARD1",  "S_THUNDER", "S_SUMMON", "S_REBORN",  // shaman
      "BERSK_6",   "BERSK_5",   "BOXER8",  "BERSK_2",  "BOXER1",    "BOXER4",   "BOXER6"};   // boxer
  const auto rank = [](const std::shared_ptr<SkillData>& skill) {
    return std::ranges::find(hardest, skill->Skill->ItemKey) - hardest.begin();
  };
  std::erase_if(all_, [](const auto& skill) { return !skill->IsActive || skill->Level <= 0; });
  std::ranges::reverse(all_);
  std::ranges::stable_sort(all_, {}, rank);
  if (all_.size() > kThree) all_.resize(kThree);
}

void Skills::Use() {
  if (all_.empty() || ++frame_ % 30 != 0 || Quorvel.HUD->IsDialogOpenned()) return;
  const SkillData& next = *all_[static_cast<size_t>(frame_ / 30) % all_.size()];
  if (next.IsActive && Bag().IsSkillReady(next.Skill->ItemKey)) Bag().UseSkill(next.Skill->ItemKey);
}
