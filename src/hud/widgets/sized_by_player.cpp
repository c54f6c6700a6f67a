#include "hud/widgets/sized_by_player.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/input/input.h"
#include "engine/ui/graphics.h"
#include "engine/ui/ui_place.h"

DESCRIBE(SizedByPlayer, Component) { FIELDS(Needs, Least) }
DESCRIBE(LettersSizedByPlayer, Component) { FIELDS(KeepsToItsRoom, Above) }
DESCRIBE(KeepBetween, Component) { FIELDS(Left, Right, Gap) }

static Vec2 smaller(Vec2 a, Vec2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }

void SizedByPlayer::created() {
  if (const Ref<UiRect> rect = Get<UiRect>()) usual_ = rect->Size;
}

// Not under a finger: the slider of this very setting would run away from it.
void SizedByPlayer::lateFrame() {
  if (Input::Touches().empty()) fit();
}

void SizedByPlayer::fit() {
  constexpr Vec2 kMargin{64, 80};  // for the title plate and the cross, which reach over a frame
  if (std::exchange(fittedFor_, Quorvel.GUIScale) == 1 && Quorvel.GUIScale == 1) return;  // as it is on any screen
  const Ref<Object> parent = object().Parent();
  const Ref<SizedByPlayer> window = parent ? parent->GetUpward<SizedByPlayer>() : nullptr;
  const float above = window ? window->object().Scale().x : 1;
  const float wanted = (Quorvel.GUIScale > 0 ? Quorvel.GUIScale : 1) / above;
  const Vec2 screen = UiPlaces::ScreenCanvasSize(true);
  const bool givesWay = Least != Vec2();
  const Vec2 usual = givesWay ? usual_ : UiPlaces::SizeOf(object());
  const Vec2 margin = smaller(kMargin, Vec2(UiPlaces::kScreenWidth, UiPlaces::kScreenHeight) - usual);
  const Vec2 needs = Needs != Vec2() ? Needs : (givesWay ? Least : usual) + margin;
  const float room = std::min(screen.x / needs.x, screen.y / needs.y);
  const float size = wanted > 1 ? std::clamp(room, 1.0f, wanted) : wanted;
  if (object().Scale().x != size) ++Changes;
  object().SetScale(size);
  if (givesWay) Get<UiRect>()->Size = smaller(usual, screen / size - margin);
  if (!window && (wanted > size || hasLargerLetters_)) growLetters(size);
}

void SizedByPlayer::growLetters(float grown) {
  hasLargerLetters_ = true;  // and they are told whenever the window's size changes
  for (const Ref<Label>& label : object().GetAllBelow<Label>()) {
    Ref<LettersSizedByPlayer> letters = label->Get<LettersSizedByPlayer>();
    if (!letters) {
      if (label->Text.empty() || !label->object().IsActive()) continue;  // most of a full bag's
      letters = label->object().Add<LettersSizedByPlayer>();
      letters->KeepsToItsRoom = true;
    }
    letters->Grown = grown;
  }
}

void LettersSizedByPlayer::created() {
  const Label& label = *object().Need<Label>();
  fontSize_ = label.FontSize;
  lineHeight_ = label.LineHeight;
}

void LettersSizedByPlayer::frame() {
  constexpr float kStep = 0.05f;
  Label& label = *Get<Label>();
  const float wanted = std::max(1.0f, Quorvel.GUIScale / Grown);
  const Vec2 room = findRoom();
  if (wanted == tried_ && room == room_ && (room == Vec2() || text_ == label.Text)) return;
  tried_ = wanted;
  room_ = room;
  text_ = label.Text;
  for (float size = wanted;; size = std::max(1.0f, size - kStep)) {
    label.FontSize = std::round(fontSize_ * size);
    label.LineHeight = std::round(lineHeight_ * size);
    if (size == 1 || room == Vec2() || fits()) return;
  }
}

Vec2 LettersSizedByPlayer::findRoom() const {
  if (KeepsToItsRoom) return UiPlaces::SizeOf(object());
  if (Above == 0) return {};
  const Box own = UiPlaces::OnCanvas(object()).Around();
  return {own.size.x, UiPlaces::ScreenCanvasSize(true).y / 2 - Above - own.min.y};
}

bool LettersSizedByPlayer::fits() const {
  const Label& label = *Get<Label>();
  const Vec2 needed = label.NeededSize();
  return needed.x <= room_.x && needed.y <= room_.y;
}

void KeepBetween::created() {
  const UiRect& rect = *object().Need<UiRect>();
  usualX_ = rect.At.x;
  usualWidth_ = rect.Size.x;
}

void KeepBetween::lateFrame() {
  const Vec2 screen = UiPlaces::ScreenCanvasSize(true);
  if (!Left || !Right || (seenChanges_ == SizedByPlayer::Changes && screen_ == screen)) return;
  seenChanges_ = SizedByPlayer::Changes;
  screen_ = screen;
  const auto box = [](const UiRect& rect) { return UiPlaces::OnCanvas(rect.object()).Around(); };
  const float from = box(*Left).Max().x + Gap, to = box(*Right).min.x - Gap;
  UiRect& rect = *Get<UiRect>();
  rect.At.x = usualX_;
  rect.Size.x = std::min(usualWidth_, (to - from) / object().Scale().x);
  const Box own = box(rect);
  rect.At.x += std::max(0.0f, from - own.min.x) - std::max(0.0f, own.Max().x - to);
}
