#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/definitions/prices.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/screens/gui_npc_follower_list.h"
#include "persistence/game_save.h"
#include "world/vehicles/bike.h"

namespace {
// Sold, they never come back.
bool isCreature(EquipType type) { return type == EquipType::NPC || type == EquipType::Bike || type == EquipType::Pet; }
}  // namespace

// --- money

bool CharacterInventory::CanPay(float price) const { return price > 0 && price <= static_cast<float>(Money); }

bool CharacterInventory::AddMoney(int32_t money) {
  Quorvel.PlayMoneySound();
  Money = Numbers::ToInt(static_cast<double>(Money) + money);
  ++updateCount;
  return true;
}

void CharacterInventory::Pay(int32_t price) {
  if (price < 0 || Money < price) return;
  Money -= price;
  ++updateCount;
  Quorvel.PlayMoneySound();
}

void CharacterInventory::PlaySoundPay(Ref<CharacterInventory> target) {
  if (target) Quorvel.PlayMoneySound(true);
}

// Money that comes in with a line in the feed.
void CharacterInventory::earn(int32_t money, std::string_view stackId, std::string text) {
  AddMoney(money);
  if (text.empty()) text = "+" + Numbers::Grouped(money);
  Notice(text, text, Quorvel.MoneyIcon, stackId, 10);
}

// --- buying

bool CharacterInventory::Buy(Ref<ItemData> item, int32_t num) {
  const Ref<CharacterInventory> buyer = InventoryPeer ? InventoryPeer->Get<CharacterInventory>() : nullptr;
  if (buyer) return Buy(buyer, item, num);
  Log::Info(OwnerName(), " <color=red>Null</color> Things... ", InventoryPeer ? InventoryPeer->Name() : "");
  return false;
}

bool CharacterInventory::Buy(Ref<CharacterInventory> receiver, Ref<ItemData> item, int32_t num) {
  if (!receiver || !item) return false;
  if (item->Type == EquipType::Hair && receiver->wearsHair(*item)) {
    Notice("You alreay had!", "คุณมีทรงนี้อยู่แล้ว!", item->Icon, Str("oldhair_", item->Mod.ActionType));
    Quorvel.PlayErrorSound();
    return false;
  }
  const int32_t count = LimitedSell > 0 ? std::min(num, LimitedSell) : num;
  if (count <= 0) {
    ShowCannotBuyTextAny(item);
    Quorvel.PlayErrorSound();
    return false;
  }
  PriceMult = std::clamp(PriceMult, 0.0f, 10.0f);
  const int64_t cost = Prices::Buying(item, this, receiver, count);
  if (cost > receiver->Money) {
    receiver->ShowCannotBuyText(item, false);
    Quorvel.PlayErrorSound();
    return false;
  }
  if (!deliver(receiver, item, count)) {
    Quorvel.PlayErrorSound();
    Log::Info("Cannot buy");
    return false;
  }
  Quorvel.RefreshNPCList = true;
  receiver->Money -= static_cast<int32_t>(cost);
  ++receiver->updateCount;
  PlaySoundPay(receiver);
  closeDeal(*item);
  return true;
}

// Creatures and vehicles step into the scene, everything else goes into the bag. False: there is no such creature, or
// no room; then nothing is paid.
bool CharacterInventory::deliver(Ref<CharacterInventory> receiver, Ref<ItemData> item, int32_t count) {
  if (isCreature(item->Type)) {
    const Ref<Object> creature = CreatureOf(*item);
    if (creature) receiver->SpawnNPC(creature, count);
    return static_cast<bool>(creature);
  }
  if (item->Type != EquipType::Hair && !receiver->AddItemByItemDataTest(item, count, false)) return false;
  const ItemStack shown = std::make_shared<ItemCollector>();
  if (item->HoldsRounds()) shown->Ammo = item->AmmoMax;  // the shelf shows it loaded
  if (!receiver->AddItemByItemData(item, count, "", shown)) return false;
  object().SendUpward("OnPurchased");
  return true;
}

// The template that a creature's item stands for, told which item it was bought as.
Ref<Object> CharacterInventory::CreatureOf(const ItemData& item) {
  const Ref<Object> creature = item.Mod.GetSpawnObject(0);
  if (Ref<Bike> bike = creature ? creature->Get<Bike>() : nullptr) bike->Key = item.ItemKey;
  return creature;
}

void CharacterInventory::closeDeal(const ItemData& item) {
  const Ref<PlayerHUD> hud = Quorvel.HUD;
  if (!hud) return;
  if (item.Type == EquipType::Hair) hud->NPCCloseAll();
  if (hud->FavoriteThing != Ref<const ItemData>(&item)) return;
  hud->FavoriteThing = {};
  hud->FavoriteItemKey.clear();
}

