#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/definitions/prices.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"
#include "items/trade/npc_like_item_list.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_savers.h"
#include "npcs/relationships/relationship_manager.h"
#include "skills/skill_manager.h"

// What can be done with the item of a slot.

// --- using

void GUIItem::Use() {
  if (Quorvel.HUD && Quorvel.HUD->IsDrawOptions) return;
  SetupItem(Collector);
  Equip();
}

void GUIItem::Equip() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->IsAlive || !player->Inventory) {
    Log::Info("<color=red>Cannot Use!!!</color>");
    return;
  }
  if (!Item || refuseUse() || !Collector || Collector->CooldownInUse > 0) return;
  if (isSkill())
    useSkill();
  else
    useThing();
}

// The ring allows no things but a boxer's, and some skills wait until the game goes on.
bool GUIItem::refuseUse() {
  const bool isAllowed = Ext::Has(Kinds::Get().BoxingGear, Item->ItemKey);
  if (Quorvel.SceneConfig && Quorvel.SceneConfig->IsCannotUseItem && !isAllowed) {
    Played::Inventory()->ShowCannotUseText(Item);
    return true;
  }
  if (!isSkill()) return false;
  skilled = SkillManager::Find(Item->ItemKey);
  if (skilled && !skilled->CanUseOnPause && Quorvel.TimeScale < 1) {
    Notice("<color=red>Can't</color> use on paused", "<color=red>ใช้ไม่ได้</color>ตอนเกมหยุด", Item->Icon, Item->ItemKey,
           2);
    Log::Info("Can't use on <color=red>Pause!</color>");
    return true;
  }
  if (skilled && !skilled->CanPress) Log::Info("<color=red>Can't</color> Press Using");
  return !skilled || !skilled->CanPress;
}

void GUIItem::useSkill() {
  if (!skilled->IsActive || !skilled->Aviarable) return;
  if (skilled->GetEnergyCost() > Played::Status()->Energy)
    Notice("Not enough energy", "พลังงานไม่พอ", EnergyIcon, Str(Played::Status()->Energy));
  else
    Played::Inventory()->UseSkill(Item->ItemKey);
}

void GUIItem::useThing() {
  const Ref<ItemData> item = Item;  // a thing that is used up leaves its stack
  const int32_t before = Collector->Num;
  Collector->CooldownInUse = Collector->CooldownInUseMax = item->Cooldown;
  if (!IsCanUse()) {
    Notice("Still Unavailable", "ยังไม่สามารถใช้ได้", item->Icon, item->ItemKey);
    return;
  }
  Played::Inventory()->EquipItem(Collector, true);
  if (Icon) Icon->SetEnabled(true);
  if (item->IsMeat && Collector->Num < before && Quorvel.playerManager)
    Quorvel.playerManager->AddEatMeat(item->ItemKey);
}

void GUIItem::UnEquip() {
  PlayEquipSound();
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!Item || !bag) return;
  bag->UnEquipItem(Collector);
  if (Icon) Icon->SetEnabled(false);
}

void GUIItem::DirectEat() {
  SetupItem(Collector);
  if (!Item || !Collector) return;
  const std::string key = Item->ItemKey;
  if (Quorvel.Player() && Collector->Inventory != Played::Inventory()) DirectTransfer(1);
  Quorvel.EatDelay(key);
}

// --- how many?

void GUIItem::ask(const char* header, bool atMaximum, std::function<void(int32_t)> answer,
                  Ref<CharacterInventory> peer) {
  if (!Item || !Collector || !Collector->Inventory || !Quorvel.HUD || !Quorvel.HUD->tradeNumDialog) return;
  Quorvel.HUD->tradeNumDialog->AskingTrade(header, peer, this, atMaximum, std::move(answer));
}

void GUIItem::Drop() {
  PlayEquipSound();
  ask("Drop ", true, [stack = Collector](int32_t num) {
    if (stack->Inventory) stack->Inventory->DropItem(stack, num);
  });
}

void GUIItem::Transfer() {
  PlayEquipSound();
  if (!Collector) return;
  ask(
      "Drop ", true,
      [stack = Collector](int32_t num) {
        const Ref<ItemData> item = stack->Item;
        if (stack->Inventory && stack->Inventory->TransferItem(stack, num))
          Log::Info("On GUI : Moved <color=#3dfc03>", item->Name, "</color> : ", stack->DataUpgrade);
      },
      Collector->Inventory);
}

void GUIItem::DirectTransfer(int32_t num) {
  PlayEquipSound();
  if (Item && Collector && Collector->Inventory)
    Collector->Inventory->TransferItem(Collector, num == 0 ? Collector->Num : num);
}

