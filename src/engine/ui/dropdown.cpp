#include <algorithm>

#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/way_back.h"

DESCRIBE(Dropdown, Control) {
  FIELDS(Options, Value, Caption, List, Row, OnChange)
  METHODS(Set, SetOptions, Refresh, Open, Close)
}

void Dropdown::started() {
  ::Show(Row, false);
  Close();
  Refresh();
}

void Dropdown::Set(int value) {
  value = std::clamp(value, 0, std::max(0, static_cast<int>(Options.size()) - 1));
  if (value == Value) return;
  Value = value;
  Refresh();
  OnChange.Call(Value);
}

void Dropdown::SetOptions(std::vector<std::string> options) {
  Options = std::move(options);
  Value = std::clamp(Value, 0, std::max(0, static_cast<int>(Options.size()) - 1));
  Refresh();
  if (IsOpen()) makeRows();
}

void Dropdown::Refresh() {
  bool isIn = Value >= 0 && Value < static_cast<int>(Options.size());
  if (Caption) Caption->SetText(isIn ? Options[static_cast<size_t>(Value)] : "");
}

void Dropdown::Open() {
  if (!List || Options.empty()) return;
  List->Need<UiGroup>()->InFront = true;  // over the controls below
  if (!List->Get<WayBack>()) List->Add<WayBack>()->OnBack.Add(object(), "Dropdown", "Close");
  makeRows();
  List->Show();
  keepInView();
  if (Value < 0 || Value >= std::ssize(rows_)) return;
  const Ref<Object> chosen = rows_[static_cast<size_t>(Value)];
  if (const Ref<ScrollView> view = List->GetBelow<ScrollView>()) view->BringIntoView(*chosen);
  KeyFocus::Lead(chosen->GetBelow<Button>());
}
void Dropdown::Close() {
  if (IsOpen()) KeyFocus::Lead(this);
  ::Show(List, false);
  if (Ref<UiRect> list = List ? List->Get<UiRect>() : nullptr) list->At.y -= std::exchange(raised_, 0);
}

// A list that would leave the screen below moves up, over the control itself.
void Dropdown::keepInView() {
  constexpr float kMargin = 16;
  Ref<UiRect> list = List->Get<UiRect>();
  if (!list || raised_ != 0) return;
  Box seen = list->ScreenBox();
  float below = kMargin - seen.min.y * list->Height() / std::max(seen.size.y, 1.0f);
  if (below > 0) list->At.y += raised_ = below;
}

void Dropdown::disabled() { Close(); }

void Dropdown::makeRows() {
  for (const Ref<Object>& row : rows_)
    if (row) row->Hide(), row->Destroy();
  rows_.clear();
  Ref<UiRect> first = Row ? Row->Get<UiRect>() : nullptr;
  if (!first) return;
  float height = first->Height(), margin = -first->OffsetMax().y;
  for (int i = 0; i < static_cast<int>(Options.size()); ++i) {
    Ref<Object> row = Object::Copy(Row, Row->Parent());
    if (!row) return;
    row->Get<UiRect>()->At.y -= height * static_cast<float>(i);
    if (Ref<Label> label = row->GetBelow<Label>()) label->SetText(Options[static_cast<size_t>(i)]);
    if (Ref<Toggle> mark = row->Get<Toggle>()) mark->IsOn = i == Value;
    if (Ref<Button> button = row->GetBelow<Button>())
      button->OnClick.Add([self = Ref<Dropdown>(this), i](const Argument&) {
        if (!self) return;
        self->Close();
        self->Set(i);
      });
    row->Show();
    rows_.push_back(row);
  }
  if (Ref<UiRect> around = Row->Parent()->Get<UiRect>())
    around->SetHeight(height * static_cast<float>(Options.size()) + 2 * margin);
}

// A touch anywhere else closes the list.
void Dropdown::frame() {
  if (!IsOpen()) return;
  for (const Input::Finger& finger : Input::Touches()) {
    if (finger.phase != Input::Phase::Began) continue;
    Ref<Object> met = HitTest(finger.position).Met();
    if (!met || !(met->IsBelow(List) || met->IsBelow(object()))) return Close();
  }
}

void Dropdown::pointerClicked(const PointerPress&) {
  if (CanBeUsed()) IsOpen() ? Close() : Open();
}
