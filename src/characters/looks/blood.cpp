#include "characters/looks/blood.h"

#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "npcs/character/npc_character.h"

DESCRIBE(BloodColorApply, Component) {
  FIELDS(FXs)
  METHODS(ApplyBloodColor)
}
DESCRIBE(BloodFace, Component) { FIELDS(SpriteRender) }
DESCRIBE(BloodOnFace, Component) {
  FIELDS(BloodObject, ScaleMultiply, SortingOrder)
  METHODS(AddFaceBlood)
}
DESCRIBE(BloodMaskLevel, Component) { FIELDS(BloodColor, LevelBloods, Level, DepthPlus, SelfCharacter, self) }
DESCRIBE(AddGroundBlood, Component) {
  FIELDS(GroundBlood, BloodColor)
  METHODS(ApplyBloodColor)
}
DESCRIBE(GroundBlood, Component) {
  FIELDS(Blood, Renderer, LifeTime)
  METHODS(ApplyBloodColor)
}
DESCRIBE(ToGround, Component) { FIELDS(Offset, ParrentIsNull, LifeTime) }
DESCRIBE(DeadBody, Component) {
  FIELDS(BloodMask, Offset, DeadSound, GoreSound, TorqueForce, TorqueForceMax, Force, OnGrounded, Helm, GoreFX)
  METHODS(ApplyBloodColor, NoHelm, GoreHavesting)
}
DESCRIBE(CharacterRagdoll, Component) { FIELDS(Root, Toque, ForceMax, ForceMin, Pop) }
DESCRIBE(ShowWhenDead, Component) { FIELDS(Character, Obj) }
DESCRIBE(BloodOnFaceMenu, Component) { FIELDS(Blood, TargetAlpha, Speed, BrutalObject) }

namespace {
constexpr size_t kMarksOnAFace = 3;

float anyAngle() { return static_cast<float>(Chance::Whole(-360, 360)); }

Vec3 groundBelow(const Object& thing, float length, Vec3 otherwise) {
  std::optional<RayHit> ground = Physics::Ray(thing.Position().xy() + Vec2(0, 1), {0, -1}, length, kGround);
  return ground ? Vec3(ground->Point) : otherwise;
}
}  // namespace

void BloodColorApply::ApplyBloodColor(Color color) {
  for (const Ref<Particles>& effect : FXs)
    if (effect) effect->StartColor = color;
}

// --- faces

void BloodOnFace::AddFaceBlood(BloodType& type) {
  if ((type.IsBlood && !Quorvel.HasBlood) || !BloodObject) return;
  std::erase_if(BFSpawned, [](const Ref<BloodFace>& mark) { return !mark; });
  if (BFSpawned.size() >= kMarksOnAFace) {
    BFSpawned.front()->object().Destroy();
    BFSpawned.erase(BFSpawned.begin());
  }
  Ref<Object> made = SpawnEffect(BloodObject, object().Position(), 0, object());
  Ref<BloodFace> mark = made ? made->Get<BloodFace>() : nullptr;
  if (!mark) return;
  made->SetRotation(anyAngle());
  made->SetScale(made->Scale() * ScaleMultiply);
  float shade = std::min(Chance::Real(0.5f, 10), 1.0f), faint = std::min(Chance::Real(0.5f, 10), 1.0f);
  type.BloodColor = type.BloodColor * Color(shade, shade, shade, faint);
  type.LifeTime = 10;
  mark->Parent = this;
  mark->SetupBloodType(type);
  if (mark->SpriteRender) mark->SpriteRender->Order = SortingOrder;
  BFSpawned.push_back(mark);
}

void BloodOnFace::ClearBloods() {
  for (const Ref<BloodFace>& mark : BFSpawned)
    if (mark) mark->object().Destroy();
  BFSpawned.clear();
}

void BloodFace::SetupBloodType(const BloodType& type) {
  typeBlood = type;
  SetupLifeTime(type.LifeTime);
  const float shade = Chance::Real(0.1f, 1);
  if (SpriteRender)
    SpriteRender->Tint = (type.BloodColor * Color(shade, shade, shade, 1)).WithAlpha(Chance::Real(0.05f, 1));
}

void BloodFace::frame() {
  if (!typeBlood || !SpriteRender) return;
  float alpha = typeBlood->BloodColor.a * Ratio(lifeTime, maxLifeTime);
  SpriteRender->Tint = typeBlood->BloodColor.WithAlpha(alpha);
  lifeTime -= GameFrameTime();
  if (alpha <= 0.05f || (typeBlood->IsBlood && !Quorvel.HasBlood)) object().Destroy();
}

void BloodFace::destroyed() {
  if (Parent) std::erase(Parent->BFSpawned, Ref<BloodFace>(this));
}

// --- wounds

void BloodMaskLevel::enabled() {
  if (!SelfCharacter) SelfCharacter = object().Root()->GetBelow<NPCCharacter>();
  if (!self) self = Get<Sprite>();
  Ref<Object> body = object().Parent();
  if (body) parrent = body->Get<Sprite>();
  deadBody = object().Root()->Get<DeadBody>();
  if (deadBody) deadBody->BloodMask = this;
  if (isDead) return;
  if (parrent) body->Need<SpriteMask>()->Image = parrent->Image;
  if (SelfCharacter) BloodColor = SelfCharacter->BloodColorSet;
  showLevel();
  object().SetLocalRotation(anyAngle());
  if (!scaleTmp) scaleTmp = object().Scale();
  object().SetScale({scaleTmp->x * Chance::Real(1, 2), scaleTmp->y * Chance::Real(1, 2), 1});
}