void GUIItem::Buy() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (Type == DetailType::Buying && bag && Collector &&
      bag->Money < Prices::Buying(Item, Collector->Inventory, bag, 1)) {
    Quorvel.PlayErrorSound(true);
    return;
  }
  Quorvel.PlayButtonSound(false, "Buy");
  ask("Buy", false, [stack = Collector](int32_t num) {
    if (stack->Inventory && stack->Inventory->Buy(stack->Item, num) && Quorvel.HUD) Quorvel.HUD->BackToFocusPlayer();
  });
}

void GUIItem::Sell() {
  Quorvel.PlayButtonSound(false, "Sell");
  ask("Sell", true, [stack = Collector](int32_t num) {
    if (stack->Inventory) stack->Inventory->Sell(stack, num);
  });
}

static void delight(NPCCharacter& npc, const ItemData& present, int32_t score, int32_t num) {
  if (Quorvel.playerManager) {
    Quorvel.playerManager->SetEvented(Str("GIVE_", present.ItemKey, "_TO_", npc.NPCKey));
    Quorvel.playerManager->SetEvented("GIVEITEM");
  }
  if (Quorvel.relationshipManager) Quorvel.relationshipManager->AddRelationShip(npc, static_cast<float>(score), true);
  Quorvel.Player()->ApplyHappyness(Chance::Real(0, 0.05f) * static_cast<float>(num));
  Log::Info("GIVE_<color=yellow>", present.ItemKey, "</color>_TO_<color=yellow>", npc.NPCKey, "</color>");
}

// A weapon is only lent, one at a time, and can be asked back: it earns no friendship.
static void handToPeer(const ItemStack& stack, int32_t num, bool isWeapon) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  const Ref<NPCCharacter> npc = bag && bag->InventoryPeer ? bag->InventoryPeer->Get<NPCCharacter>() : nullptr;
  num = std::min(isWeapon ? 1 : num, stack->Num);
  if (!stack->Item || !npc || num <= 0) return;
  Log::Info("Giving to <color=yellow>", npc->Name, "</color>");
  if (isWeapon) {
    const Ref<NPCSaveData> hands = npc->Get<NPCSaveData>();
    if (!hands) return;
    hands->Received(stack);
  } else if (const Ref<NPCLikeItemList> likes = npc->Get<NPCLikeItemList>()) {
    delight(*npc, *stack->Item, likes->GetLikeScore(stack->Item, num), num);
  }
  if (isWeapon || !bag->MoveItem(stack, num)) bag->RemoveItem(stack, num);  // what is moved to somebody is a gift
  if (isWeapon && Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
}

void GUIItem::GiveNPC() {
  if (!Item) return;
  Log::Info("Give to NPC <color=yellow>", Item->ItemKey, "</color>");
  PlayEquipSound();
  ask("Give", true, [stack = Collector, isWeapon = Type == DetailType::GiveWeapon](int32_t num) {
    handToPeer(stack, num, isWeapon);
  });
}

void GUIItem::Move() {
  Log::Info("Move ", NameOf(Type));
  PlayEquipSound();
  if (!Item || !Collector || !Collector->Inventory || !Collector->Inventory->InventoryPeer) return;
  Log::Info("Move to ", Collector->Inventory->InventoryPeer->Name());
  Collector->Inventory->MoveItem(Collector);
}

// --- skills and details

void GUIItem::UpgradeSkill() {
  if (!isSkill()) return;
  Log::Info("Upgrade Skills <color=yellow>", Item->ItemKey, "</color>");
  if (!Quorvel.gameData || !Quorvel.gameData->Skills) return;
  Quorvel.gameData->Skills->UpSkill(Item->ItemKey, 1);
  Quorvel.PlayButtonSound(false, "UpgradeSkill");
  if (const auto skill = SkillManager::Find(Item->ItemKey); skill && skill->RefreshUpgraded)
    Quorvel.gameData->FlashSkill();
}

void GUIItem::GetDetail() {
  Quorvel.PlayButtonSound(false, "GetDetail");
  const Ref<GUIDetail> detail = Quorvel.HUD ? Quorvel.HUD->itemDetail : nullptr;
  if (!detail) return;
  if (detail->IsShowing(*this)) detail->LeadKeysToButton();
  detail->ShowDetail(this);
}

void GUIItem::Marked() {
  const Ref<GUIItemsLoader> list = object().GetUpward<GUIItemsLoader>();
  if (list && list->KeepsDetail) Quorvel.HUD->itemDetail->ShowDetail(this);
}

void GUIItem::GetCanUseOnPause() {
  Quorvel.PlayButtonSound(false, "GetCanUseOnPause");
  if (Quorvel.HUD && Quorvel.HUD->itemDetail) Quorvel.HUD->itemDetail->ShowDetailOnPause(this);
}
