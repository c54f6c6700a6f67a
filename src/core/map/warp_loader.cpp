#include "core/map/warp_loader.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/data/scenes.h"
#include "engine/ui/controls.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"

RECORD(WarpStructure) { FIELDS(Name, Map, SceneKey, Price, TimeTravel) }
DESCRIBE(GUIWarpInstance, Component) {
  FIELDS(PriceText, NameText, FailSound, WarpSound, GoldIcon, JoySelector)
  METHODS(Warp)
}
DESCRIBE(GUIWarpLoader, Component) {
  FIELDS(WarpObj, Canvas, Space)
  METHODS(Close)
}

// --- the list

void GUIWarpLoader::enabled() { Warps.clear(); }

void GUIWarpLoader::LoadWarp(const std::vector<WarpStructure>& warps) {
  if (!Canvas || !WarpObj) return;
  Canvas->DestroyChildren();
  Warps.clear();
  for (const WarpStructure& warp : warps) {
    const Ref<Object> made = Object::Copy(WarpObj->object(), Canvas);
    if (!made) return;
    const Ref<GUIWarpInstance> row = made->Get<GUIWarpInstance>();
    row->Name = warp.Name;
    row->Map = warp.Map;
    row->MapUID = warp.SceneKey;
    row->Price = warp.Price;
    row->TimeTravel = warp.TimeTravel;
    row->Loader = *this;
    row->BySkill = BySkill;
    if (Ref<UiRect> place = made->Get<UiRect>()) place->At = {0, -Space * static_cast<float>(Warps.size())};
    Warps.push_back(row);
  }
  if (Ref<UiRect> content = Canvas->Get<UiRect>()) content->SetHeight(Space * static_cast<float>(Warps.size()));
}

void GUIWarpLoader::Close() {
  object().Hide();
  if (Quorvel.HUD) {
    Quorvel.HUD->CloseAll();
    Quorvel.HUD->BackToFocusPlayer();
  }
  Quorvel.PlayButtonSound(false, "Close");
}

// --- one journey

void GUIWarpInstance::started() {
  SetText(PriceText, Price != 0 ? Numbers::Grouped(static_cast<int64_t>(Price)) : "");
  SetText(NameText, Quorvel.gameData ? Quorvel.gameData->GetSceneName(Map) : "");
}

void GUIWarpInstance::frame() {
  Show(GoldIcon, PriceText && !PriceText->Text.empty());
  Show(JoySelector, IsSelected);
}

bool GUIWarpInstance::canPay() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return Price == 0 || (player && player->Inventory && player->Inventory->CanPay(static_cast<float>(Price)));
}

void GUIWarpInstance::refuse() {
  Quorvel.Play2DSound(FailSound);
  Notice("Not enough money", "เงินไม่พอ", Quorvel.MoneyIcon, "", 5);
}

void GUIWarpInstance::Warp() {
  const Ref<PlayerManager> manager = Quorvel.playerManager;
  if (!manager || manager->IsTravelling()) return;  // a second press must not pay again
  if (Scenes::Current() == Map) return Notice("Already here!", "คุณอยู่ในฉากนี้อยู่แล้ว", GameIcon(&GameData::WarningIcon));
  if (!SceneLoader::IsPlace(Map)) return Log::Error("There is no place \"", Map, "\"");
  if (!canPay()) return refuse();
  manager->ByWarpSkill = BySkill;
  manager->SetOff(goWarp(*this));
}

// A key or a death may close the list meanwhile.
Routine GUIWarpInstance::goWarp(Ref<GUIWarpInstance> row) {
  Quorvel.PlayButtonSound(false, "goWarp");
  co_await Seconds(0.3f);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!row || !player || !player->Inventory || !player->IsAlive || Quorvel.playerManager->IsTravelling()) co_return;
  if (row->canPay())
    row->leave(*player->Inventory);
  else
    row->refuse();
  if (row->Loader) row->Loader->Close();
}

void GUIWarpInstance::leave(CharacterInventory& purse) {
  if (Price > 0) purse.Money -= Price;
  if (Ref<SceneLoader> loader = Quorvel.sceneLoader) {
    loader->object().SendDown("SuddenLoad", true);
    loader->PreviousScene = Scenes::Current();
    loader->SceneKey = MapUID;
  }
  Quorvel.playerManager->Teleport(Map, TimeTravel, MapUID);
  Quorvel.Play2DSound(WarpSound);
}
