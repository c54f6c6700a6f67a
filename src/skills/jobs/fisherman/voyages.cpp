#include "skills/jobs/fisherman/voyages.h"

#include "core/map/warp_loader.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/data/scenes.h"
#include "hud/player_hud.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"
#include "skills/skill_manager.h"

DESCRIBE(CaptainSkill3, SkillBase) { FIELDS(SceneToGo) }
DESCRIBE(CaptainSkill8, SkillBase) { FIELDS(SceneToGo) }

namespace {
int levelOf(const std::string& key) {
  const std::shared_ptr<SkillData> skill = SkillManager::Find(key);
  return skill ? std::max(skill->Level, 0) : 0;
}
}  // namespace

void CaptainSkill3::started() {
  if (SceneToGo.empty() || Scenes::Current() == "raft" || std::ranges::count(SceneToGo, Scenes::Current()) > 0) {
    Warn("Already here!", "คุณอยู่ในฉากนี้อยู่แล้ว");
    object().Destroy();
    return Caster::CostNothing("CAPTAIN_3");
  }
  beginOnce(3);
  Log::Info("Pay of <color=yellow>Captain 2</color>");
  Caster::Worked("CAPTAIN_3");
  const int known = std::min(levelOf("CAPTAIN_2"), static_cast<int>(SceneToGo.size()));
  Run(sail(SceneToGo[static_cast<size_t>(Chance::Whole(0, known))]));
}

Routine CaptainSkill3::sail(std::string scene) {
  co_await Seconds(1);
  if (Caster::IsAlive()) Quorvel.playerManager->Teleport(scene, "captain3");
}

void CaptainSkill8::started() {
  beginOnce(0);
  const auto level = static_cast<size_t>(levelOf("CAPTAIN_8"));
  std::vector<WarpStructure> warps;
  for (const std::string& scene : SceneToGo)
    if (level >= 5 || warps.size() < 5 * level) warps.push_back({scene, scene, "CAPTAIN8", 0, 5});
  if (!Quorvel.HUD) return;
  Quorvel.HUD->CloseAll();
  Quorvel.HUD->WarpListOpen(warps, false);
}
