#include "characters/player/player_character.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "devtools/cheats/adder_item.h"
#include "devtools/cheats/gifts.h"
#include "devtools/read_outs/chest_read_out.h"
#include "devtools/read_outs/console.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/storage/save_store.h"
#include "hud/player_hud.h"

// The doors to the developers' tools.

void PlayerHUD::OpenConsole() {
  ::Log::Info("Open Console");
  if (!InGameConsole) InGameConsole = Console::OfGame();
  if (InGameConsole) InGameConsole->EnableConsole();
}

void PlayerHUD::OpenCheat() {
  const std::string tester = Storage::Setting("testerName");
  if (tester.empty() || !Quorvel.Player() || Quorvel.Player()->Name != tester) return;
  Quorvel.Cheated = !Quorvel.Cheated;
  if (const Ref<AdderItem> panel = Find::First<AdderItem>()) panel->Show(true);
}

void PlayerHUD::ShowDebugObj() {
  Quorvel.PlayButtonSound(false, "ShowDebugObj");
  Quorvel.ShowDebugObj = !Quorvel.ShowDebugObj;
  if (Quorvel.ShowDebugObj && Quorvel.gameData) Quorvel.gameData->object().Need<ChestReadOut>();
}

void PlayerHUD::AddingFreeItemForBearAndJay() {
  for (const DropItem& gift : FreeItems) Gifts::Give(gift.Item, gift.ItemNumMax);
}
