#include <algorithm>
#include <array>

#include "characters/looks/blood.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"
#include "world/scene/side_scroll_camera.h"

// Places in the world and on the screen, and effects that appear there.

namespace {
std::optional<RayHit> groundBelow(Vec2 position) { return Physics::Ray(position, {0, -1}, Physics::kEndless, kGround); }

// Whether a wall stands between a point and one beside it.
bool findWall(Vec2 from, float reach, const char* side, std::vector<Ref<Collider>>& counted) {
  bool found = false;
  for (const RayHit& hit : Physics::RayAll(from, {reach < 0 ? -1.0f : 1.0f, 0}, std::abs(reach))) {
    if (hit.Hit->IsTrigger || !hit.HitObject->HasTag("Blocker") || std::ranges::count(counted, hit.Hit)) continue;
    counted.push_back(hit.Hit);
    Log::Info(side, " Hit <color=yellow>", hit.HitObject->Name(), "</color>");
    found = true;
  }
  return found;
}
}  // namespace

std::optional<Vec2> Facade::FindGround(Vec2 position) {
  std::optional<RayHit> ground = groundBelow(position);
  return ground ? std::optional(ground->Point) : std::nullopt;
}

Vec2 Facade::GetGroundTouch(Vec2 position, float) { return FindGround(position).value_or(Vec2()); }

Vec2 Facade::GetGroundTouchNormal(Vec2 position, float) {
  std::optional<RayHit> ground = groundBelow(position);
  return ground ? ground->Normal : Vec2();
}

Ref<Object> Facade::GetGroundObject(Vec2 position, float) {
  std::optional<RayHit> ground = groundBelow(position);
  return ground ? ground->HitObject : nullptr;
}

Vec3 Facade::PointClosedWall(Vec3 point, float add) {
  constexpr float kKnee = 0.3f;
  std::vector<Ref<Collider>> counted;
  const bool wallRight = findWall({point.x + add, point.y + kKnee}, -add, "Left", counted);
  const bool wallLeft = findWall({point.x - add, point.y + kKnee}, add, "Right", counted);
  if (wallLeft) return point + Vec3(add, 0);
  if (wallRight) return point - Vec3(add, 0);
  return point;
}

// Behind the end of a place nobody would get at it, nor back from a door there.
bool Facade::IsBeyondTheEnd(Vec3 from, Vec3 spot) {
  const Vec2 way(spot.x - from.x, 0);
  return std::ranges::any_of(Physics::RayAll(from.xy() + Vec2(0, 1), way, std::abs(way.x)),
                             [](const RayHit& hit) { return hit.HitObject->HasTag("Blocker"); });
}

bool Facade::IsInFront(Vec3 scale, Vec3 shooter, Vec3 target) {
  return scale.x > 0 ? target.x < shooter.x : target.x > shooter.x;  // pictures face left
}

float Facade::LookAt2D(Vec3 target, Vec3 mine) { return (target - mine).xy().Angle(); }

Vec3 Facade::StrToPos(std::string_view str) {
  const std::vector<std::string> parts = Texts::Split(str, ',');
  const auto part = [&](size_t i) {
    constexpr float kBeyondAnyPlace = 1e4f;
    const float value = i < parts.size() ? Numbers::FloatOr0(parts[i]) : 0;
    return std::abs(value) < kBeyondAnyPlace ? value : 0;
  };
  return {part(0), part(1), part(2)};
}

Ref<Camera> Facade::FindMainCamera() { return Camera::Main(); }

Ref<SideScrollCamera> Facade::FindSSCamera() {
  const Ref<Camera> camera = Camera::Main();
  return camera ? camera->Get<SideScrollCamera>() : nullptr;
}

bool Facade::IsFocusedPlayer() const {
  const Ref<SideScrollCamera> camera = Find::First<SideScrollCamera>();
  return camera && Player() && camera->FocusObject == Ref<Object>(Player()->object());
}

Vec2 Facade::Get2DPositionForCanvas(Vec3 pos) const { return HUD ? Get2DPositionForCanvas(pos, HUD->Canvas) : Vec2(); }

