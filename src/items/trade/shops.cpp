#include "items/trade/shops.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/data/templates.h"
#include "engine/net/web.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "items/trade/loot.h"
#include "npcs/character/npc_character.h"
#include "quests/authoring/importers.h"

DESCRIBE(CharacterSpecificShop, Component) {
  FIELDS(Items, Inventory, FX, FXOffset)
  METHODS(OpenShop, OnPurchased)
}
RECORD(SpecialItem) { FIELDS(Day, Month, Item, ItemNumber) }
DESCRIBE(SpecialItemInInventory, Component) { FIELDS(Inventory, SpecialItems) }
DESCRIBE(GlobalSell, Component) {
  FIELDS(SellPriceMult)
  METHODS(SellAllPlant)
}
DESCRIBE(ShopLoad, Component) { METHODS(LoadShopID) }

static void shelve(CharacterInventory& shop, Ref<ItemData> item, int32_t num) {
  if (!item) return;
  const ItemStack stack = shop.Items.emplace_back(std::make_shared<ItemCollector>());
  stack->Item = item;
  stack->Num = num;
  stack->Inventory = shop;
  ++shop.updateCount;
}

// --- chosen things, and things of the month

void CharacterSpecificShop::OpenShop() {
  if (!Quorvel.HUD || !Inventory) return;
  if (Quorvel.Player()) Inventory->InventoryPeer = Quorvel.Player()->object();
  Quorvel.HUD->OpenShop(Inventory, Items);
}

void CharacterSpecificShop::OnPurchased() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  SpawnEffect(FX, player ? player->object().Position() + FXOffset : object().Position(), 3);
}

void SpecialItemInInventory::started() {
  for (const SpecialItem& special : SpecialItems)
    if (Inventory && special.Month == Clock::Today().month) shelve(*Inventory, special.Item, special.ItemNumber);
}

// --- the whole harvest

BulkSale GlobalSell::products() const {
  const BulkSale sale(
      StacksInTheBag([](ItemData& item) { return item.ItemKey != "GRASS" && Quorvel.IsFarmProduct(&item); }),
      [&](const ItemCollector& stack) { return stack.GetSellPriceNumber(SellPriceMult); });
  for (const BulkSale::Lot& lot : sale.Lots)
    Log::Info("Sell ", lot.Stack->Item->Name, " x ", lot.Num, " : <color=yellow>", lot.Worth, "</color>");
  return sale;
}

void GlobalSell::SellAllPlant() {
  Log::Info("SellAllPlant");
  if (!Played::Inventory() || !Quorvel.HUD || !Quorvel.HUD->PopUp) return;
  const int32_t sum = Numbers::ToInt(products().Worth);
  std::string question = Tr("Sell all farm products? \n", "ต้องการขายผลผลิตในตัวทั้งหมดไหม? \n");
  if (sum >= 1) question += "<color=yellow>+" + Numbers::Grouped(sum) + "</color>";
  Quorvel.HUD->PopUp->Asking(question, [self = Ref<GlobalSell>(this)] {
    if (self) self->sellProducts();
  });
}

// Counted again: the bag may have changed while the question stood.
void GlobalSell::sellProducts() const {
  const BulkSale sale = products();
  const int32_t sum = Numbers::ToInt(sale.Worth);
  if (sum <= 0) {
    Notice("You don't have products to sell", "คุณไม่มีผลผลิตให้ขาย", Quorvel.MoneyIcon, "nosell");
    return Quorvel.PlayErrorSound();
  }
  sale.Close(sum);
  const std::string amount = Numbers::Grouped(sum);
  PopWord(" + " + amount, object().Position() + Vec3(0, 1), Colors::Yellow, 5);
  Notice("Sell all Products! <color=yellow>+" + amount + "</color>",
         "ขายผลผลิตแล้ว <color=yellow>+" + amount + "</color>", Quorvel.MoneyIcon, "globalsell");
}

// --- stock from the web

static void restock(const std::vector<Ref<NPCCharacter>>& sellers, const std::string& text) {
  for (const Record& record : Record::AllIn(text, '&', '*', 2)) {
    for (const Ref<NPCCharacter>& seller : sellers) {
      const Ref<CharacterInventory> shop = seller->Get<CharacterInventory>();
      if (!shop || seller->NPCKey != record.Text(0)) continue;
      shop->Items.clear();
      for (const std::string& key : Texts::Split(record.Text(1), '|')) shelve(*shop, ShopLoad::getItemByKey(key), 1);
    }
  }
}

void ShopLoad::LoadShopID(const std::string& id) {
  quest = Get<QuestAdderManager>();
  IDget = id;
}

Routine ShopLoad::LoadShop(std::string url) {
  const WebAnswer answer = co_await Web::Get(url);
  if (answer.ok) restock(Find::All<NPCCharacter>(), answer.body);
}

Routine ShopLoad::LoadResShop(std::string url) {
  const WebAnswer answer = co_await Web::Get(url);
  const std::vector<Ref<NPCCharacter>> sellers = Templates::All<NPCCharacter>("NPCS");
  Log::Info("Load all Npcs count ", sellers.size());
  if (answer.ok) restock(sellers, answer.body);
}

Routine ShopLoad::ClearAllShop() {
  Log::Info("Clear shop");
  for (const Ref<CharacterInventory>& shop : Templates::All<CharacterInventory>("NPCS")) shop->Items.clear();
  co_await NextFrame();
}

Ref<ItemData> ShopLoad::getItemByKey(const std::string& key) {
  const Ref<ItemData> item = Quorvel.itemManager ? Quorvel.itemManager->GetItemDataByItemKey(key) : nullptr;
  return item && item->ItemKey == key ? item : nullptr;
}
