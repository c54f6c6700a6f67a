#include "characters/spare/figures.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"

DESCRIBE(InGameJobIcon, JobIcon) { FIELDS(NoJob) }
DESCRIBE(EyeRays, Component) { FIELDS(tmp) }
DESCRIBE(Monster, Component) {}

void InGameJobIcon::frame() {
  if (Ref<PlayerCharacter> player = Quorvel.Player())
    show(player->Status.JobIndex, player->Status.JobClassIndex, NoJob);
}
