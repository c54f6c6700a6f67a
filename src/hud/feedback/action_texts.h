#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/sound.h"
#include "engine/ui/graphics.h"

class ItemData;

// One line of a feed: a text, perhaps an icon. It is there for some seconds, fades, and leaves its place to the next.
class GUIActionText : public Component {
 public:
  Ref<UiRect> BG;    // the plate; grows with the text, as far as the feed is wide
  Ref<UiRect> Icon;  // hidden without a picture
  Ref<::Image> Image;
  Ref<Label> TextAction;
  float SizeAdditive = 30;  // width of the plate beyond its text and icon
  float LeastWidth = 0;

  std::string TargetText, StackID;
  int Index = -1;  // its row; -1: none yet
  int Num = 1;
  Ref<Object> Target;          // it floats over this...
  Vec3 Offset;                 // ... here
  Vec2 AnchorTarget;           // where on the canvas it is going
  Vec2 AnchorOffset;           // above the others over its target
  bool IsItemCounter = false;  // tells how many of its item the player has
  bool IsStacked = false;      // was renewed: dots run after it once
  bool Permanent = false;      // is never dropped to make room
  bool HasRoom = true;         // false: it lives on unseen...
  bool Waits = false;          // ... or its time begins once it is seen
  float LifeTime = 3, Alpha = 1;

  void Setup(std::string_view text, float alpha, float lifeTime);
  void ResetAlpha();
  UiRect& Rect() const { return *Get<UiRect>(); }

  void enabled() override;
  void frame() override;
  void lateFrame() override;

 private:
  void age();
  void countHeldItems();
  void moveDots();
  void write();
  std::string dotted() const;
  void fitPlate();
  void fitHeight();
  float roomOfFeed() const;
  void followTarget();

  float alphaTmp_ = 1, showTime_ = 0, timeTmp_ = 0, textWidth_ = 0, room_ = 0, usualHeight_ = 0;
  int dots_ = 0, dotsLeft_ = 0;
  std::string alphaTag_ = "#99";  // of the held count
  bool changed_ = true;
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
  // Brings each line to its row, those over a target above each other, and removes what has faded. The newest rows are
  // seen; before them a few others wait for their turn.
  void Arrange(const Ref<GUIActionText>& form, float spaceY, int mostRows = 4, bool onlyNewest = false);
  void Clear();
  Ref<GUIActionText> Find(std::string_view stackid) const;

 private:
  Ref<GUIActionText> newest_;  // added or renewed last, in the column
};

// The feed of the game: a column of short lines that tell what just happened, and counts over those who gain something.
class GUIActionTextManager : public Component {
 public:
  Ref<GUIActionText> TextInstance, TextTargetInstance;  // templates of a line in the column, and over somebody
  Sound FXSound;
  int Limit = 4;
  float SpaceY = 5;
  Ref<UiRect> Column;                  // moves aside for a window, and shows the newest line only...
  Ref<UiRect> UsualPlace, AsidePlace;  // ... from here to there
  Ref<UiRect> TalkPlace;               // above its speaker
  Ref<UiRect> SidePlace;               // the middle belongs to foes, or to a lesson
  float ClearOfPlayer = 2.7f;          // the column ends so far above the player's feet, for the prompt over the head

  void AddActionText(std::string_view text, const Picture& icon, std::string_view stackid, float lifeTime,
                     bool permanent);
  void AddActionItemAddedTarget(Ref<ItemData> item, int num, Ref<Object> target, Vec3 offset, float lifeTime,
                                bool textAction = true);
  void End(std::string_view stackid);  // lets one line fade
  void ClearActionTexts();
  void ClearAllActionText() { ClearActionTexts(); }
  void ClearAllActionText(bool onlyTarget);  // lets them fade

  void lateFrame() override;

 private:
  void arrange();
  void moveTo(const UiRect& place);
  void countRows(const Ref<UiRect>& talk);

  ActionTextList lines_;
  int rows_ = 4;  // for which there is room
};
