#pragma once
#include "items/crafting/crafter_system.h"

// A station that mends what is handed in, for the materials and the price of its recipe.
class CharacterRepair : public CrafterSystem {
 public:
  std::vector<CraftOffer> ItemsCraftAwait;  // what was handed in, each with its ticket
  int uniqueCount = 0;                      // the next ticket

  void ReceiveItem(const ItemStack& stack);
  void RemoveItemsAwait(const CraftOffer& offer);

  std::vector<CraftOffer> GetCraftAble() override;
  CraftJob GetCraft(const CraftOffer& offer) const override;
  void GetComplated(const CraftOffer& offer) override;
  void RestoreCraft(const CraftOffer& offer) override;
  bool Craft(const CraftOffer& offer, int num) override;

  std::string GetCraftingData() const override;
  void LoadCraftingData(const std::string& text) override;

  void frame() override;

 private:
  void await(const ItemStack& stack, const std::string& ticket);
  CraftOffer waitingWith(const std::string& ticket) const;
  void forgetMended();
};
