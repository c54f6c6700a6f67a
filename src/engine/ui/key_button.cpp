#include "engine/ui/key_button.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/pointer.h"
#include "engine/ui/way_back.h"

DESCRIBE(KeyButton, Component) { FIELDS(Pressed, Sign) }

void KeyPress::Begin(Ref<Object> element, const std::string& button) {
  Cancel();
  element_ = element;
  button_ = button;
  tell(&Component::pointerPressed);
}

bool KeyPress::Follow() {
  if (!element_ || Input::IsHeld(button_)) return false;
  const bool clicks = element_->IsActive() && HitTest::Reaches(*element_);
  tell(&Component::pointerReleased);
  if (clicks) tell(&Component::pointerClicked);
  element_ = {};
  return clicks;
}

void KeyPress::Cancel() {
  tell(&Component::pointerReleased);
  element_ = {};
}

void KeyPress::tell(void (Component::*what)(const PointerPress&)) const {
  if (!element_) return;
  const PointerPress press{-1, UiPlaces::OnScreen(*element_).Around().Center()};
  for (const Ref<Component>& component : element_->Components())
    if (component) (component.get()->*what)(press);
}

bool KeyButton::Takes(const std::string& button) {
  return std::ranges::any_of(Find::All<KeyButton>(), [&](const Ref<KeyButton>& one) {
    return one->Pressed == button && HitTest::Reaches(one->object());
  });
}

void KeyButton::frame() {
  if (Input::WasPressed(Pressed) && HitTest::Reaches(object())) press_.Begin(object(), Pressed);
  if (press_.Follow()) WayBack::OpensBy(Pressed);
  if (Sign) Sign->Text = Input::PlayedWith() == Input::Means::Finger ? "" : Input::SignOf(Pressed);
}
