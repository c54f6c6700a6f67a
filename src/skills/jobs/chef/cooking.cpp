#include "skills/jobs/chef/cooking.h"

#include "core/behaviours/looks.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(SpawnFood, SkillBase) {}
DESCRIBE(CookingTimer, SkillBase) { FIELDS(Duration, Food, Num, FX, Offset, Preloader, SuccessSound) }
DESCRIBE(IronChef_Skill1, CookingTimer) {}
DESCRIBE(IronChef_Skill2, CookingTimer) {}
DESCRIBE(IronChef_Skill3, CookingTimer) {}
DESCRIBE(IronChef_Skill8, CookingTimer) {}
DESCRIBE(IronChef_Skill4, Flurry) {}

namespace {
Ref<ItemData> dishByChance() {
  std::vector<Ref<ItemData>> dishes = Quorvel.itemManager ? Quorvel.itemManager->Items : std::vector<Ref<ItemData>>();
  std::erase_if(dishes, [](const Ref<ItemData>& item) { return !item || item->Type != EquipType::Eatable; });
  if (dishes.empty()) return {};
  size_t passed = 0;
  while (Chance::Whole(0, 101) <= 70) ++passed;
  return dishes[passed % dishes.size()];
}
}  // namespace

void SpawnFood::started() {
  beginOnce();
  PlaySoundFX();
  Caster::Give(dishByChance(), Chance::Whole(1, Numbers::ToInt(Values().SkillSpawnFood)));
}

void SpawnFood::destroyed() { Log::Info("Remove it ", LifeTime); }

void CookingTimer::started() {
  begin();
  takeLevel(Numbers::ToInt(Values().SkilledPointPlus));
}

void CookingTimer::frame() {
  if (Preloader) {
    Preloader->Value = timeTmp;
    Preloader->ValueMax = Duration;
  }
  if (Quorvel.playerManager && Quorvel.playerManager->IsTravelling()) return;  // its dish would come after the save
  if (!CountTo(timeTmp, Duration, Clock::FrameTime())) return;
  Caster::Give(Food, Num);
  PlayOneOf({SuccessSound}, object().Position());
  object().Destroy();
}

void CookingTimer::lateFrame() { StayWithPlayer(object(), Offset); }

void CookingTimer::disabled() {
  for (const Ref<Particles>& steam : FX) LetFade(steam);
}
