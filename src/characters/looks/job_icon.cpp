#include "characters/looks/job_icon.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/animation/animator.h"

DESCRIBE(JobIcon, Component) {
  FIELDS(Icon, Class2Icon, JobIcons, animation)
  METHODS(UpdateJob)
}
DESCRIBE(InGameJobIcon, JobIcon) { FIELDS(NoJob) }

void JobIcon::show(int job, int jobClass, const Picture& none) {
  if (Icon) {
    bool known = job >= 1 && static_cast<size_t>(job) <= JobIcons.size();
    if (known) Icon->Image = JobIcons[static_cast<size_t>(job) - 1];
    if (job == 0) Icon->Image = none;
    Icon->object().Show(job != 0 || none);
  }
  if (Class2Icon) Class2Icon->object().Show(jobClass > 1);
}

void JobIcon::UpdateJob(const std::string& suffix) {
  show(SaveTool::GetInt(suffix + "_JobIndex"), SaveTool::GetInt(suffix + "_JobClassIndex"), {});
}

void JobIcon::frame() {
  if (!animation) animation = Get<Animator>();
  if (animation) animation->SetInt("StandType", 1);
}

void InGameJobIcon::frame() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player())
    show(player->Status.JobIndex, player->Status.JobClassIndex, NoJob);
}
