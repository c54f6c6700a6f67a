#include "hud/spare/layout.h"

#include "engine/base/texts.h"
#include "engine/drawing/camera.h"

DESCRIBE(KeepDown, Component) { FIELDS(KeepObject, Root) }
DESCRIBE(KeepMiddle, Component) { FIELDS(TextBase, Rect, Offset) }
DESCRIBE(KeepPosition, Component) { FIELDS(NameText, Scale) }
DESCRIBE(KeepRectPosition, Component) { FIELDS(TargetRect, MyRect) }
DESCRIBE(KeepZero, Component) { FIELDS(Rect) }
DESCRIBE(LineArranger, Component) { FIELDS(ObjectList) }
DESCRIBE(RectSizeAlong, Component) { FIELDS(TargetText, TargetTextTMP, AlongRect, Offset) }
DESCRIBE(PCPosition, Component) { FIELDS(Self, Position) }

void KeepDown::frame() {
  if (KeepObject) KeepObject->ToFront();
}

void KeepMiddle::frame() {
  if (!TextBase || !Rect) return;
  Rect->SetWidth(TextBase->NeededWidth() + Offset.x);
  if (Offset.y != 0) Rect->SetHeight(TextBase->NeededSize().y + Offset.y);
}

void KeepPosition::started() {
  if (NameText) NameText->SetLocalPosition({0, -Scale / std::max(1.0f, Screen::Size().x), 0});
}

void KeepRectPosition::frame() {
  if (TargetRect && MyRect) MyRect->SetLocalPosition(TargetRect->LocalPosition());
}

void KeepZero::frame() {
  if (!Rect) return;
  Rect->SetOffsetMin({});
  Rect->SetOffsetMax({});
}

void LineArranger::frame() {
  constexpr float kLetter = 10, kGap = 20;
  float x = 0;
  for (const Ref<Label>& text : ObjectList) {
    if (!text || !text->object().IsShown()) continue;
    text->object().Need<UiRect>()->At = {x, 0};
    x -= static_cast<float>(Texts::Length(text->Text)) * kLetter + kGap;
  }
}

void RectSizeAlong::lateFrame() {
  const Ref<Label> text = TargetTextTMP ? TargetTextTMP : TargetText;
  if (text && AlongRect) AlongRect->Size = Vec2(text->NeededWidth(), text->NeededSize().y) + Offset;
}
