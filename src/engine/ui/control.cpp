#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"

DESCRIBE(Control, Component) { FIELDS(Usable, Target, Pressed, Off, OffTint, Sinks, PressSound) }
DESCRIBE(Button, Control) {
  FIELDS(OnClick, OnPress, OnRelease)
  METHODS(Click)
}
DESCRIBE(Toggle, Control) {
  FIELDS(IsOn, Mark, OnPicture, OffPicture, OnChange)
  METHODS(Set)
}

bool Control::CanBeUsed() const {
  if (!Usable) return false;
  for (Ref<Object> above = object(); above; above = above->Parent())
    if (Ref<UiGroup> group = above->Get<UiGroup>(); group && !group->Usable && group->IsEnabled()) return false;
  return true;
}

Ref<Image> Control::target() const { return Target ? Target : Get<Image>(); }

// "button_gold" is followed by "button_gold_down" while pressed, and by "button_off" when off.
static Picture namedLike(const Picture& usual, std::string_view ending) {
  if (!usual) return {};
  std::string path = usual.Path(), whole = path + std::string(ending);
  if (Picture::Exists(whole)) return Picture::Load(whole);
  size_t last = path.rfind('_');
  std::string kind = path.substr(0, last) + std::string(ending);
  return last != path.npos && last > path.rfind('/') && Picture::Exists(kind) ? Picture::Load(kind) : Picture{};
}

Picture Control::variant(const Picture& given, const Picture& usual, std::string_view ending) {
  if (given) return given;
  if (variantOf_ != usual || variantEnding_ != ending) {
    variant_ = namedLike(usual, ending);
    variantOf_ = usual;
    variantEnding_ = ending;
  }
  return variant_;
}

void Control::showState() {
  sunk_ = 0;
  Ref<Image> image = target();
  bool isOff = !CanBeUsed();
  if (!image) return;
  if (!isOff && !pressed_) return image->ShowInstead({}, Colors::White);
  Picture picture = isOff ? variant(Off, image->Shown, "_off") : variant(Pressed, image->Shown, "_down");
  constexpr Color kDarker{0.88f, 0.88f, 0.88f};
  image->ShowInstead(picture, picture ? Colors::White : isOff ? OffTint : kDarker);
  if (picture && !isOff) sunk_ = Sinks;
}

void Control::lateFrame() { showState(); }

void Control::pointerPressed(const PointerPress&) {
  if (!CanBeUsed()) return;
  pressed_ = true;
  if (PressSound) Audio::Play(PressSound);
}
void Control::pointerReleased(const PointerPress&) { pressed_ = false; }

void Button::Click() {
  if (CanBeUsed()) OnClick.Call();
}
void Button::pointerPressed(const PointerPress& press) {
  Control::pointerPressed(press);
  if (pressed_) OnPress.Call();
}
void Button::pointerReleased(const PointerPress& press) {
  bool wasPressed = pressed_;
  Control::pointerReleased(press);
  if (wasPressed) OnRelease.Call();
}
void Button::pointerClicked(const PointerPress&) { Click(); }

void Toggle::Set(bool on) {
  if (on == IsOn) return;
  IsOn = on;
  OnChange.Call(on);
}
void Toggle::enabled() { lateFrame(); }
void Toggle::lateFrame() {
  ::Show(Mark, IsOn);
  Ref<Image> image = target();
  if (const Picture& picture = IsOn ? OnPicture : OffPicture; image && picture) image->Shown = picture;
  showState();
}
void Toggle::pointerClicked(const PointerPress&) {
  if (CanBeUsed()) Set(!IsOn);
}
