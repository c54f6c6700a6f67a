#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/drawing/picture.h"
#include "engine/objects/component.h"

class Button;
class CharacterInventory;
class GUIItem;
class Image;
class Label;

// Asks the player something: yes or no, perhaps a third way, perhaps how many. One answer runs, then it closes.
class GUIPopUp : public Component {
 public:
  using Answer = std::function<void()>;

  Ref<Image> AskingIcon;
  bool Ask = false;  // shows the second button
  Ref<Label> Header, ButtonText1, ButtonText2, ButtonText3;
  Ref<Object> ButtonOk, ButtonCancel;
  Ref<Button> ButtonOption3;
  Answer callBack1Tmp, callBack2Tmp, callBack3Tmp;

  void Asking(std::string_view header, Answer callback1 = {}, Answer callback2 = {}, const Picture& icon = {},
              bool asking = true);
  void JustShow(std::string_view header);
  void JustShow(std::string_view header, const Picture& icon);
  // How many: up to what the slot's stack, the buyer's money and the receiver's room allow.
  void AskingTrade(std::string_view header, Ref<CharacterInventory> peer, Ref<GUIItem> item, bool ismaximum,
                   std::function<void(int32_t)> callback1, Answer callback2 = {});
  void JustCloseDialog();
  void Yes();
  void No();
  void CloseButton();
};
