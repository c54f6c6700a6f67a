#include "npcs/ai/danger_mark.h"

#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/ui/graphics.h"
#include "npcs/character/npc_character.h"

DESCRIBE(DangerMark, Component) { FIELDS(Ground, Height) }
DESCRIBE(MarkedBlow, Component) {
  FIELDS(Mark)
  METHODS(OnAttack, DoAction)
}

void DangerMark::Cover(Vec3 foot, float from, float to) {
  from_ = std::min(from, to);
  to_ = std::max(from, to);
  object().SetPosition({(from_ + to_) / 2, foot.y, foot.z});
  lateFrame();
}

// It throbs, the quicker the longer it has been there.
void DangerMark::frame() {
  age_ += GameFrameTime();
  if (Ground) Ground->Tint.a = 0.8f + 0.2f * std::sin(age_ * age_ * 14);
}

void DangerMark::lateFrame() {
  const Ref<Canvas> canvas = Get<Canvas>();
  const Ref<UiRect> rect = Ground ? Ground->Get<UiRect>() : nullptr;
  if (!canvas || !rect || from_ == to_) return;
  Ground->object().Show(Quorvel.TimeScale > 0);  // windows aren't covered
  const float y = object().Position().y;
  const Vec2 left = canvas->FromWorld({from_, y}), right = canvas->FromWorld({to_, y});
  rect->At = (left + right) / 2;
  rect->Size = {right.x - left.x, Height * (right.x - left.x) / (to_ - from_)};
}

void MarkedBlow::OnAttack() {
  const Ref<NPCCharacter> striker = Get<NPCCharacter>();
  if (mark_ || !striker || !striker->IsAlive) return;
  if (const Ref<Object> mark = SpawnEffect(Mark, object().Position())) mark_ = mark->Get<DangerMark>();
  frame();
}

void MarkedBlow::DoAction() {
  if (mark_) mark_->object().Destroy();
  mark_ = {};
  if (const Ref<NPCCharacter> striker = Get<NPCCharacter>()) striker->flipAfterAttackDelay = 0;
}

void MarkedBlow::frame() {
  constexpr float kLongest = 2.5f;  // a blow that was broken off never falls
  const Ref<NPCCharacter> striker = Get<NPCCharacter>();
  if (!mark_ || !striker) return;
  if (mark_->Age() > kLongest) return DoAction();
  striker->flipAfterAttackDelay = 1;
  const Vec3 foot = object().Position();
  mark_->Cover(foot, foot.x, foot.x + (object().Scale().x > 0 ? -striker->MeleeSize.x : striker->MeleeSize.x));
}
