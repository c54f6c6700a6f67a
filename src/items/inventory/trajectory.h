#pragma once

class CharacterInventory;

namespace Trajectory {
// Whether the held thing can be used, which spends what it needs: rounds in the magazine first, else from the bag.
bool CanUseEquip(CharacterInventory* inventory);
}  // namespace Trajectory
