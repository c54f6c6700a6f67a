#include "engine/ui/key_button.h"

#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/hit_test.h"

DESCRIBE(KeyButton, Component) { FIELDS(Pressed) }

void KeyButton::frame() {
  if (!Input::WasPressed(Pressed) || !HitTest::Reaches(object())) return;
  if (const Ref<Button> button = Get<Button>()) button->Click();
}