bool CharacterInventory::AddItemByItemDataTest(Ref<ItemData> item, int32_t num, bool buy) {
  if (!item) return false;
  if (!IsFreeSpace(item, num)) {
    Log::Info("Not <color=yellow>enough</color> space");
    Notice("Inventory is full!", "ช่องใส่ของเต็ม", item->Icon, item->ItemKey);
    if (Clock::RealNow() - timeDelayErrorTmp >= 2) {
      timeDelayErrorTmp = Clock::RealNow();
      Quorvel.PlayErrorSound();
    }
    return false;
  }
  if (!buy || Money >= Prices::Buying(item, {}, this, num)) return true;
  Notice("Not Enough money!", "เงินไม่พอ", item->Icon, item->ItemKey);
  return false;
}

void CharacterInventory::ShowCannotBuyText(Ref<ItemData> item, bool tooHeavy) {
  Log::Info("Show <color=red>Error</color> Text!");
  if (!item) return;
  if (tooHeavy)
    Notice("Inventory is full!", "ช่องใส่ของเต็ม", item->Icon, item->ItemKey);
  else
    Notice("<color=red>Not enough money</color>", "<color=red>เงินไม่พอ</color>", item->Icon, item->ItemKey);
}

void CharacterInventory::ShowCannotBuyTextAny(Ref<ItemData> item) {
  Log::Info("Show <color=red>Error</color> Text!");
  if (item && Money < item->Price)
    Notice("Not enough money or Inventory is <color=red>Full</color>", "เงินไม่พอ หรือ ช่องใส่ของ <color=red>เต็ม</color>",
           item->Icon, item->ItemKey);
}

// --- selling

bool CharacterInventory::Sell(const ItemStack& collector, int32_t num) {
  const Ref<CharacterInventory> buyer = InventoryPeer ? InventoryPeer->Get<CharacterInventory>() : nullptr;
  return buyer && Sell(buyer, collector, num);
}

bool CharacterInventory::Sell(Ref<CharacterInventory> receiver, const ItemStack& collector, int32_t num) {
  if (!receiver || !collector || !collector->Item) return false;
  if (!Ext::Has(Kinds::Get().AskedBeforeSale, collector->Item->ItemKey)) return actualSell(receiver, collector, num);
  if (!Quorvel.HUD || !Quorvel.HUD->PopUp) return false;
  Quorvel.HUD->PopUp->Asking(
      Tr("Are you sure you want to sell this? You won't get this item again.",
         "คุณแน่ใจหรอ ว่าจะขายสิ่งนี้? คุณจะไม่ได้รับของสิ่งนี้อีกแล้วนะ"),
      [self = Ref<CharacterInventory>(this), receiver, collector, num] {
        if (self) self->actualSell(receiver, collector, num);
      },
      {}, collector->Item->Icon);
  return false;
}

bool CharacterInventory::actualSell(Ref<CharacterInventory> receiver, const ItemStack& collector, int32_t num) {
  if (!receiver || !collector || !collector->Item) return false;
  const Ref<ItemData> item = collector->Item;  // a used-up stack has none any more
  num = std::min(num, collector->Num);
  if (!RemoveItem(collector, num)) return false;
  receiver->PriceSellMult = std::clamp(receiver->PriceSellMult, 0.0f, 10.0f);
  const int32_t price = Prices::Selling(item, this, receiver->PriceSellMult);
  const int32_t sum = Numbers::ToInt(static_cast<double>(price) * num);
  Log::Info("Sell <color=yellow>", price, "</color> x ", num);
  if (ShowAction && sum > 0)
    earn(sum, "");
  else
    AddMoney(sum);
  return true;
}

// --- moving things over

bool CharacterInventory::TransferItem(const ItemStack& collector, int32_t num) {
  const Ref<CharacterInventory> peer = InventoryPeer ? InventoryPeer->Get<CharacterInventory>() : nullptr;
  if (!Quorvel.itemManager || !peer || !collector || !collector->Item) return false;
  const Ref<ItemData> item = collector->Item;
  num = std::min(num, collector->Num);
  ++updateCount;
  if (!peer->AddItemByItemDataTest(item, num, false) || peer->IsBanned(item->ItemKey)) return false;
  if (item->ItemKey == "HORSE") return releaseHorse(item) && RemoveItem(collector, num);

  const std::string addition = collector->AdditionDataTransfer();
  const ItemStack old = std::make_shared<ItemCollector>(*collector);
  collector->Ammo = 0;  // the rounds go along in the gun
  return RemoveItem(collector, num) && peer->AddItemByItemData(item, num, addition, old, true);
}

// A horse is no thing to put into a box: it steps out of the bag.
bool CharacterInventory::releaseHorse(Ref<ItemData> item) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const Ref<Object> horse = CreatureOf(*item);
  if (!player || !player->Inventory || !horse) return false;
  const Ref<Object> marked = Find::Named("SpecialSpawner");
  const Vec3 place = marked ? marked->Position() : Quorvel.PointClosedWall(player->object().Position() + Vec3(0, 1), 3);
  player->Inventory->SpawnNPC(horse, 1, place, false);
  if (Quorvel.save) Quorvel.save->SaveBike();
  Log::Info("Move horse!");
  return true;
}

bool CharacterInventory::MoveItem(const ItemStack& collector) {
  return collector && MoveItem(collector, collector->Num);
}

