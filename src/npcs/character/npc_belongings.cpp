#include "npcs/character/npc_belongings.h"

#include <cmath>

#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "npcs/character/brides.h"

DESCRIBE(NPCInventory, CharacterInventory) { METHODS(PrepareData, ApplyData) }
DESCRIBE(NPCCrafter, CharacterCrafter) {}
DESCRIBE(NPCAddItem, Component) {
  FIELDS(ItemGives, DateGive, DateGiveDuration)
  METHODS(GiveItem, DayPassed)
}

void NPCAddItem::started() {
  for (const Ref<CharacterInventory>& chest : Find::All<CharacterInventory>())
    if (!otherChest && chest->KeySuffix == "HC1") otherChest = chest;
  canGive = Bride::Of("JAY")->IsWed();
}

void NPCAddItem::frame() {
  // What goes into a chest before its saved content has been read would be lost.
  if (gived || !Quorvel.timer || !otherChest || !otherChest->IsRestored) return;
  const float time = Quorvel.timer->WorldDate.Time;
  if (time <= DateGive || time >= DateGive + DateGiveDuration) return;
  GiveItem();
  gived = true;
}

void NPCAddItem::GiveItem() {
  if (!canGive || !otherChest || ItemGives.empty() || !Quorvel.timer) return;
  const std::string key = Quorvel.PlayerUID() + "_DISHDAY";
  const int32_t today = Numbers::ToInt(std::floor(Quorvel.timer->TotalDays)) + 1;
  if (SaveTool::GetInt(key) == today) return;
  SaveTool::SetInt(key, today);
  otherChest->AddItemByItemData(Chance::Pick(ItemGives), 1);
}

void NPCAddItem::DayPassed() {
  Log::Info("Day <color=#00ff33>Passed</color>");
  GiveItem();
}
