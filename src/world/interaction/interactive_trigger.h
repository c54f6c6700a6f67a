#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "world/farming/pet_food.h"

class CharacterInventory;
class GUIInteractive;
class ItemData;
class NPCCharacter;
class PlayerCharacter;
class WorldText;

// Who is told when something is used.
enum class InteractType { CallSelf, CallPlayer, FillInventory, CallHUD };

// Makes its object something that the player can use. The HUD looks for these around the player, asks each whether it
// may be used now, and shows a prompt over it; a tap on the prompt runs it.
class InteractiveTrigger : public Component {
 public:
  Ref<WorldText> NeedText;  // of the prompt: building sites write there what they lack
  Picture Icon;
  bool IsReady = false;       // some time after it came into being
  bool BikedCanPress = true;  // also for riders
  bool IsProp = false;        // a door of the place
  bool GivesWay = false;      // a key means whatever else is in reach
  bool KeepPositionToTrigger = false;
  Ref<Object> Self;                   // what it stands for; else the top of its tree
  Ref<GUIInteractive> ActiveTrigger;  // its prompt; never more than one
  std::optional<float> Aside;         // how far beside it that stands, while it is in reach
  InteractType Type = InteractType::CallSelf;
  Ref<Object> Target;  // told in place of its own object
  std::string ActiveMethod = "Select", EventAfterActive;
  std::vector<Ref<ItemData>> RequiredCarry, RequiredNotCarry, HideIfCarry, RequiredWere;
  bool EquippedNeedToEmpty = false;  // what is held must have room for more
  std::vector<PetFood> RequiredHas;
  bool NeedAll = false;  // ... or any one of them
  bool ShowOnlyOneTime = false;
  bool InSpected = false;       // in use, or used a moment ago: not offered
  bool OneTimeClicked = false;  // a press hides it for good
  float SizeIcon = 0.5f;
  Vec2 Offset, DrawOffset;
  std::string Name, HeaderText;
  bool HasClickSound = true, HasDoorSound = false, DestroyAfterClick = false, ShowOnlyHeader = false;
  static constexpr float kLeastDistance = 3;
  float Distance = 2;                            // raised to the least
  float DelayAfterClick = 1, DelayShowTime = 1;  // seconds

  Ref<NPCCharacter> Person() const;  // whom it belongs to: on its own object or the one above
  bool IsAvairable() const;
  Ref<ItemData> RequireCarryEquipped() const;  // the held item, when it is one of those that are asked for
  bool IsRequireCarryEquipped() const { return bool(RequireCarryEquipped()); }
  void OnPressAtMe();
  void DoActive(Ref<Object> player);
  void SetGUIInteractive(Ref<GUIInteractive> prompt) { ActiveTrigger = prompt; }
  void CallBack(const std::string& method);
  void OnSpecting(bool on) { InSpected = on; }

  void created() override;
  void started() override;
  void lateFrame() override;

 private:
  bool isHandGood(const Ref<ItemData>& held) const;
  bool wearsAll(const CharacterInventory& inventory) const;
  bool ownsWhatItTakes(const CharacterInventory& inventory) const;
  bool isHeldFull(const CharacterInventory& inventory) const;
  void recordAction() const;
  void tellReceiver(const Ref<Object>& player);

  float timeReady_ = 0, timePressed_ = 0;
};

// Something the player works at: while it does, its buttons act on this.
class InteractiveActionObject : public Component {
 public:
  Ref<InteractiveTrigger> Trigger;

  virtual void OnInteractive(Ref<PlayerCharacter>) {}
  virtual void OpenInteractive(Ref<PlayerCharacter>) {}
  virtual void CloseInteractive(Ref<PlayerCharacter>) {}
  virtual void DoInteractive(Ref<PlayerCharacter>) {}

  void started() override;
};
