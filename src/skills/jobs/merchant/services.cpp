#include "skills/jobs/merchant/services.h"

#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "items/screens/gui_upgrade_item.h"
#include "skills/objects/caster.h"
#include "skills/skill_manager.h"

DESCRIBE(MerchantInvestor, SkillBase) {}
DESCRIBE(MerchantOpenUpgrader, SkillBase) {}
DESCRIBE(MerchantOpenWarp, SkillBase) { FIELDS(Warps, Ballon) }
DESCRIBE(MerchantBallon, Component) {
  FIELDS(Moved, Speed)
  METHODS(ApplyNewMove)
}

namespace {
// False: there is no screen to open anything on.
bool payAndCloseAll(const std::string& skillKey) {
  if (SkillManager::OfGame()) SkillManager::OfGame()->PayPostponed(skillKey);
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
  return bool(Quorvel.HUD);
}
}  // namespace

void MerchantInvestor::started() {
  beginOnce(3);
  if (payAndCloseAll(SkillKey)) Run(openInvester());
}

Routine MerchantInvestor::openInvester() {
  co_await Seconds(0.2f);
  if (!Quorvel.HUD) co_return;
  Quorvel.TimeScale = 0;
  Quorvel.HUD->OpenInvester(Values());
}

void MerchantOpenUpgrader::started() {
  beginOnce(3);
  if (payAndCloseAll(SkillKey)) Run(openUpgradeItem());
}

Routine MerchantOpenUpgrader::openUpgradeItem() {
  co_await Seconds(0.2f);
  const Ref<GUIUpgradeItem> forge = Quorvel.HUD ? Quorvel.HUD->UpgradeItemMerchant : nullptr;
  if (!forge) co_return;
  Quorvel.TimeScale = 0;
  forge->MaximumLevel = Numbers::ToInt(Values().SkilledPointPlus);
  forge->object().Show();
  forge->OpenUpgrade();
}

void MerchantOpenWarp::started() {
  beginOnce(3);
  const int known =
      std::clamp(Numbers::ToInt(Values().SkilledPointPlus), 0, std::min(5, static_cast<int>(Warps.size())));
  if (payAndCloseAll(SkillKey)) Quorvel.HUD->WarpListOpen({Warps.begin(), Warps.begin() + known}, true);
  if (Ballon && Caster::Carrier()) callBalloon();
}

void MerchantOpenWarp::callBalloon() {
  if (const Ref<MerchantBallon> balloon = Find::First<MerchantBallon>()) return balloon->ApplyNewMove();
  if (Find::Named("MerchantBallon")) return;
  Object::Copy(Ballon, Caster::Carrier()->Position() + Vec3(Chance::Percent(50) ? -100.0f : 100.0f, 7, 5));
}

void MerchantBallon::started() {
  scale = object().Scale();
  ApplyNewMove();
  pointToGo.z = 0;
}

void MerchantBallon::ApplyNewMove() {
  Moved = false;
  if (Caster::Carrier()) pointToGo = Vec3(Caster::Carrier()->Position().xy() + Vec2(0, 5), object().Depth());
}

void MerchantBallon::frame() {
  const Vec3 here = object().Position();
  if (Moved) return object().SetPosition(here + Vec3(0, std::sin(static_cast<float>(Clock::Now()) * 5) * 0.005f));
  if (pointToGo.x != here.x) object().SetScale({pointToGo.x > here.x ? -scale.x : scale.x, scale.y, scale.z});
  object().SetPosition(Lerp(here, pointToGo, Speed));
  Moved = Distance(object().Position(), pointToGo) <= 1;
}
