#include "skills/jobs/fisherman/rope_swing.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/light.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/shapes.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "skills/objects/caster.h"
#include "skills/skill_manager.h"

DESCRIBE(PointToGo, Component) { FIELDS(Particle, Line, Light) }
DESCRIBE(CaptainSkill5, SkillBase) {
  FIELDS(Distance, PointFX)
  METHODS(Cancel)
}

namespace {
const std::string kSwing = "CAPTAIN_5";
constexpr float kButtonsHeight = 200;                 // pixels: touches down there aren't meant for the aim
constexpr float kAimTurn = 2;                         // degrees a frame, by keys
constexpr float kFirstReach = 5, kAimGrowth = 0.15f;  // within the view; and further each frame while one pushes on
}  // namespace

void CaptainSkill5::started() {
  Inz();
  if (!Quorvel.Player()) return object().Destroy();
  Caster::MarkReady(kSwing, true);
  if (SkillValues) Distance = Values().SkilledPointPlus;
  way_ = Vec2(-Caster::Facing(), 0.2f).Normalized();
  reach_ = kFirstReach;
  if (PointFX) pointFX = Object::Copy(PointFX->object(), object().Position())->Get<PointToGo>();
}

void CaptainSkill5::lateFrame() {
  if (object().IsDoomed()) return;  // the rope stays where the swing went
  if (Quorvel.TimeScale <= 0 || !Caster::IsAlive()) return Cancel();
  startPoint = Quorvel.Player()->object().Position() + Vec3(0, 1);
  readAim();
  keepInReach();
  facing = positionToGo.x > startPoint.x ? 1 : -1;
  Quorvel.Player()->Flip(facing);
  showAim();
}

void CaptainSkill5::readAim() {
  for (const Input::Finger& finger : Input::Touches()) {
    if (finger.overInterface || finger.position.y <= kButtonsHeight || !Camera::Main()) continue;
    positionToGo = Camera::Main()->ToWorld(finger.position, object().Depth());
    return way_.reset();
  }
  if (!way_) return;
  const float side = Input::Axis("Horizontal") != 0 ? Input::Axis("Horizontal") : way_->x;
  const float angle = Vec2(std::abs(way_->x), way_->y).Angle() + kAimTurn * Input::Axis("Vertical");
  if (Input::Axis("Horizontal") != 0) reach_ = side * way_->x > 0 ? reach_ + kAimGrowth : kFirstReach;
  way_ = Vec2(1, 0).Turned(std::clamp(angle, -80.0f, 80.0f)) * Vec2(side < 0 ? -1.0f : 1.0f, 1);
  positionToGo = startPoint + Vec3(*way_ * reach_);
}

void CaptainSkill5::keepInReach() {
  const Vec2 direction = (positionToGo - startPoint).xy().Normalized();
  const float length = std::min(::Distance(positionToGo, startPoint), Distance);
  positionToGo = startPoint + Vec3(direction * length);
  for (const RayHit& hit : Physics::RayAll(startPoint.xy(), direction, length)) {
    if (hit.Hit->IsTrigger || (!hit.HitObject->HasTag("Blocker") && hit.HitObject->Layer() != kGroundLayer)) continue;
    positionToGo = hit.Point + hit.Normal;
    return;
  }
}

void CaptainSkill5::showAim() {
  if (!pointFX) return;
  pointFX->object().SetPosition(positionToGo);
  if (pointFX->Line) pointFX->Line->Points = {startPoint, positionToGo};
}

// A little above the ground below, as far as there is room.
Vec3 CaptainSkill5::pointFounded(Vec3 position) {
  const std::optional<RayHit> roof = Physics::Ray(position.xy(), {0, 1}, Physics::kEndless, kGround);
  const std::optional<RayHit> floor = Physics::Ray(position.xy(), {0, -1}, Physics::kEndless, kGround);
  if (!floor || floor->Normal.y <= 0) return position;
  return floor->Point + Vec2(0, std::min(std::abs((roof ? roof->Point.y : 0) - floor->Point.y) / 2, 2.0f));
}

bool CaptainSkill5::SkillActive() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory || object().IsDoomed() || positionToGo == startPoint) return false;
  PlaySoundStartUsing();
  player->carrier().SetPosition(pointFounded(positionToGo));
  player->FaceDir = facing;
  Caster::Worked(kSwing);
  SkillManager::OfGame()->PaySkill(kSwing);
  removeSkillElement(1);
  return true;
}

void CaptainSkill5::removeSkillElement(float lineRemoveTime) {
  Caster::MarkReady(kSwing, false);
  Caster::CostNothing(kSwing);  // the swing pays for itself
  object().Destroy();
  if (!pointFX) return;
  if (const Ref<LineDrawing> rope = pointFX->Line) {
    rope->object().SetParent({});
    rope->object().Destroy(lineRemoveTime);
  }
  pointFX->object().Destroy();
}
