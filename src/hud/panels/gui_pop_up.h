#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/sound.h"
#include "engine/ui/controls.h"

class CharacterInventory;
class GUIItem;
class ItemData;

// Asks the player something: yes or no, perhaps a third way, perhaps how many. One answer runs, then it closes.
class GUIPopUp : public Component {
 public:
  using Answer = std::function<void()>;

  // --- a question
  Picture DefaultIcon;
  Ref<Image> AskingIcon;
  bool Ask = false;              // shows the second button
  Ref<Label> Header, Header2;    // the second is that of the layout with an icon
  Ref<Object> WithIcon, NoIcon;  // the two layouts
  Ref<Label> ButtonText1, ButtonText2, ButtonText3;
  Ref<Object> ButtonOk, ButtonCancel;
  Ref<Button> ButtonOption3;
  Sound GiveSound;
  Answer callBack1Tmp, callBack2Tmp, callBack3Tmp;

  // --- how many
  Ref<TextField> NumberText;
  Ref<Label> Price, ItemDealName;
  Ref<Object> PriceRow;  // only where money changes hands
  Ref<Image> TypeItemDeal, ItemDealIcon;
  std::vector<Picture> TypeIcon;        // by kind of trade: buy, sell, drop, give, move
  std::vector<Ref<Object>> TypeTitles;  // the same: what the window asks
  int32_t NumberType = 0;               // the kind of this trade
  int32_t MaximumNumber = 9999;
  int32_t LimitReceive = -1;  // so many the other side can take; -1: any number

  void Asking(std::string_view header, Answer callback1 = {}, Answer callback2 = {}, const Picture& icon = {},
              bool asking = true);
  void Surprise();  // nobody has asked for this question: what is pressed at once was meant for something else
  void SetHeader(std::string_view header);
  void JustShow(std::string_view header);
  void JustShow(std::string_view header, const Picture& icon);
  void SetAskingIcon(const Picture& icon);
  void CloseAksingIcon();

  // --- answers
  void Yes();
  void No();
  void CloseButton();  // the third way
  void YesNumber();
  void JustClose();

  // --- without an answer
  void CloseAsking();
  void JustCloseDialog() { object().Hide(); }

  // --- how many (gui_pop_up_trade.cpp): up to what the slot's stack, the buyer's money and the receiver's room allow
  void AskingTrade(std::string_view header, Ref<CharacterInventory> peer, Ref<GUIItem> item, bool ismaximum,
                   std::function<void(int32_t)> callback1, Answer callback2 = {});
  void AddNumber(int32_t adding);
  void OnNumberChanged();
  void ShowPrice();
  static int32_t LimitItemGet(Ref<ItemData> item, Ref<CharacterInventory> to);

  void enabled() override;
  void frame() override;

 private:
  void answer(const Answer& chosen);
  void tell(std::string_view header, const Picture& icon);
  void close();
  void chooseLayout();

  int32_t number() const;
  int32_t allowedNumber();
  void write(int32_t number);
  int32_t limitByTrade(int32_t number);
  void limitReceiving(const Ref<CharacterInventory>& peer);
  int32_t startNumber(const Ref<CharacterInventory>& peer) const;
  void showTrade();

  std::function<void(int32_t)> callBack1NumTmp_;
  Ref<GUIItem> itemTmp_;
  Ref<ItemData> itemAsk_;
  bool playGiveSound_ = false;
  int32_t lastNum_ = 0;
  double heedsFrom_ = 0;   // no answer counts before
  float buttonDelay_ = 0;  // until the next tick may sound
};
