#include "world/scene/side_scroll_camera.h"

#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/drawing/camera.h"
#include "engine/objects/find.h"
#include "engine/objects/floor.h"
#include "engine/physics/body.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "world/scene/view_borders.h"

DESCRIBE(SideScrollCamera, Component) {
  FIELDS(Cam2D, CameraOffset, PlayingOffset, PanSize, DelayPan)
  METHODS(FocusPlayer, FocusingPlayer, FocusPlayerDirected, EnoughDirecting)
  ORDER(900)  // when everybody has moved, before the camera's own steps
}

void SideScrollCamera::started() {
  PlayingOffset = CameraOffset = {0, 0, Quorvel.ZCamera};
  previousPosition_ = object().Position();
}

// What carries the player.
Ref<Object> SideScrollCamera::playersObject() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return {};
  const Ref<Object> ridden = player->object().Parent();
  return ridden ? ridden : Ref<Object>(player->object());
}

// --- told where to look

void SideScrollCamera::DirectFocus(Ref<Object> obj, Vec3 offset) {
  FocusObject = obj;
  CameraOffset = offset;
}

void SideScrollCamera::FocusPlayer(bool directed) {
  camDirected_ = directed;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (Quorvel.playerManager && !player) return;
  if (player && !player->object().Parent() && FocusObject == Ref<Object>(player->object())) return;
  PlayingOffset.x = CameraOffset.x;
  if (player) FocusObject = playersObject();
  CameraOffset = PlayingOffset;
  if (directed && FocusObject) jump();
  if (Quorvel.HUD) Quorvel.HUD->OnFocusObject(FocusObject, PlayingOffset);
}

void SideScrollCamera::FocusingPlayer() {
  if (!Quorvel.Player()) return;
  PlayingOffset.x = CameraOffset.x;
  CameraOffset = PlayingOffset;
  FocusObject = playersObject();
}

void SideScrollCamera::FocusPlayerDirected() {
  if (!Quorvel.Player()) return;
  startFocus(playersObject());
  if (Quorvel.HUD) Quorvel.HUD->OnFocusObject(FocusObject, PlayingOffset);
}

void SideScrollCamera::startFocus(Ref<Object> target) {
  FocusObject = target;
  CameraOffset = PlayingOffset;
  jump();
}

void SideScrollCamera::jump() { object().SetPosition(FocusObject->Position() + CameraOffset); }

// --- shaking

void SideScrollCamera::EQ(float dura, float val) { timeShaker_.push_back({dura, val}); }

void SideScrollCamera::frame() {
  if (Cam2D) Cam2D->SetLocalPosition({Cam2D->LocalPosition().xy(), std::abs(object().Position().z)});
  float height = 0;
  for (TimeShaker& s : timeShaker_) {
    if (s.Duration <= 0) continue;
    s.Duration -= Clock::FrameTime();
    height = std::min(s.Duration, 1.0f) * static_cast<float>(std::sin(Clock::Now() * s.Power * 50));
  }
  std::erase_if(timeShaker_, [](const TimeShaker& s) { return s.Duration <= 0; });
  CameraOffset.y = timeShaker_.empty() ? 0 : height;
}

// --- following

void SideScrollCamera::lateFrame() {
  stopForOptions();
  PlayingOffset.z = Quorvel.ZCamera;
  endDirecting();
  returnToPlayer();
  lookAhead();
  follow();
  Dir = object().Position() - previousPosition_;
  previousPosition_ = object().Position();
}

// The player can't walk about while its menu is open.
void SideScrollCamera::stopForOptions() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || player->object().Parent() || FocusObject != Ref<Object>(player->object())) return;
  if (!Quorvel.HUD || !Quorvel.HUD->IsDrawOptions) return;
  player->StopMove();
  if (player->Input) player->Input->MustStop();
  Quorvel.HUD->NPCCloseAll();
}

void SideScrollCamera::endDirecting() {
  if (!camDirected_) return;
  timeDelay_ += Clock::FrameTime();
  if (timeDelay_ <= 1) return;
  camDirected_ = false;
  timeDelay_ = 0;
}

// 1: it faces right.
static float sideOf(const Object& player) { return player.WorldScale().x < 0 ? 1 : -1; }

// What it looked at is gone: back to the player, one frame later.
void SideScrollCamera::returnToPlayer() {
  if (FocusCooldown <= 0 && !FocusObject && Quorvel.Player()) {
    if (backToPalyerTmp_ >= Clock::FrameTime()) {
      camDirected_ = true;
      startFocus(playersObject());
      CameraOffset.x = sideOf(*FocusObject) * PanSize;
      backToPalyerTmp_ = 0;
    } else {
      backToPalyerTmp_ += Clock::FrameTime();
    }
  }
  if (!FocusObject) FocusCooldown -= Clock::FrameTime();
}

void SideScrollCamera::lookAhead() {
  const Ref<Object> player = playersObject();
  if (!player) return;
  CameraOffset.x += ((Quorvel.IsFocusThing ? 0 : sideOf(*player) * PanSize) - CameraOffset.x) / DelayPan;
}

// Where it is drawn, or the whole world would stutter with each step of physics.
static Vec3 shownPlaceOf(const Object& object) {
  const Ref<Body> body = object.Get<Body>();
  return body ? Vec3(body->ShownPosition(), object.Position().z) : object.Position();
}

// Where the view may climb, it climbs with the ground and not with every jump.
static float jumpHeightOf(Vec3 feet) {
  constexpr float kHighestJump = 2.4f;
  const std::optional<float> ground = Floor::Highest(Find::All<Floor>(), feet.x);
  return std::clamp(feet.y - ground.value_or(0), 0.0f, kHighestJump);
}

void SideScrollCamera::follow() {
  if (!FocusObject) return;
  Vec3 target = shownPlaceOf(*FocusObject) + CameraOffset + Quorvel.CameraOffet;
  // Large interfaces need more room around what they speak of.
  if (!FocusObject->HasTag("Player")) target.z *= std::clamp(Quorvel.GUIScale, 1.0f, 2.4f);
  target = withinBorders(target);
  const Vec3 from = object().Position();
  object().SetPosition(camDirected_ ? target : from + (target - from) * 0.5f);
}

Vec3 SideScrollCamera::withinBorders(Vec3 target) const {
  const Ref<ViewBorders> borders = Find::First<ViewBorders>();
  const Ref<Camera> camera = Get<Camera>();
  if (!borders || !camera) return target;
  const float away = object().Position().z - target.z;
  if (borders->Lift > 0) target.y -= jumpHeightOf(shownPlaceOf(*FocusObject));
  const Vec2 shake{0, CameraOffset.y};
  const Vec2 half{camera->HalfWidth(away), camera->HalfHeight(away)};
  return Vec3(borders->Hold(target.xy() - shake, half) + shake, target.z);
}
