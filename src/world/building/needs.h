#pragma once
#include <vector>

#include "items/pickups/item_drop.h"

// Lists of materials that the player has to bring.
namespace Needs {
bool AreHeld(const std::vector<ItemFree>& needs);
bool Pay(const std::vector<ItemFree>& needs);  // all of it, or false and nothing
void TellLack(const ItemData& item, bool permanent = true);
}  // namespace Needs
