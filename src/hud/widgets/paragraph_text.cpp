#include "hud/widgets/paragraph_text.h"

#include "engine/base/texts.h"
#include "engine/time/clock.h"
#include "hud/widgets/rect_transform_extensions.h"
#include "items/definitions/item_data.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"

DESCRIBE(SubParagraphText, Component) { FIELDS(Rect, TextObj, StartColor, BlendTime, Left, Right) }
DESCRIBE(LineCounter, Component) { FIELDS(TextLine, Rect, OffsetHeight) }
DESCRIBE(ParagraphText, Component) { FIELDS(Details, TextObj, Mark, ItemMark, Sub, StartColor, BlendSpeed) }

void SubParagraphText::ApplyText(std::string_view text) {
  timeColor_ = 0;
  if (!TextObj) return;
  TextObj->SetText(Texts::Replace(std::string(text), "<moder>", ""));
  endColor_ = std::exchange(TextObj->Tint, StartColor);
}

void SubParagraphText::lateFrame() {
  if (TextObj) TextObj->Tint = Lerp(StartColor, endColor_, std::min(timeColor_, 1.0f));
  if (timeColor_ < 1) timeColor_ += Clock::FrameTime() * BlendTime;
  if (!Rect) return;
  RectTransformExtensions::SetLeft(*Rect, Left);
  RectTransformExtensions::SetRight(*Rect, Right);
}

void LineCounter::frame() {
  if (TextLine && !TextLine->Text.empty() && Rect)
    Rect->SetHeight(TextLine->NeededSize().y + OffsetHeight + AdditiveHeight);
}

bool ParagraphText::Splits(EquipType type) {
  using enum EquipType;
  return (type >= Eatable && type <= AccesoryEquip) || (type >= Backpack && type <= BracerEquip) || type == Skill;
}

void ParagraphText::Begin() {
  StopRoutines();
  if (TextObj) {
    if (!std::exchange(setEndColor_, true)) endColor_ = TextObj->Tint;
    TextObj->Tint = StartColor;
  }
  lineCounter_ = Get<LineCounter>();
  ClearChild();
  isWhole_ = Details && Details->ItemShow && Details->ItemShow->Item && Splits(Details->ItemShow->Item->Type);
  if (isWhole_) Run(split());
}

void ParagraphText::ClearChild() {
  if (TextObj) ClearChild(TextObj->object());
}

void ParagraphText::ClearChild(Ref<Object> target) {
  if (lineCounter_) lineCounter_->AdditiveHeight = 0;
  if (target) target->DestroyChildren();
}

Routine ParagraphText::split() {
  co_await Seconds(0.01f);
  co_await EndOfFrame();  // the panel has written by then
  for (const std::string* mark : {&Mark, &ItemMark}) {
    const size_t at = TextObj ? TextObj->Text.find(*mark) : std::string::npos;
    if (at == std::string::npos) continue;
    const std::string whole = TextObj->Text;
    TextObj->SetText(whole.substr(0, at));
    makeBlock(whole.substr(at));
  }
  isWhole_ = false;
}

void ParagraphText::makeBlock(std::string_view tail) {
  if (!Sub) return;
  ClearChild();
  const Ref<Object> made = Object::Copy(Sub->object(), TextObj->object());
  if (!made) return;
  sub_ = made->Get<SubParagraphText>();
  sub_->ApplyText(tail);
  if (lineCounter_) lineCounter_->AdditiveHeight = sub_->GetHeight();
}

void ParagraphText::lateFrame() {
  constexpr float kGap = 5;
  if (!TextObj) return;
  const float line = TextObj->LineHeight > 0 ? TextObj->LineHeight : TextObj->FontSize;
  if (sub_ && sub_->Rect) sub_->Rect->At.y = -static_cast<float>(TextObj->Lines()) * line - kGap;
  if (!isWhole_) TextObj->Tint = Lerp(TextObj->Tint, endColor_, std::clamp(BlendSpeed, 0.0f, 1.0f));
}
