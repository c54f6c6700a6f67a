#pragma once
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

class GUIInteractive;
class Image;
class ItemDrop;

// The player's hand. Its button uses or takes what the player most likely means: whatever lies at the feet, then
// whoever or whatever stands before the player. A way out is taken only from within it, and when nothing else is meant;
// where it costs time, only a second press goes through. The button shows what that is, and its sign in the world stands
// out.
class Hand : public Component {
 public:
  float Reach = 2;         // to things that lie about
  float AtTheFeet = 0.8f;  // what lies so near goes before any prompt
  float Doorway = 0.9f;    // half as wide as a way out
  Ref<Image> Sign;         // of the button

  void frame() override;

 private:
  struct Meant {
    Ref<GUIInteractive> prompt;
    Ref<ItemDrop> drop;
    bool isBesideDoor = false;  // and nothing else is near
  };
  Meant findMeant() const;
  Ref<GUIInteractive> meantPrompt(bool& isBesideDoor) const;
  void showSign(const Meant& meant);
  static void refuse(const Meant& meant);
  static bool hasJustArrived();
  static bool isWay(const Meant& meant);
  bool watchWay(GUIInteractive& way);

  Picture empty_;  // the button's own picture
  Ref<GUIInteractive> way_;
  double wayBegan_ = 0, waySeenAt_ = 0;  // when it was first and last what the button means
  double busyAt_ = -100;  // with anything but doors: a talk, or a press
};
