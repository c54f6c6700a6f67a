#include "npcs/character/brides.h"

#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"

DESCRIBE(ReadyWedding, Component) { FIELDS(NPCKey, ItemRing) }
DESCRIBE(WeddingParty, Component) { FIELDS(Guests) }

bool Bride::IsWed() const { return HasHappened(WedFlag); }

const Bride* Bride::Of(std::string_view key) {
  for (const Bride& bride : kBrides)
    if (bride.Key == key) return &bride;
  return nullptr;
}

void ReadyWedding::frame() {
  const Bride* bride = Bride::Of(NPCKey);
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bride || !bag || bride->IsWed()) return;
  PlayerManager& life = *Quorvel.playerManager;
  if (!life.IsEvented("MYHOUSE") && !life.IsEvented("UPGRADED")) return;
  const bool hasRing = bag->CheckItemNumber(ItemRing, 1);
  if (hasRing == life.IsEvented(bride->ReadyFlag)) return;
  if (hasRing)
    life.SetEvented(bride->ReadyFlag);
  else
    life.RemoveEvented(bride->ReadyFlag);
}

void WeddingParty::created() { ShowAll(Guests, Quorvel.Wedding); }
