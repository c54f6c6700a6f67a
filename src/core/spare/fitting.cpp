/*
 * Components that fit objects to the screen, to the camera's view or to another rectangle. Those
 * that work in frame or lateFrame follow a screen that changes; ScaleByScreenSize acts at each
 * enabling and SpriteRendererFitScreen once. Where a result builds on the object's own starting
 * place or scale, ToScreenEdge and FixScaleGUI store that value first, so that repeated frames
 * don't add up.
 */
#include "core/spare/fitting.h"

#include <algorithm>

#include "core/ext/later.h"
#include "core/quorvel.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "engine/ui/ui_rect.h"

ENUM(SideType, Up, Down, Left, Right)
DESCRIBE(GUIFixed, Component) {
  FIELDS(Pages, SwitchBT, ParrentWork)
  METHODS(Switch)
}
DESCRIBE(ToScreenEdge, Component) { FIELDS(Side, Offset) }
DESCRIBE(KeepScaleRect, Component) { FIELDS(Rect, Objects, BaseSize) }
DESCRIBE(RectScaleFillter, Component) { FIELDS(TargetRect, Rect, Width, Height) }
DESCRIBE(GUICopyRectScale, Component) { FIELDS(ScaleMult, Source, Target) }
DESCRIBE(FixScaleGUI, Component) { FIELDS(Rect, ScaleMultTarget) }
DESCRIBE(ScaleByScreenSize, Component) { FIELDS(Rect, PerfectWidth, PerfectHeight, AllAAxis, EnableDelay) }
DESCRIBE(FixedRatio, Component) { FIELDS(EqipUI, RectPosition) }
DESCRIBE(FitScreenSize, Component) { FIELDS(TransformObject, Renderer, ScaleMult) }
DESCRIBE(SpriteRendererFitScreen, Component) { FIELDS(SpriteRender) }

namespace {
// Width over height: 1920 by 1080 gives about 1.78. A height of 0 gives 1 instead of a division by
// zero.
float aspect() {
  const Vec2 screen = Screen::Size();
  return screen.y > 0 ? screen.x / screen.y : 1;
}
// Sets the scale at which the sprite fills the view at the object's depth, times the margin. An
// image 400 wide counts as 4; with a half width of 8 and margin 1 the scale is 16 / 4 = 4. An
// empty image or no camera leaves the scale alone.
void cover(Object& object, const Sprite& sprite, Vec2 margin) {
  const Ref<Camera> camera = Camera::Main();
  const Vec2 size = sprite.Image.Size() * 0.01f;
  if (!camera || size.x <= 0 || size.y <= 0) return;
  const float depth = object.Position().z;
  object.SetScale(
      Vec3(2 * camera->HalfWidth(depth) / size.x * margin.x, 2 * camera->HalfHeight(depth) / size.y * margin.y, 1));
}
}  // namespace

void GUIFixed::frame() {
  constexpr float kVeryWide = 2.4f;
  const bool works = aspect() >= kVeryWide && ParrentWork && ParrentWork->object().IsShown();
  Show(SwitchBT, works);
  if (!works) {
    showIndex_ = 0;
    // -1 matches no page, so the first page is shown afresh once the panel works again.
    actualShow_ = -1;
    return;
  }
  if (Pages.size() >= 2) layOut();
  // Pages are switched only on a change, not each frame.
  if (showIndex_ != actualShow_ && showIndex_ <= 1) showOnly(showIndex_);
}
void GUIFixed::layOut() {
  if (Pages[1]) Pages[1]->SetOffsetMax({Pages[1]->OffsetMax().x, -150});
  if (!Pages[0]) return;
  Pages[0]->Anchor = {{0, 0.5f}, {0, 0.5f}};
  Pages[0]->Pivot.y = 0.5f;
  Pages[0]->At.y = 0;
}
void GUIFixed::showOnly(int page) {
  Log::Info(page == 0 ? "Show 0" : "Show 1");
  for (size_t i = 0; i < Pages.size(); ++i)
    if (Pages[i]) Pages[i]->object().Show(static_cast<int>(i) == page);
  actualShow_ = page;
}
void GUIFixed::Switch() {
  // Only chooses the page; the next frame shows it. With two pages, 1 steps to 2 and wraps to 0.
  actualShow_ = -1;
  if (++showIndex_ >= static_cast<int>(Pages.size())) showIndex_ = 0;
}

