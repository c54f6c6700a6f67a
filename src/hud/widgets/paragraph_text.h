#pragma once
#include <string>
#include <string_view>

#include "engine/ui/graphics.h"
#include "items/definitions/item_types.h"

class GUIDetail;

// The second block of an item's description. It fades in.
class SubParagraphText : public Component {
 public:
  Ref<UiRect> Rect;
  Ref<Label> TextObj;
  Color StartColor;
  float BlendTime = 1;  // of the way, a second
  float Left = 0, Right = 0;

  void ApplyText(std::string_view text);
  float GetHeight() const { return TextObj ? TextObj->NeededSize().y : 0; }

  void enabled() override { timeColor_ = 0; }
  void lateFrame() override;

 private:
  Color endColor_;
  float timeColor_ = 0;
};

// Keeps an area as high as its text, and what hangs below that.
class LineCounter : public Component {
 public:
  Ref<Label> TextLine;
  Ref<UiRect> Rect;
  float OffsetHeight = 0, AdditiveHeight = 0;

  void frame() override;
};

// An item's description. What a thing that is eaten, worn or learned does is cut off at a mark, and set below as a
// block of its own.
class ParagraphText : public Component {
 public:
  Ref<GUIDetail> Details;
  Ref<Label> TextObj;
  std::string Mark = "•", ItemMark = "<moder>";
  Ref<SubParagraphText> Sub;  // template
  Color StartColor;
  float BlendSpeed = 0.1f;  // of the way, a frame

  static bool Splits(EquipType type);
  void ClearChild();
  void ClearChild(Ref<Object> target);
  void Begin();  // a new description is about to be written

  void enabled() override { Begin(); }
  void lateFrame() override;

 private:
  Routine split();
  void makeBlock(std::string_view tail);

  Color endColor_;
  bool setEndColor_ = false;
  bool isWhole_ = false;  // still with its mark, and therefore not shown yet
  Ref<LineCounter> lineCounter_;
  Ref<SubParagraphText> sub_;
};