Vec2 Facade::Get2DPositionForCanvas(Vec3 pos, Ref<UiRect> CanvasRect) const {
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !HUD || !CanvasRect) return {};
  return (camera->ToViewport(pos) - Vec2(0.5f, 0.5f)) * CanvasRect->DrawnSize();
}

Vec2 Facade::Get2DPosition(Vec3 pos) {
  if (!SScam) SScam = Find::First<SideScrollCamera>();
  const Ref<Camera> camera = SScam ? SScam->Get<Camera>() : nullptr;
  return camera ? camera->ToScreen(pos) : Vec2();
}

Vec3 Facade::Get3DPosition(Vec3 pos) {
  if (!SScam) Log::Info("Find SS for 3D Position");
  const Vec2 onScreen = Get2DPosition(pos);
  return SScam ? Vec3(onScreen, pos.z - SScam->object().Position().z) : Vec3();
}

void Facade::Eq(float dura, float val) {
  if (!ssCam) ssCam = FindSSCamera();
  if (ssCam) ssCam->EQ(dura, val);
}

void Facade::WarpingVFX(Vec3 position, bool fly) {
  if (!fly) position = Vec3(GetGroundTouch(position.xy() + Vec2(0, 0.5f)), position.z);
  if (gameData) gameData->WarpingVFX(position, fly);
}

void Facade::WarpingVFX(Ref<Object> character, bool fly) {
  if (!character) return;
  if (!fly) return WarpingVFX(character->Position());
  if (Ref<Object> effect = gameData ? gameData->WarpingVFX(character->Position(), true) : nullptr)
    effect->SetParent(character);
}

void Facade::SpawnSmokePoint(Vec3 position) {
  if (gameData) SpawnEffect(gameData->SmokePoint, position, 3);
}

void Facade::AddFaceBlood(Ref<Object> target, const BloodType& typeBlood, float ranged) {
  if (!HasBlood || !target) return;
  BloodType shared = typeBlood;
  for (const Ref<Collider>& near : Physics::InCircle(target->Position().xy(), ranged))
    if (near) near->object().SendDown("AddFaceBlood", Argument::Record(shared));
}

// Plants see to their own material (Sway), since many are strewn later.
void Facade::CheckMaterials() {
  if (!gameData) return;
  gameData->WaterObjects.clear();
  for (const Ref<Object>& water : Find::Tagged("Water")) {
    const Ref<Sprite> sprite = water->Get<Sprite>();
    if (!sprite) continue;
    if (AdvancedShader && gameData->AdvancedWaterSprite) sprite->Image = gameData->AdvancedWaterSprite;
    gameData->WaterObjects.push_back(sprite);
  }
}

void Facade::SetCustomMouse(int index) {
  if (std::exchange(CustomCursorIndex, index) == index) return;
  MousePositionTmp = Input::Pointer();
  IsCustomCursor = index != 0;
  if (!gameData) return;
  constexpr int kKnife = 4;
  const Picture cursors[] = {{},
                             gameData->Cursor_Door,
                             gameData->Cursor_NPC,
                             gameData->Cursor_Hand,
                             gameData->Cursor_Knift,
                             gameData->Cursor_Hammer,
                             gameData->Cursor_Book};
  if (index >= 0 && index < std::ssize(cursors))
    Device::SetPointer(cursors[index], index == kKnife ? Vec2() : Vec2(0.5f, 0.5f));
}

Color Facade::Brigher(Color color) {
  const auto up = [](float part) { return std::clamp(part + 0.3f, 0.0f, 1.0f); };
  return {up(color.r), up(color.g), up(color.b), color.a};
}

bool Facade::IsBright(Color color) {
  const bool isStrongRed = color.r > 0.5f && color.g < 0.1f && color.b < 0.1f;
  return isStrongRed || 0.2126f * color.r + 0.7152f * color.g + 0.0722f * color.b > 0.5f;
}

std::string Facade::ByteToFormatSize(int64_t bytes) {
  double value = static_cast<double>(bytes);
  size_t unit = 0;
  while (unit + 1 < suffixes.size() && Numbers::RoundEven(value / 1024) >= 1) {
    value /= 1024;
    ++unit;
  }
  return Numbers::Grouped(value, 1) + suffixes[unit];
}
