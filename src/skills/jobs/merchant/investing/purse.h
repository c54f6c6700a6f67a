#pragma once
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"

// What the exchange has to do with the player's bag: the money, and the skill that opens it.
namespace Purse {
inline constexpr const char* kSkill = "BUSINESS8";

inline void TellLack() { Notice("Not Enough Money!", "เงินไม่พอ!", Quorvel.MoneyIcon, "", 5, false); }

inline void MarkSkill(bool hasNews) {
  if (const ItemStack skill = Played::Inventory() ? Played::Inventory()->GetCollector(kSkill) : nullptr)
    skill->Notification = hasNews;
}
}  // namespace Purse
