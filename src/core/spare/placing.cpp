#include "core/spare/placing.h"

#include "core/behaviours/placing.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/device/device.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/player_quests_manager.h"

ENUM(Platform, Mobile, PC, Mac, Editor)
DESCRIBE(PreventFallDown, Component) { FIELDS(GroundLayer, YMustStay, YmustStayUp, IsPlayer) }
DESCRIBE(PreventVelocity, Component) { FIELDS(Rig, Limit) }
DESCRIBE(KeepInPosition, Component) { FIELDS(LimitedRanged) }
DESCRIBE(KeepKilled, Component) { FIELDS(NpcKey) }
DESCRIBE(PlatformManager, Component) { FIELDS(OnUpdate, UsedPlatform, Active) }
DESCRIBE(RemoveIfSlopeGround, Component) {}
DESCRIBE(ApplyAllTag, Component) { FIELDS(Tag) }

void PreventFallDown::lateFrame() {
  const Vec3 place = object().Position();
  if (std::optional<RayHit> ground =
          Physics::Ray(place.xy() + Vec2(0, 1), {0, -1}, Physics::kEndless, Layers{GroundLayer}))
    YMustStay = ground->Point.y;
  if (place.y >= YMustStay) return;
  Quorvel.DrawMark(Vec3(place.x, YMustStay, place.z), 0.1f, Colors::Yellow);
  object().SetPosition(Vec3(place.x, YMustStay + 0.1f, place.z));
}

void PreventVelocity::physicsStep() {
  if (Rig && Rig->Velocity().Length() > Limit) Rig->SetVelocity({});
}

void KeepInPosition::enabled() {
  npc_ = Get<NPCCharacter>();
  start_ = object().Position();
}
void KeepInPosition::frame() {
  if (!npc_ || npc_->IsSongKran || (Quorvel.npcManger && Quorvel.npcManger->IsFollowing(npc_->NPCKey))) return;
  if (Distance(object().Position(), start_) > LimitedRanged) object().SendUpward("StopMoveThere", 0.1f);
}

void KeepKilled::started() {
  const Ref<NPCCharacter> npc = Get<NPCCharacter>();
  if (!NpcKey.empty() || !npc) return;
  NpcKey = npc->NPCKey;
  if (npc->HealthPoint <= 0 && Quorvel.playerQuest && !Quorvel.playerQuest->IsKilled(NpcKey))
    Quorvel.playerQuest->Killed.push_back({.TargetKey = NpcKey, .QuestKey = "", .Count = 1});
}

void PlatformManager::started() {
  const bool isMobile = Device::Kind() == Device::Platform::Android;
  const bool matches = UsedPlatform == Platform::Mobile ? isMobile : UsedPlatform == Platform::PC && !isMobile;
  object().Show(matches == Active);
}
void PlatformManager::frame() {
  if (OnUpdate) started();
}

void RemoveIfSlopeGround::enabled() {
  if (Quorvel.SceneConfig && Quorvel.SceneConfig->IsParrentItemToGround) object().Destroy();
}

void ApplyAllTag::started() {
  object().SetTag(Tag);
  for (const Ref<Object>& child : object().Children())
    if (!child->HasTag("ArrowsSticker")) child->SetTag(Tag);
}
