#include "skills/objects/skill_steps.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/data/scenes.h"
#include "engine/drawing/particles.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "world/props/breakables.h"

int Count(float value) { return Numbers::ToInt(std::ceil(value)); }

void Strike(const Ref<Object>& target, DamagePackage hit) {
  if (target) target->SendUpward("ApplyDamage", Argument::Record(hit));
}

void StrikeDirectly(const Ref<Object>& target, DamagePackage hit) {
  if (const Ref<DamageManager> victim = target ? target->Get<DamageManager>() : nullptr) victim->ApplyDamage(hit);
}

void Heal(CharacterSystem& who, float health) {
  const float lacking = who.HealthPointMax * (1 - who.Status.Infected) - who.HealthPoint;
  who.HealthPoint += std::min(health, std::max(lacking, 0.0f));
}

void Push(Object& target, Vec2 impulse) {
  if (const Ref<Body> body = target.Get<Body>()) body->Push(impulse);
}

void KnockBack(Object& target, Vec2 impulse) {
  target.SendUpward("ApplyPush", 1);
  Push(target, impulse);
}

Vec2 AwayFrom(const Object& source, const Object& target, Vec2 impulse) {
  return {source.Position().x > target.Position().x ? -impulse.x : impulse.x, impulse.y};
}

Ref<Object> MarkStunned(const Ref<Object>& marker, CharacterSystem& character) {
  const Ref<Object> mark = marker && character.CanStun ? Object::Copy(marker, character.object()) : nullptr;
  if (mark) mark->SetLocalPosition(character.SelfFXOffset);
  return mark;
}

bool BreakProps(Vec3 center, float range, const DamagePackage& hit) {
  const Targets props = Targets::Tagged({"Canhit"}).Within(range, center).With<BreakableObject>();
  for (const Ref<Object>& prop : props) StrikeDirectly(prop, hit);
  return !props.empty();
}

bool HasTagOf(const Ref<Object>& object, const std::vector<std::string>& tags) {
  return object && std::ranges::count(tags, object->Tag()) > 0;
}

bool IsGround(const Object& object) { return object.HasTag("Ground") || object.HasTag("Terrain"); }

Vec3 OnGround(Vec3 place, float lookFromAbove) {
  const Vec2 above = place.xy() + Vec2(0, lookFromAbove);
  const std::optional<Vec2> ground = Facade::FindGround(above);
  return ground && ground->y < above.y ? *ground : place.xy();
}

Vec3 GroundBeside(Vec3 from, float aside) {
  const Vec2 above = from.xy() + Vec2(0, 2.5f), there = above + Vec2(aside, 0);
  const std::optional<Vec2> ground = Quorvel.FindGround(there);
  const bool isFree = !IsGroundBetween(above, there, -0.3f) && !Quorvel.IsBeyondTheEnd(from, from + Vec3(aside, 0));
  return ground && isFree ? *ground : from.xy();
}

Vec2 GroundNormal(Vec3 from) {
  const Vec2 normal = Quorvel.GetGroundTouchNormal(from.xy());
  return normal.y > 0 ? normal : Vec2(0, 1);
}

bool IsGroundBetween(Vec2 from, Vec2 to, float shortBy) {
  const float length = Distance(from, to) - shortBy;
  return length > 0 && Physics::Ray(from, (to - from).Normalized(), length, kGround);
}

void StayWithPlayer(Object& object, Vec3 offset) {
  if (Quorvel.Player()) object.SetPosition(Quorvel.Player()->object().Position() + offset);
}

void Mirror(Object& object, float by) { object.SetScale({object.Scale().x * by, object.Scale().y, object.Scale().z}); }

void LetFade(const Ref<Particles>& particles) {
  if (particles && !Scenes::Unloading()) particles->DetachAndFade();
}

void Play(const Ref<Particles>& particles) {
  if (particles) particles->Play();
}

void Stop(const Ref<Particles>& particles) {
  if (particles) particles->Stop();
}

void Warn(std::string_view english, std::string_view thai, std::string_view id) {
  Notice(english, thai, GameIcon(&GameData::WarningIcon), id);
}
