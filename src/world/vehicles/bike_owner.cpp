#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/physics/body.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "persistence/game_save.h"
#include "world/vehicles/bike.h"

// What an owner does with a vehicle besides riding it: selling it, giving it up, whistling for the horse.

void Bike::CreatUID() { UID = Facade::GetUniqueID(); }

void Bike::RemoveBike() {
  if (Quorvel.save) Quorvel.save->RemoveBike(UID);
  Pop();
  object().Destroy();
}

int32_t Bike::worth() const {
  const Ref<ItemData> item = Quorvel.itemManager ? Quorvel.itemManager->GetItemDataByItemKey(Key) : nullptr;
  return item && !IsFreeBike ? item->Price / 2 : 0;
}

// "Sell" stands beside "Ride": a slip would cost half of what one has just paid.
void Bike::AskToSell() {
  if (!Quorvel.HUD || !Quorvel.HUD->PopUp) return;
  const std::string price = Numbers::Grouped(worth());
  const auto sell = [bike = Ref<Bike>(this)] {
    if (bike) bike->SellThis();
  };
  const auto turnAway = [] { Quorvel.HUD->NPCCloseAll(); };
  Quorvel.HUD->PopUp->Asking(Tr("Sell it for " + price + "?", "ขายในราคา " + price + " ไหม"), sell, turnAway);
}

void Bike::SellThis() {
  if (object().IsDoomed()) return;
  if (Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
  const int32_t price = worth();
  if (price > 0) Quorvel.AddActionText("+" + Numbers::Grouped(price), Quorvel.MoneyIcon, "", 10, true);
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && player->Inventory)
    player->Inventory->AddMoney(price);
  Quorvel.UpdateBikes();
  RemoveBike();
}

void Bike::Calling() {
  Called = true;
  directed = false;
  if (Rig) Rig->SetKind(BodyKind::Dynamic);
}

void Bike::runToPlayer() {
  constexpr float kNearEnough = 5, kGallop = 1000;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const Vec2 place = object().Position().xy();
  speedMult = 1;
  if (player && Distance(place, player->object().Position().xy()) <= kNearEnough) {
    Called = false;
    Breaking();
  }
  const float way = !player || player->object().Position().x > place.x ? 1.0f : -1.0f;
  Force = way * kGallop;
  if (directed) return;
  directed = true;
  groundedTmp = 0;  // or it would turn to stone in the air
  object().SetScale({-way, object().Scale().y, object().Scale().z});
  object().SetPosition(Vec3(Facade::FindGround(place + Vec2(0, 10)).value_or(place) + Vec2(0, 3), 0));
}
