#include <SDL.h>

#include <algorithm>

#include "engine/base/texts.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/input/events.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_place.h"

DESCRIBE(TextField, Control) {
  FIELDS(Text, Display, Hint, MostCharacters, Multiline, OnlyNumbers, SelectsAll, OnChange, OnEndEdit, OnSelect)
  METHODS(Set, Select, Deselect)
}

// The one field that is being written in, and what keys do there. They don't reach the game meanwhile.
class Typing {
 public:
  static inline Ref<TextField> field;

  static void Begin(TextField& into) {
    [[maybe_unused]] static const int listening = Events::Listen(&Typing::take);
    field = into;
    Box box = UiPlaces::OnScreen(into.object()).Around();
    SDL_Rect place{Numbers::ToInt(box.min.x), Numbers::ToInt(Screen::Size().y - box.Max().y),
                   Numbers::ToInt(box.size.x), Numbers::ToInt(box.size.y)};
    SDL_SetTextInputRect(&place);  // the keyboard on a phone's screen leaves it free
    SDL_StartTextInput();
  }
  static void End() {
    field = {};
    SDL_StopTextInput();
  }

 private:
  static bool take(const SDL_Event& event) {
    if (!field) return false;
    const SDL_Scancode key = event.type == SDL_KEYDOWN ? event.key.keysym.scancode : SDL_SCANCODE_UNKNOWN;
    const bool leavesField = !field->Multiline && (key == SDL_SCANCODE_UP || key == SDL_SCANCODE_DOWN);
    const bool leavesWindow = key == SDL_SCANCODE_ESCAPE && field->Text.empty();
    if (leavesField || leavesWindow) {  // the key does the rest beyond it
      field->Deselect();
      return false;
    }
    if (event.type == SDL_TEXTINPUT) field->write(event.text.text);
    if (event.type == SDL_KEYDOWN) press(event.key.keysym);
    return event.type == SDL_TEXTINPUT || event.type == SDL_KEYDOWN;
  }
  // Keys by their place: on a Thai keyboard none of them stands for a "v".
  static void press(const SDL_Keysym& key) {
    TextField& f = *field;
    bool isCommand = key.mod & (KMOD_CTRL | KMOD_GUI);
    if (isCommand && key.scancode == SDL_SCANCODE_V) return f.write(Device::Clipboard());
    if (isCommand && key.scancode == SDL_SCANCODE_C) return Device::SetClipboard(f.Text);
    if (isCommand && key.scancode == SDL_SCANCODE_A) {
      f.isAllSelected_ = !f.Text.empty();
      return;
    }
    switch (key.scancode) {
      case SDL_SCANCODE_BACKSPACE:
        return f.erase(f.caret_ - 1, f.caret_);
      case SDL_SCANCODE_DELETE:
        return f.erase(f.caret_, f.caret_ + 1);
      case SDL_SCANCODE_LEFT:
        return f.goTo(f.caret_ - 1);
      case SDL_SCANCODE_RIGHT:
        return f.goTo(f.caret_ + 1);
      case SDL_SCANCODE_HOME:
        return f.goTo(0);
      case SDL_SCANCODE_END:
        return f.goTo(static_cast<int>(Texts::Length(f.Text)));
      case SDL_SCANCODE_ESCAPE:
        return f.Deselect();
      case SDL_SCANCODE_RETURN:
      case SDL_SCANCODE_KP_ENTER:
        return f.Multiline ? f.write("\n") : f.Deselect();
      default:
        return;
    }
  }
};

void TextField::started() {
  if (!Display) return;
  Display->Rich = false;
  Display->Wrap = Multiline;
}

void TextField::Set(std::string_view text) {
  if (text == Text) return;
  Text = text;
  moveCaret(static_cast<int>(Texts::Length(Text)));
  OnChange.Call(Text);
}

bool TextField::IsSelected() const { return Typing::field.get() == this; }
void TextField::Select() {
  if (IsSelected() || !CanBeUsed()) return;
  if (Typing::field) Typing::field->Deselect();
  Typing::Begin(*this);
  moveCaret(static_cast<int>(Texts::Length(Text)));
  isAllSelected_ = SelectsAll;
  OnSelect.Call(Text);
}
void TextField::Deselect() {
  if (!IsSelected()) return;
  Typing::End();
  OnEndEdit.Call(Text);
}
void TextField::LeaveFor(const Ref<Object>& pressed) {
  if (Typing::field && pressed != Ref<Object>(Typing::field->object())) Typing::field->Deselect();
}
void TextField::disabled() { Deselect(); }

static std::string onlyNumberSigns(const std::string& text, bool isAtStart) {
  std::string kept;
  for (char c : text)
    if ((c >= '0' && c <= '9') || c == '.' || (c == '-' && isAtStart && kept.empty())) kept += c;
  return kept;
}

bool TextField::dropSelected() {
  if (!std::exchange(isAllSelected_, false)) return false;
  Set("");
  return true;
}

void TextField::write(std::string_view added) {
  dropSelected();
  std::string text(added);
  if (!Multiline) text = Texts::Replace(Texts::Replace(text, "\r", ""), "\n", " ");
  if (OnlyNumbers) text = onlyNumberSigns(text, caret_ == 0);
  int length = static_cast<int>(Texts::Length(Text));
  if (MostCharacters > 0) text = Texts::Part(text, 0, static_cast<size_t>(std::max(0, MostCharacters - length)));
  if (text.empty()) return;
  moveCaret(caret_);
  size_t at = static_cast<size_t>(caret_);
  caret_ += static_cast<int>(Texts::Length(text));
  Text = Texts::Part(Text, 0, at) + text + Texts::Part(Text, at);
  OnChange.Call(Text);
}

void TextField::erase(int from, int to) {
  if (dropSelected() || from < 0 || to > static_cast<int>(Texts::Length(Text))) return;
  Text = Texts::Part(Text, 0, static_cast<size_t>(from)) + Texts::Part(Text, static_cast<size_t>(to));
  moveCaret(from);
  OnChange.Call(Text);
}

void TextField::goTo(int place) {
  isAllSelected_ = false;
  moveCaret(place);
}

// The game may have set a shorter text meanwhile.
void TextField::moveCaret(int to) { caret_ = std::clamp(to, 0, static_cast<int>(Texts::Length(Text))); }

void TextField::placeCaret(Vec2 screen) {
  if (Display) moveCaret(Display->characterAt(screen));
}

void TextField::lateFrame() {
  showState();
  if (Ref<Image> image = target(); image && IsSelected())
    if (Picture on = variant({}, image->Shown, "_on")) image->ShowInstead(on, Colors::White);
  show();
}

void TextField::show() {
  if (Hint) Hint->object().Show(Text.empty());
  if (!Display) return;
  Display->SetText(Text);
  moveCaret(caret_);
  Display->caret_ = IsSelected() ? caret_ : -1;
  Display->isInField_ = true;
  Display->isMarked_ = IsSelected() && isAllSelected_;
  if (Multiline) return;
  Font::Style style;
  style.size = Display->FontSize;
  style.rich = false;
  float caret = Font::Lay(Text, style)->carets[static_cast<size_t>(caret_)].x,
        room = UiPlaces::SizeOf(Display->object()).x;
  float& shift = Display->shift_;
  shift = IsSelected() ? std::clamp(shift, std::max(0.0f, caret - room + 4), caret) : 0;
}

void TextField::pointerClicked(const PointerPress& press) {
  Select();
  if (IsSelected()) placeCaret(press.screen);
}
