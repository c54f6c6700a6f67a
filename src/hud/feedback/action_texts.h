#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/graphics.h"

class ItemData;

// One line of a feed: a text, perhaps an icon. It is there for some seconds, fades, and leaves its place to the next.
class GUIActionText : public Component {
 public:
  Ref<::Image> BG;   // the plate; as wide as the text, as far as the feed is
  Ref<UiRect> Icon;  // hidden without a picture
  Ref<::Image> Image;
  Ref<Label> TextAction;
  float SizeAdditive = 30;  // width of the plate beyond its text and icon

  std::string TargetText, StackID;
  int Index = 0;  // in its list
  int Num = 1;
  Ref<Object> Target;          // it floats over this...
  Vec3 Offset;                 // ... here
  Vec2 AnchorTarget;           // where on the canvas it is going
  Vec2 AnchorOffset;           // above the others over its target
  bool IsItemCounter = false;  // tells how many of its item the player has
  bool IsStacked = false;      // was renewed: dots run after it
  bool Permanent = false;      // is never dropped to make room
  float LifeTime = 3, Alpha = 1;

  void Setup(std::string_view text, float alpha, float lifeTime);
  void ResetAlpha();
  UiRect& Rect() const { return *Get<UiRect>(); }

  void enabled() override { showTime_ = 0; }
  void frame() override;
  void lateFrame() override;

 private:
  void age();
  void countHeldItems();
  void followTarget();
  void write();
  std::string dotted() const;
  void fitPlate();
  void moveDots();

  float alphaTmp_ = 1, showTime_ = 0, timeTmp_ = 0;
  std::string textLast_;  // the dots
};

// The lines of a feed, oldest first, and what the feed of the game and that of the menu have in common.
class ActionTextList {
 public:
  std::vector<Ref<GUIActionText>> Lines;

  // A line with this id says something new and starts afresh; false: there is none.
  bool Renew(std::string_view text, std::string_view stackid, float lifeTime, bool permanent);
  Ref<GUIActionText> Add(const Ref<GUIActionText>& form, const Ref<Object>& canvas, std::string_view text,
                         const Picture& icon, std::string_view stackid, float lifeTime);
  void KeepTo(int limit);  // one too many: the oldest goes
  // Brings each line towards its row, those over a target above each other, and removes what has faded.
  void Arrange(const Ref<GUIActionText>& form, float spaceY);
  void Clear();
  Ref<GUIActionText> Find(std::string_view stackid) const;
};

// The feed of the game: a column of short lines that tell what just happened, and counts over those who gain something.
class GUIActionTextManager : public Component {
 public:
  Ref<GUIActionText> TextInstance, TextTargetInstance;  // templates of a line in the column, and over somebody
  int Limit = 4;
  float SpaceY = 5;

  void AddActionText(std::string_view text, const Picture& icon, std::string_view stackid, float lifeTime,
                     bool permanent);
  void AddActionItemAddedTarget(Ref<ItemData> item, int num, Ref<Object> target, Vec3 offset, float lifeTime,
                                bool textAction = true);
  void ClearActionTexts();
  void ClearAllActionText() { ClearActionTexts(); }
  void ClearAllActionText(bool onlyTarget);  // lets them fade

  void lateFrame() override { arrange(); }

 private:
  void arrange() { lines_.Arrange(TextInstance, SpaceY); }

  ActionTextList lines_;
};

// The feed of the menu, where the game's is hidden.
class MenuFeed : public Component {
 public:
  Ref<GUIActionText> ActionTextInstance;  // template of a line
  float SpaceY = 2;
  Ref<UiRect> ActionTextCanvas;
  int ActionTextsLimit = 10;

  void AddActionText(std::string_view text, const Picture& icon, std::string_view stackid, float lifeTime);
  void ClearMenuActionTexts() { lines_.Clear(); }
  void UpdateList() { lines_.Arrange(ActionTextInstance, SpaceY); }

 private:
  ActionTextList lines_;
};