void BloodMaskLevel::showLevel() {
  if (!self) return;
  int shown = Quorvel.HasBlood ? Level : 0;
  if (shown >= 0 && static_cast<size_t>(shown) < LevelBloods.size())
    self->Image = LevelBloods[static_cast<size_t>(shown)];
  self->Tint = BloodColor;
}

void BloodMaskLevel::frame() {
  if (self && parrent) {
    self->Sorting = parrent->Sorting;
    self->Order = parrent->Order + DepthPlus;
  }
  showLevel();
  if (isDead || !SelfCharacter) return;
  BloodColor = SelfCharacter->BloodColorSet;
  float hurt = 1 - Ratio(SelfCharacter->HealthPoint, SelfCharacter->HealthPointMax);
  Level = static_cast<int>(hurt * static_cast<float>(LevelBloods.size()));
}

void BloodMaskLevel::Dead(Color color) {
  Level = static_cast<int>(LevelBloods.size()) - 1;
  BloodColor = color;
  isDead = true;
  showLevel();
}

void BloodMaskLevel::SetTransform(Ref<Object> transform) {
  if (!transform) return;
  object().SetLocalRotation(transform->LocalRotation());
  object().SetScale(transform->Scale());
}

// --- on the ground

void AddGroundBlood::started() {
  if (Quorvel.SceneConfig && Quorvel.SceneConfig->IsParrentItemToGround) return;
  Ref<Object> stain = SpawnEffect(GroundBlood, object().Position());
  if (!stain) return;
  stain->SetRotation(static_cast<float>(Chance::Whole(90, 280)));
  stain->SendUpward("ApplyBloodColor", BloodColor);
  stain->SetScale(static_cast<float>(Chance::Whole(1, 50)) / 10);
}

void GroundBlood::ApplyBloodColor(Color color) {
  if (Renderer) Renderer->Tint = color;
}

void GroundBlood::enabled() {
  lifeTimeMax = LifeTime;
  if (Renderer && !Blood.empty()) Renderer->Image = Chance::Pick(Blood);
  if (!Renderer) Renderer = Get<Sprite>();
}

void GroundBlood::frame() {
  if (!Renderer) return;
  LifeTime -= GameFrameTime();
  Renderer->Tint.a = Ratio(LifeTime, lifeTimeMax);
  if (LifeTime <= 0) object().Destroy();
}

void ToGround::enabled() {
  if (ParrentIsNull) object().SetParent({});
  if (LifeTime > 0) object().Destroy(LifeTime);
}

void ToGround::started() { object().SetPosition(groundBelow(object(), 10, {}) + Offset); }

// --- bodies

void DeadBody::created() {
  if (!BloodMask) BloodMask = object().GetBelow<BloodMaskLevel>();
}

void DeadBody::started() {
  for (const Ref<Body>& part : object().GetAllBelow<Body>())
    part->Push({Chance::Real(-Force.x, Force.x), Chance::Real(0, Force.y)});
  if (Ref<Body> own = Get<Body>()) own->Spin(Chance::Real(TorqueForce, TorqueForceMax));
  if (OnGrounded) object().SetPosition(groundBelow(object(), 5, {}) + Offset);
  PlayOneOf(DeadSound, object().Position());
}

void DeadBody::NoHelm() { Show(Helm, false); }

void DeadBody::GoreHavesting() {
  if (Quorvel.HasBlood && !GoreFX.empty()) {
    if (Ref<Object> gore = SpawnEffect(Chance::Pick(GoreFX), object().Position(), 3)) {
      gore->SetRotation(static_cast<float>(Chance::Whole(-45, 45)));
      gore->SendUpward("ApplyBloodColor", BloodColor);
    }
    Quorvel.AddFaceBlood(object(), {Colors::Red, true, 10}, 3);
  }
  if (Quorvel.HasHaptic) Quorvel.Haptic(0);
  PlayOneOf(GoreSound, object().Position());
}

void CharacterRagdoll::started() {
  auto fling = [this](const Ref<Body>& part) {
    Vec2 push(Chance::Real(ForceMin.x, ForceMax.x), Chance::Real(ForceMin.y, ForceMax.y));
    part->Push({object().Scale().x < 0 ? -push.x : push.x, push.y});
    part->Spin(Chance::Real(-Toque, Toque));
  };
  for (const Ref<Object>& part : object().Children())
    if (Ref<Body> body = part->Get<Body>(); body && Pop) fling(body);
  if (Root) fling(Root);
}

void ShowWhenDead::frame() {
  if (!Character) return;
  ShowAll(Obj, Character->HealthPoint <= 0);
}

void BloodOnFaceMenu::enabled() {
  if (Blood) alpha = Blood->Tint.a;
}

void BloodOnFaceMenu::frame() {
  if (BrutalObject) TargetAlpha = BrutalObject->IsActive() ? 1 : 0;
  alpha = Lerp(alpha, TargetAlpha, Speed);
  if (Blood) Blood->Tint.a = alpha;
}
