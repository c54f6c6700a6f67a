#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "engine/ui/controls.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/definitions/prices.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"

// What the player wishes for: it stands in a corner, and beside somebody who sells it one tap buys it.

static Ref<CharacterInventory> cheapestShopWith(const Ref<ItemData>& item) {
  Ref<CharacterInventory> cheapest;
  for (const Ref<CharacterInventory>& shop : Templates::All<CharacterInventory>("NPCS"))
    if (shop->GetItemSlot(item) && (!cheapest || shop->PriceMult < cheapest->PriceMult)) cheapest = shop;
  return cheapest;
}

void PlayerHUD::SetFavoriteThing(Ref<ItemData> item) {
  npcInventoryHaveFavoriteThing_ = {};
  ResetClosedNPC();
  FavoriteThing = item;
  if (!item) return;
  cheapestShop_ = cheapestShopWith(item);
  if (Quorvel.Player()) FavoriteItemKey = item->ItemKey;
}

void PlayerHUD::restoreFavorite() {
  FavoriteItemKey.clear();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !Quorvel.itemManager) return;
  SetFavoriteThing(Quorvel.itemManager->GetItemDataByItemKey(SaveTool::GetString("FAVORITEITEM_" + player->UID)));
}

void PlayerHUD::RemoveFavoriteThing(bool sfx) {
  FavoriteThing = {};
  if (sfx) Quorvel.PlayButtonSound(false, "RemoveFavoriteThing");
  CloseAll();
  if (Quorvel.Player()) FavoriteItemKey.clear();
}

void PlayerHUD::SeeDetailFavorited(Ref<GUIItem> slot) {
  ResetClosedNPC();
  if (FavoriteThing && itemDetail) itemDetail->ShowDetail(slot ? slot : FavoriteIcon, DetailType::Information, true);
}

// Here, or else where it costs least.
int32_t PlayerHUD::WishPrice() const {
  const Ref<CharacterInventory>& here = npcInventoryHaveFavoriteThing_;
  return Prices::Buying(FavoriteThing, here ? here : cheapestShop_, Played::Inventory());
}

bool PlayerHUD::isCanBuyFavoriteThingInRanged() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!FavoriteThing || !player) return false;
  if (closedNpcs_.empty()) closedNpcs_ = Find::AllWithHidden<NPCCharacter>();
  const auto seller = std::ranges::find_if(closedNpcs_, [&](const Ref<NPCCharacter>& npc) {
    const Ref<CharacterInventory> goods = npc ? npc->Inventory : nullptr;
    return goods && goods->object().IsActive() &&
           Distance(goods->object().Position(), player->object().Position()) <= 5 && goods->GetItemSlot(FavoriteThing);
  });
  npcInventoryHaveFavoriteThing_ = seller != closedNpcs_.end() ? (*seller)->Inventory : nullptr;
  return bool(npcInventoryHaveFavoriteThing_);
}

// ... or in its place, for who has no horse. It never moves under a thumb.
static void standBeside(const Button& whistle, const GUIItem& wish, bool hasHorse) {
  constexpr float kGap = 4;
  const Ref<UiRect> its = whistle.Get<UiRect>(), place = wish.Get<UiRect>();
  if (its && place) place->At.x = its->At.x + (hasHorse ? its->Size.x + kGap : 0);
}

void PlayerHUD::showFavorite() {
  if (!FavoriteIcon) return;
  if (CallingButton) standBeside(*CallingButton, *FavoriteIcon, hasHorse());
  FavoriteIcon->object().Show(bool(FavoriteThing));
  const Ref<CharacterInventory> bag = Quorvel.Player() ? Quorvel.Player()->Inventory : nullptr;
  if (!FavoriteThing || !bag) return;
  const bool isSoldHere = isCanBuyFavoriteThingInRanged(), affordable = bag->Money >= WishPrice();
  const bool canBuy = isSoldHere && affordable;
  Show(BuyFavorite, canBuy);
  Show(CanBuyFavoriteIcon, canBuy);
  Show(CanBuyFavoriteSign, affordable && FavoriteThing->IsCanUse());
  if (FavoriteIcon->Item != FavoriteThing) FavoriteIcon->SetupItem(FavoriteThing);
}

void PlayerHUD::BuyFavoriteThing() {
  NPCCloseAll();
  const Ref<CharacterInventory> bag = Quorvel.Player() ? Quorvel.Player()->Inventory : nullptr;
  if (!FavoriteThing)
    Log::Info("Don't have favorite thing");
  else if (!npcInventoryHaveFavoriteThing_)
    Log::Info("Can't see NPC Have favorite thing");
  else if (!bag)
    Log::Info("<color=red>Can't</color> Buy!");
  else
    buyFavoriteFrom(*npcInventoryHaveFavoriteThing_, *bag);
  CloseButton();
}

// What is refused stays wished for.
void PlayerHUD::buyFavoriteFrom(CharacterInventory& seller, CharacterInventory& bag) {
  Log::Info("Buy <color=yellow>", FavoriteThing->Name, "</color> from ", seller.OwnerName());
  seller.InventoryPeer = bag.object();
  bag.InventoryPeer = seller.object();
  if (!seller.Buy(FavoriteThing, 1)) return Log::Info("<color=red>Can't</color> Buy!");
  BackToFocusPlayer();
  if (Quorvel.playerQuest) Quorvel.playerQuest->FocusToNextSuccessQuest();
}
