#include "devtools/read_outs/console.h"

#include <imgui.h>

#include "core/quorvel.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/painter.h"
#include "engine/objects/find.h"
#include "engine/ui/coloured_text.h"
#include "engine/ui/developer_gui.h"
#include "hud/player_hud.h"
#include "menus/settings/gui_setting.h"

DESCRIBE(Console, Component) {
  FIELDS(Background, UsedFont, AlwaysBottom, AlwaysOpen, ScrollPositionOffset, SizeOffset)
  METHODS(EnableConsole, Closed, ClearConsole)
}

Ref<Console> Console::OfGame() {
  const std::vector<Ref<Console>> all = Find::AllWithHidden<Console>();
  return all.empty() ? nullptr : all.front();
}

void Console::enabled() {
  ClearConsole();
  for (const ::Log::Line& line : ::Log::Lines()) HandleLog(line.text, "", line.level);
  listener_ = ::Log::Listen([this](const ::Log::Line& line) { HandleLog(line.text, "", line.level); });
  if (AlwaysOpen) EnableConsole();
}

void Console::EnableConsole() {
  object().Show();
  Show = collapse = true;
  ::Log::Info("Enable Console");
  if (const Ref<GUISetting> settings = Find::First<GUISetting>()) settings->done();
}

void Console::ClearConsole() {
  logs.clear();
  count_ = 0;
}

void Console::HandleLog(const std::string& message, const std::string& stackTrace, ::Log::Level type) {
  constexpr size_t kMost = 1000;
  if (type == ::Log::Level::Warning) return;
  logs.push_back({message, stackTrace, type, count_++});
  if (logs.size() > kMost) logs.pop_front();
  hasNews_ = true;
}

std::vector<const Console::Log*> Console::ShownLogs() const {
  std::vector<const Log*> shown;
  for (const Log& entry : logs)
    if (!collapse || shown.empty() || shown.back()->message != entry.message) shown.push_back(&entry);
  return shown;
}

void Console::drawGui() {
  constexpr float margin = 20, kButton = 100, kLines = 30, kCaptions = 40;
  if (!Show) return;
  ImGui::SetNextWindowPos({margin + ScrollPositionOffset.x, margin + ScrollPositionOffset.y}, ImGuiCond_Appearing);
  ImGui::SetNextWindowSize({Screen::Size().x - 2 * margin, Screen::Size().y - 100 + SizeOffset});
  ImGui::PushFont(DeveloperGui::Font(UsedFont));
  ImGui::Begin(
      "##console", nullptr,
      ImGuiWindowFlags_NoResize | ImGuiWindowFlags_NoCollapse | (Background ? ImGuiWindowFlags_NoBackground : 0));
  drawBackground();
  DeveloperGui::SetFontSize(kLines);
  ImGui::BeginChild("##lines", {0, -kButton - 8}, false, ImGuiWindowFlags_HorizontalScrollbar);
  for (const Log* entry : ShownLogs())
    ColouredText::Write(Str(entry->number, ") ", entry->message),
                        entry->type == ::Log::Level::Error ? Colors::Red : Colors::White);
  if (std::exchange(hasNews_, false) && AlwaysBottom) ImGui::SetScrollHereY(1);
  ImGui::EndChild();
  DeveloperGui::SetFontSize(kCaptions);
  drawButtons();
  ImGui::End();
  ImGui::PopFont();
}

void Console::drawBackground() const {
  if (!Background) return;
  const float left = ImGui::GetWindowPos().x, right = left + ImGui::GetWindowWidth();
  const float top = Screen::Size().y - ImGui::GetWindowPos().y, bottom = top - ImGui::GetWindowHeight();
  Painter::Draw(Background, {{{left, bottom}, {right, bottom}, {right, top}, {left, top}}}, Colors::White);
}

void Console::drawButtons() {
  const auto pressed = [](const char* text) {
    const bool now = ImGui::Button(text, {100, 100});
    ImGui::SameLine();
    if (now) Quorvel.PlayButtonSound(false, "ConsoleWindow");
    return now;
  };
  if (pressed(" X ")) Closed();
  if (pressed(" Clear ")) ClearConsole();
  if (pressed(" FPS ") && Quorvel.HUD) Quorvel.HUD->ShowFPS = !Quorvel.HUD->ShowFPS;
}