void ToScreenEdge::enabled() {
  // Kept because frame() overwrites the position: reading it back would add Offset again each
  // frame. Calling frame() at once spares a moment in the old place.
  oldPosition_ = object().Position();
  frame();
}
void ToScreenEdge::frame() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Box view = camera->View();
  switch (Side) {
    case SideType::Up:
      return object().SetPosition(Vec3(oldPosition_.x, view.Max().y) + Offset);
    case SideType::Down:
      return object().SetPosition(Vec3(oldPosition_.x, view.min.y) + Offset);
    case SideType::Left:
      return object().SetPosition(Vec3(view.min.x, oldPosition_.y) + Offset);
    case SideType::Right:
      return object().SetPosition(Vec3(view.Max().x, oldPosition_.y) + Offset);
  }
}

void KeepScaleRect::lateFrame() {
  if (!Rect || BaseSize <= 0) return;
  // With BaseSize 43, a rectangle 86 wide doubles the elements on all axes.
  for (const Ref<UiRect>& element : Objects)
    if (element) element->object().SetScale(Rect->Size.x / BaseSize);
}

void RectScaleFillter::created() {
  if (!Rect) Rect = Get<UiRect>();
}
void RectScaleFillter::lateFrame() {
  if (Rect && TargetRect && Width > 0 && Height > 0)
    Rect->object().SetScale(Vec3(TargetRect->Width() / Width, TargetRect->Height() / Height, 1));
}

void GUICopyRectScale::frame() {
  if (Source && Target) Target->Size = Source->Size * ScaleMult;
}

void FixScaleGUI::started() {
  if (!Rect) Rect = Get<UiRect>();
  // The untouched scale is the base for each frame; working from the current one would turn 0.9
  // into 0.81 and so on.
  if (Rect) scaleTmp_ = Rect->object().Scale();
}
void FixScaleGUI::lateFrame() {
  if (Rect) Rect->object().SetScale(scaleTmp_ * (aspect() >= 2 ? ScaleMultTarget : 1));
}

void ScaleByScreenSize::enabled() {
  Run(Later(EnableDelay, [this] { scale(); }));
}
void ScaleByScreenSize::scale() {
  Object& scaled = Rect ? Rect->object() : object();
  // A screen of 960 by 1080 against 1920 by 1080 gives 0.5 across and 1 down. Without AllAAxis
  // both axes take 0.5, which keeps the proportions.
  const float across = Screen::Size().x / PerfectWidth, down = Screen::Size().y / PerfectHeight;
  scaled.SetScale(Vec3(scaled.Scale().xy() * Vec2(across, AllAAxis ? down : across), 1));
  object().SendUpward("ApplyScale", scaled.Scale());
  // Sends both ratios, even when only the width was used.
  object().SendUpward("ApplyRatio", Str(across, ",", down));
}

void FixedRatio::frame() {
  if (!EqipUI) return;
  const float ratio = aspect();
  // 4:3 is about 1.33 and gives -60, 16:9 gives 10, 20:9 is about 2.22 and gives 55. The x stays
  // as it is.
  EqipUI->SetLocalPosition({EqipUI->LocalPosition().x, ratio < 1.5f ? -60.0f : ratio < 2 ? 10.0f : 55.0f});
}

void FitScreenSize::frame() {
  if (!TransformObject || !Renderer) return;
  constexpr float kFarthestSeen = 1000;
  // The default ScaleMult gives 1000 * 0.0015 = 1.5, so the sprite spans 2.25 times the view's
  // width and 1.5 times its height.
  const float k = kFarthestSeen * ScaleMult;
  if (TransformObject.get() != &object()) object().SetScale(1);
  cover(*TransformObject, *Renderer, {k * k, k});
}

void SpriteRendererFitScreen::started() {
  if (SpriteRender)
    cover(object(), *SpriteRender, {1, 1});
  else
    Log::Info("Sprite Renderer is <color=red>Null</color>");
}
