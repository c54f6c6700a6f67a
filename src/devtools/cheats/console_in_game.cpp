#include "devtools/cheats/console_in_game.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "devtools/cheats/adder_item.h"
#include "devtools/cheats/gifts.h"
#include "engine/base/chance.h"
#include "engine/base/texts.h"
#include "engine/device/device.h"
#include "engine/objects/find.h"
#include "engine/storage/save_store.h"
#include "engine/ui/controls.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(ConsoleInGame, Component) {
  FIELDS(UIDText, InputField, GUISetting)
  METHODS(Apply, CopyUID)
}

void ConsoleInGame::created() { password = Storage::Setting("codePassword"); }

void ConsoleInGame::enabled() {
  if (UIDText && Quorvel.Player()) UIDText->Set(Quorvel.Player()->UID);
  if (InputField) InputField->Select();
}

void ConsoleInGame::Apply() {
  Quorvel.PlayButtonSound(false, "Apply");
  if (!Quorvel.Player() || !InputField) return;
  if (!password.empty() && obey(InputField->Text, *Quorvel.Player()))
    cheaded();
  else
    HandleLog("No such code", "", Log::Level::Error);
}

void ConsoleInGame::HandleLog(const std::string&, const std::string&, Log::Level type) {
  if (type == Log::Level::Error) answer("this code is Invalid", "code นี้ไม่ถูกต้อง");
}

bool ConsoleInGame::obey(const std::string& typed, PlayerCharacter& player) {
  constexpr int32_t kPlenty = 1000000;
  const Ref<AdderItem> panel = Find::First<AdderItem>();
  if (typed == "CIF_QWX_" + password) {
    Quorvel.IsGod = !Quorvel.IsGod;
  } else if (typed == "ZYZ_VWVBE_" + password) {
    if (player.Inventory) player.Inventory->AddMoney(kPlenty);
  } else if (typed == "AHU_CVE_" + password) {
    player.ApplyEXP(kPlenty);
    player.ApplyJobEXP(kPlenty);
  } else if (typed == "XKJ_JNKJZY_" + password) {
    Quorvel.IsTraveller = !Quorvel.IsTraveller;
  } else if (Texts::Contains(typed, "TXV_VNUZV_" + password)) {
    Quorvel.Cheated = !Quorvel.Cheated;
    if (panel) panel->Show(true);
  } else if (typed == "JYF_DHWN_" + password) {
    if (panel) panel->GiveAllObjective();
  } else if (typed == "QBE_SMVFD_" + password) {
    drawLoot();
  } else if (typed == "ZNF_HQLDDHX_" + password) {
    if (panel) panel->ToggleRain();
  } else {
    return false;
  }
  return true;
}

void ConsoleInGame::drawLoot() {
  const std::vector<Ref<ItemData>> drawn =
      Gifts::Items([](const ItemData& item) { return item.Type == EquipType::Loot && Chance::Whole(0, 100) > 80; });
  for (const Ref<ItemData>& item : drawn) Gifts::Give(item, 1);
  Log::Info("Add Loot items <color=yellow>", drawn.size(), "</color>");
}

void ConsoleInGame::answer(std::string_view english, std::string_view thai) {
  Notice(english, thai, GameIcon(&GameData::WarningIcon), "", 3, false);
  if (InputField) InputField->Set("");
}

void ConsoleInGame::CopyUID() {
  if (UIDText) {
    Device::SetClipboard(UIDText->Text);
    UIDText->Select();
  }
  Notice("Unique Identity Copied", "คัดลอกรหัสประจำตัวผู้เล่นแล้ว", GameIcon(&GameData::PlayerIcon), "copyUID");
  Quorvel.PlayButtonSound(false, "CopyUID");
}
