#pragma once
#include <string>
#include <vector>

#include "items/crafting/crafting.h"
#include "quests/log/quest_marker.h"

// A place where things are made: the player's own hands, a stove, a workbench, a smith who repairs. It works through
// its jobs one at a time, also while the player is away; what waits there is kept with the character.
class CrafterSystem : public Component {
 public:
  bool OutDoor = false;  // its work rests while it rains
  bool ShowFinishIcon = false, CanSave = false;
  bool DropOnFinish = true;     // else into the bag
  bool WaitingForPick = false;  // what is finished stays until it is collected
  bool RequireCost = true;
  std::vector<Ref<ItemData>> Crafts;  // what can be made here
  std::string KeySuffix;              // its part of the save key
  bool ApplyKeySuffix = false;        // a placed station takes the key of its object
  bool CanGiveEXPChef = false;
  std::vector<CraftJob> MyCrafts;
  int Que = 0;
  Ref<CharacterInventory> PreInventory;  // pays and receives
  bool RequireAbilityKey = false;
  int UpdateCount = 0;  // grows when its offer changes
  CraftMode Mode = CraftMode::Crafting;
  Ref<Object> FinishedIcon;
  bool IsNPC = false;       // a cook's own dishes are not added here
  bool IsRestored = false;  // its stored work has been read; until then it must not be saved

  virtual void LoadCrafted() {}
  virtual std::vector<CraftOffer> GetCraftAble();
  virtual CraftJob GetCraft(const CraftOffer& offer) const;
  CraftJob GetCrafting(const CraftOffer& offer) const { return GetCraft(offer); }
  virtual void GetComplated(const CraftOffer& offer);
  virtual void RestoreCraft(const CraftOffer&) {}
  void CancelCraft(const Shared<CraftRecipe>& recipe);
  void CancelJob(const CraftJob& job);
  void CancelQue(int index);
  virtual bool Craft(const CraftOffer&, int) { return true; }

  virtual std::string GetCraftingData() const { return ""; }
  virtual void LoadCraftingData(const std::string& text);
  void RestoreNow();  // before anything is changed: the stored work would overwrite it later
  void ApplyUID(const std::string& uid) { KeySuffix = "Craft_" + uid; }
  void ApplyKey(const std::string& key);

  void frame() override;
  void destroyed() override;

 protected:
  enum class Tools { One, AsListed };
  bool queue(const CraftOffer& offer, int num, Tools tools);
  void catchUp();

 private:
  void addChefsDishes();
  void imprint(Crafting& job) const;
};

// A station where the player crafts and cooks.
class CharacterCrafter : public CrafterSystem {
 public:
  Ref<Object> CraftFX, NoCraftFX;                    // while it has work, and while it has none
  std::string CanCraft = "CAMPFIRE,SMALLTRAP,TRAP";  // the items whose making is known
  std::string MyScene;
  Vec3 AimOffset{0, 1.5f, 0};
  bool CreateAim = false;
  Ref<Object> OwnerGameObject;  // of the quest marker; none: it has no marker
  std::vector<std::string> ItemsDrop;
  QuestMarker aimMe;
  std::string CraftingDataText;

  bool Craft(const CraftOffer& offer, int num) override;
  void AddingCraftKey(const std::string& key);
  void LoadPlayerCrafting(const std::string& text);
  void LoadCraftable();
  void LoadCrafted() override { LoadCraftable(); }
  void CloseAll();
  void OnDead() { DropCanceledItems(); }
  void DropCanceledItems();

  std::string GetCraftingData() const override;
  void LoadCraftingData(const std::string& text) override;

  void enabled() override;
  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  float iconScaleTmp_ = 0;
  bool isRained_ = false;
};

// Hands the queue of a station that is out of sight to the one that stands in its place.
class CopyCrafter : public Component {
 public:
  Ref<CharacterCrafter> FromCrafter, TargetCrafter;

  void enabled() override;
  void frame() override;
};
