#include "engine/ui/coloured_text.h"

#include <imgui.h>

#include "engine/base/numbers.h"
#include "engine/base/texts.h"
#include "engine/ui/developer_gui.h"

static void writeLine(std::string_view line, Color own, Color& now) {
  constexpr std::string_view kOpen = "<color=", kClose = "</color>";
  while (!line.empty()) {
    const size_t tag = std::min(line.find(kOpen), line.find(kClose)), end = line.find('>', tag);
    const std::string_view piece = end == line.npos ? line : line.substr(0, tag);
    ImGui::TextColored({now.r, now.g, now.b, now.a}, "%.*s", static_cast<int>(piece.size()), piece.data());
    ImGui::SameLine(0, 0);
    if (end == line.npos) break;
    const bool opens = line.substr(tag).starts_with(kOpen);
    now = opens ? Color::Parse(line.substr(tag + kOpen.size(), end - tag - kOpen.size())).value_or(own) : own;
    line.remove_prefix(end + 1);
  }
  ImGui::NewLine();
}

void ColouredText::Write(std::string_view text, Color colour) {
  Color now = colour;
  for (const std::string& line : Texts::Split(text, '\n')) writeLine(line, colour, now);
}

void ColouredText::WriteAt(Vec2 place, std::string_view text, float fontSize, Color colour, Vec2 plate) {
  ImGui::SetNextWindowPos({place.x, place.y});
  ImGui::SetNextWindowSizeConstraints({plate.x, plate.y}, ImGui::GetIO().DisplaySize);
  ImGui::Begin(Str("##", place.x, ",", place.y).c_str(), nullptr,
               ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoInputs | ImGuiWindowFlags_AlwaysAutoResize |
                   (plate == Vec2() ? ImGuiWindowFlags_NoBackground : 0));
  DeveloperGui::SetFontSize(fontSize);
  Write(text, colour);
  ImGui::End();
}
