#include "devtools/debug_gui.h"

#include <imgui.h>

#include <algorithm>

#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/objects/find.h"

DESCRIBE(GizmosLine, Component) { FIELDS(Point1, Point2) }

DESCRIBE(LineDrawner, Component) { FIELDS(Line, Points) }

DESCRIBE(DebugText, Component) { FIELDS(Text, Owner) }

DESCRIBE(GUIText, Component) {
  FIELDS(FontSize)
  METHODS(AddText)
}

// --- lines

namespace {
Ref<LineDrawing> MakeLine(std::vector<Vec3> points, Color color, float width, float duration) {
  const Ref<Object> made = Object::Make("Line");
  if (!made) return {};
  made->Destroy(duration);
  const Ref<LineDrawing> line = made->Add<LineDrawing>();
  line->Points = std::move(points);
  line->Sorting = SortingLayer::AlwaysTop;
  line->Look = Paint::Glow;
  line->StartColor = line->EndColor = color;
  line->StartWidth = line->EndWidth = width;
  return line;
}

void LetMove(const Ref<LineDrawing>& line) {
  if (!line) return;
  const Ref<GizmosLine> ends = line->object().Add<GizmosLine>();
  ends->Point1 = line->Points.front();
  ends->Point2 = line->Points.back();
}

}  // namespace

void DebugGUI::DrawLine(Vec3 point1, Vec3 point2, Color color, float width, float duration) {
  LetMove(MakeLine({point1, point2}, color, width, duration));
}

void DebugGUI::DrawLineDot(Vec3 point1, Vec3 point2, Color color, float, float duration) {
  constexpr float kWidth = 0.1f;
  const Ref<LineDrawing> line = MakeLine({point1, point2}, color, kWidth, duration);
  if (!line) return;
  line->Image = Picture::Load("effects/light");
  line->Tiled = true;
  LetMove(line);
}

void DebugGUI::DrawPath(std::vector<Vec3> points, Color color, float width, float duration) {
  MakeLine(std::move(points), color, width, duration);
}

void DebugGUI::DrawPoint(Vec3 position, Color color, float duration, float size) {
  DrawLine(position, position + Vec3(0, size), color, 0.1f, duration);
}

void DebugGUI::DrawMark(Vec2 position, Color color, float width, float duration, float size) {
  const Vec3 middle(position), up(size, size), down(size, -size);
  DrawLine(middle - up, middle + up, color, width, duration);
  DrawLine(middle - down, middle + down, color, width, duration);
}

void DebugGUI::DrawCircle(Vec2 position, Color color, float width, float radius, int segment, float duration) {
  segment = std::max(segment, 1);
  std::vector<Vec3> points;
  for (int i = 0; i <= segment; ++i) {  // clockwise from the top
    const float angle = static_cast<float>(i) * 360 / static_cast<float>(segment) * kRadians;
    points.emplace_back(position + Vec2(std::sin(angle), std::cos(angle)) * radius);
  }
  DrawPath(std::move(points), color, width, duration);
}

void DebugGUI::DrawDirection(Vec3 origin, Vec3 direction, float distance, Color color, float width, float duration) {
  DrawLine(origin, origin + direction.Normalized() * distance, color, width, duration);
}

void DebugGUI::DrawDirectionDot(Vec3 origin, Vec3 direction, float distance, Color color, float width, float duration) {
  DrawLineDot(origin, origin + direction.Normalized() * distance, color, width, duration);
}

void GizmosLine::lateFrame() {
  if (const Ref<LineDrawing> line = Get<LineDrawing>()) line->Points = {Point1, Point2};
}

void LineDrawner::frame() {
  if (!Line) return;
  Line->Points.resize(Points.size());
  for (size_t i = 0; i < Points.size(); ++i)
    if (Points[i]) Line->Points[i] = Points[i]->Position();
}

// --- texts

void DebugGUI::DrawText(std::string_view text, Ref<Object> target) {
  if (!target) return;
  for (const Ref<DebugText>& label : Find::All<DebugText>())
    if (label->Owner == target) return;
  const Ref<Object> made = Object::Make("Label");
  if (!made) return;
  const Ref<DebugText> label = made->Add<DebugText>();
  label->Text = text;
  label->Owner = target;
}

void DebugText::frame() {
  if (!Owner) object().Destroy();
}

void DebugText::drawGui() {
  const Ref<Camera> camera = Camera::Main();
  if (!Owner || !camera || !ImGui::GetCurrentContext()) return;
  const Vec2 place = camera->ToScreen(Owner->Position());
  const ImVec2 size = ImGui::CalcTextSize(Text.c_str());
  ImGui::GetForegroundDrawList()->AddText({place.x - size.x / 2, Screen::Size().y - place.y}, IM_COL32_WHITE,
                                          Text.c_str());
}

void DebugGUI::DrawGUIText(std::string_view text) {
  Ref<GUIText> overlay = Find::First<GUIText>();
  if (!overlay) {
    const Ref<Object> made = Object::Make("GUIText");
    if (!made) return;
    made->SetLasting();
    overlay = made->Add<GUIText>();
  }
  overlay->AddText(text);
}

void GUIText::AddText(std::string_view text) {
  LogText += text;
  LogText += '\n';
}

void GUIText::drawGui() {
  if (!ImGui::GetCurrentContext()) return;
  const Vec2 screen = Screen::Size();
  ImGui::SetNextWindowPos({20, 20});
  ImGui::SetNextWindowSize({screen.x - 40, screen.y - 40});
  ImGui::Begin("##text", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground);
  if (ImGui::Button("Copy")) {
    LogText = Texts::Replace(Texts::Replace(LogText, "<color=yellow>", ""), "</color>", "");
    Device::SetClipboard(LogText);
    Log::Info("<color=yellow>Copy</color> ", LogText);
  }
  ImGui::SetWindowFontScale(static_cast<float>(FontSize) / ImGui::GetFontSize());
  ImGui::TextWrapped("%s", LogText.c_str());
  ImGui::End();
}
