#include "hud/feedback/game_log.h"

#include "engine/base/log.h"

DESCRIBE(InGameLog, Component) { FIELDS(LogText) }

void InGameLog::enabled() { GameLog::Loger = *this; }

void GameLog::Log(std::string_view text) {
  if (Loger && Loger->LogText)
    Loger->LogText->SetText(Str(Loger->LogText->Text, text, '\n'));
  else
    Log::Info("<color=red>Don't</color> have a <color=yellow>Log Text</color> in the scene!");
  Log::Info(text);
}

void GameLog::ClearLog() {
  if (Loger) SetText(Loger->LogText, "");
}