bool CharacterInventory::MoveItem(const ItemStack& collector, int32_t num) {
  if (!Quorvel.itemManager || !InventoryPeer || !collector || !collector->Item) return false;
  ItemStack copy =
      std::make_shared<ItemCollector>(collector->Item, collector->AdditionDataTransfer(), 0.0f, 1.0f, false);
  copy->Num = std::min(num, collector->Num);
  copy->DataUpgrade = collector->DataUpgrade;
  copy->Used = WoreLast(collector);
  const int32_t count = copy->Num;
  if (count <= 0 || !InventoryPeer->SendUpward("ReceiveItem", Argument::Record(copy))) return false;
  return RemoveItem(collector, count);
}

// --- creatures and vehicles

void CharacterInventory::SpawnNPC(Ref<Object> npc, int32_t num) {
  if (npc) spawnNPCs(npc, num, {}, true);
}

void CharacterInventory::SpawnNPC(Ref<Object> npc, int32_t num, Vec3 position, bool closeHUD) {
  if (npc) spawnNPCs(npc, num, position, closeHUD);
}

void CharacterInventory::spawnNPCs(Ref<Object> npc, int32_t num, std::optional<Vec3> position, bool closeHUD) {
  for (int32_t i = 0; i < num; ++i) {
    const Vec3 above = object().Position() + Vec3(static_cast<float>(Chance::Whole(-100, 100)) / 50, 5);
    const Ref<Object> born = Object::Copy(npc, position.value_or(above), npc->Rotation());
    if (!born) return;
    if (Ref<Bike> bike = born->Get<Bike>()) bike->UID = Quorvel.GetUniqueID();
    if (Ref<NPCCharacter> character = born->Get<NPCCharacter>()) settle(*character);
    Quorvel.RefreshNPCList = true;
    if (Quorvel.HUD && Quorvel.HUD->NPCLists) Quorvel.HUD->NPCLists->OnChanged();
    if (closeHUD && Quorvel.HUD) Quorvel.HUD->CloseAll();
    born->SendUpward("OnBorn");
  }
}

// It follows the player, or stays here when enough do already.
void CharacterInventory::settle(NPCCharacter& npc) {
  npc.UID = Quorvel.GetUniqueID();
  npc.SceneUID = Quorvel.sceneLoader ? Quorvel.sceneLoader->PreviousScene : "";
  npc.SceneStay = "Following";
  const Ref<NPCManager> all = Quorvel.npcManger;
  if (!all) return;
  if (all->GetFollowCount() < all->CanFollowingCount) {
    if (Ref<PlayerCharacter> player = Quorvel.Player(); player && npc.AI) npc.AI->Leader = player->object();
    all->AddNPC(&npc, "Following", "Following");
  } else if (Quorvel.sceneLoader) {
    all->AddNPC(&npc, Quorvel.sceneLoader->SceneLoaded, Quorvel.sceneLoader->SceneKey);
    NPCManager::TellParting(npc, true);
  }
}

// --- into the world

bool CharacterInventory::DropItem(const ItemStack& collector, int32_t num) {
  if (!Quorvel.itemManager || !collector || !collector->Item) return false;
  const ItemCollector dropped = *collector;
  num = std::min(num, collector->Num);
  Log::Info("Drop <color=yellow>", dropped.Item->NameNow(), "</color> x ", num);
  Quorvel.ClearOption();
  Quorvel.PlayAtPlayerSound(Chance::Pick(dropped.Item->EquipSound));
  if (!RemoveItem(collector, num)) return false;
  // Piece by piece, or a large stack in handfuls: hundreds of bodies in one place would bring the game to a standstill.
  constexpr int32_t kMostBodies = 50;
  const int32_t handful = (num + kMostBodies - 1) / kMostBodies;
  for (int32_t left = num; left > 0; left -= handful) {
    const Vec2 push(static_cast<float>(Chance::Whole(-10, 10)) / 10, static_cast<float>(Chance::Whole(0, 10)) / 10);
    Quorvel.itemManager->dropItemByUpgradedData(dropped.Item, std::min(handful, left), true, true,
                                                dropped.AdditionData(), dropped.DataUpgrade, true, posTouchedWall(), 60,
                                                dropped.Data, push, false);
  }
  return true;
}

bool CharacterInventory::DropItem(Ref<ItemData> item, int32_t num) {
  if (!Quorvel.itemManager || !RemoveItemByItemData(item, num)) return false;
  Quorvel.itemManager->DropItem(item, num, posTouchedWall(), true, true, 60, "", {}, true, false);
  return true;
}

// Beside the owner, but not inside a wall.
Vec3 CharacterInventory::posTouchedWall() const {
  const Vec3 place = object().Position();
  Vec3 point = place + Vec3(0, 1);
  if (auto right = Physics::Ray(place.xy(), {1, 0}, 1, kGround))
    point = Vec3(right->Point.x - 1, right->Point.y + 1);
  else if (auto left = Physics::Ray(place.xy(), {-1, 0}, 1, kGround))
    point = Vec3(left->Point.x + 1, left->Point.y + 1);
  point.z = 0;
  if (Quorvel.ShowDebugObj) Quorvel.DrawMark(point, 0.3f, Colors::Yellow);
  return point;
}
