#include "menus/characters/character_previews.h"

#include <algorithm>

#include "core/facade/language.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"
#include "hud/widgets/gui_tool_tip.h"
#include "menus/characters/gui_character_start.h"

DESCRIBE(FlagEnd, Component) { FIELDS(NoJobIcon, JobIcons, IconFlag, CharacterStarter) }
DESCRIBE(ShowTypeOfCharacter, Component) { FIELDS(IconRenderer, IconTypes, TT, TypeText) }
DESCRIBE(WinFlagMenuShow, Component) { FIELDS(Flag) }

void FlagEnd::ShowJob() {
  const CharacterSet* shown = CharacterStarter ? CharacterStarter->Shown() : nullptr;
  if (!IconFlag) return;
  const int job = shown ? SaveTool::GetInt(shown->UID + "_JobIndex") : 0;
  if (job <= 0)
    IconFlag->Image = NoJobIcon;
  else if (job <= static_cast<int>(JobIcons.size()))
    IconFlag->Image = JobIcons[static_cast<size_t>(job - 1)];
}

void ShowTypeOfCharacter::frame() {
  if (!IconRenderer) return;
  if (Set.UID != lastSuffix) {
    str_state = SaveTool::GetInt(Set.UID + "_STR");
    agi_state = SaveTool::GetInt(Set.UID + "_AGI");
    int_state = SaveTool::GetInt(Set.UID + "_INT");
    lastSuffix = Set.UID;
  }
  static constexpr const char* kNames[][2] = {
      {"Strength", "สายกล้ามเนื้อ"}, {"Agility", "สายพริ้ว"}, {"Intelligent", "สายสมอง"}};
  const int strong = std::max(str_state, 0);
  const size_t best = int_state >= std::max(strong, agi_state) ? 2 : agi_state >= strong ? 1 : 0;
  if (IconTypes.size() >= 3) IconRenderer->Shown = IconTypes[best];
  SetText(TypeText, Tr(kNames[best][0], kNames[best][1]));
  if (!TT) return;
  TT->TextENG = kNames[best][0];
  TT->Text = kNames[best][1];
}

void WinFlagMenuShow::enabled() {
  if (Flag) Flag->SetLocalPosition({17.5f, 4.2f, 0});
  Log::Info(object().Name());
}

void WinFlagMenuShow::disabled() {
  if (Flag) Flag->SetLocalPosition({0, 100, 0});
}
