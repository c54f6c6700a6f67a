#include "core/ext/debug_gui.h"

#include <imgui.h>

#include <algorithm>

#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/data/templates.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/objects/find.h"
#include "engine/ui/coloured_text.h"
#include "engine/ui/developer_gui.h"
#include "hud/player_hud.h"

DESCRIBE(GizmosLine, Component) { FIELDS(Point1, Point2, Width, ColorDraw, IsDot) }

DESCRIBE(DebugText, Component) { FIELDS(Text, Owner) }

DESCRIBE(GUIText, Component) {
  FIELDS(FontSize)
  METHODS(AddText)
}

// --- lines

namespace {
Ref<Object> makeMark(std::string_view name, float duration = -1) {
  const std::string path = Str("Developer/", name);
  const Ref<Object> made = Templates::Exists(path) ? Object::Copy(Templates::Load(path)) : nullptr;
  if (made && duration >= 0) made->Destroy(duration);
  return made;
}

void drawStraight(bool dotted, Vec3 point1, Vec3 point2, Color color, float width, float duration) {
  const Ref<Object> made = makeMark(dotted ? "LineDot" : "Line", duration);
  const Ref<GizmosLine> line = made ? made->Get<GizmosLine>() : nullptr;
  if (!line) return;
  line->Point1 = point1;
  line->Point2 = point2;
  line->ColorDraw = color;
  line->Width = width;
  line->IsDot = dotted;
}

void paintLine(LineDrawing& line, Color color, float width) {
  line.StartColor = line.EndColor = color;
  line.StartWidth = line.EndWidth = width;
}
}  // namespace

void DebugGUI::DrawLine(Vec3 point1, Vec3 point2, Color color, float width, float duration) {
  drawStraight(false, point1, point2, color, width, duration);
}

void DebugGUI::DrawLineDot(Vec3 point1, Vec3 point2, Color color, float width, float duration) {
  drawStraight(true, point1, point2, color, width, duration);
}

void DebugGUI::DrawPath(std::vector<Vec3> points, Color color, float width, float duration) {
  const Ref<Object> made = makeMark("Line", duration);
  const Ref<LineDrawing> line = made ? made->Get<LineDrawing>() : nullptr;
  if (!line) return;
  if (const Ref<GizmosLine> ends = made->Get<GizmosLine>()) ends->SetEnabled(false);
  line->Points = std::move(points);
  paintLine(*line, color, width);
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

void GizmosLine::started() {
  const Ref<LineDrawing> line = Get<LineDrawing>();
  if (!line) return;
  paintLine(*line, ColorDraw, IsDot ? 0.1f : Width);
  line->Tiled = IsDot;
}

void GizmosLine::lateFrame() {
  if (const Ref<LineDrawing> line = Get<LineDrawing>()) line->Points = {Point1, Point2};
}

// --- the marks of the facade

static void drawLine(std::vector<Vec3> points, Color color) {
  if (Quorvel.ShowDebugObj) DebugGUI::DrawPath(std::move(points), color, 0.03f, 0.1f);
}

void Facade::DrawTriangle(Vec3 position, float size, Color color) {
  drawLine({position, position + Vec3(size / 2, size), position + Vec3(-size / 2, size), position}, color);
}

void Facade::DrawMark(Vec3 position, float size, Color color) {
  const Vec3 up(size / 2, size / 2), down(size / 2, -size / 2);
  drawLine({position - up, position + up}, color);
  drawLine({position - down, position + down}, color);
}

void Facade::DrawStar(Vec3 position, float size, Color color) {
  const Vec3 leftFoot = position + Vec3(-size / 1.3f, -size), rightFoot = position + Vec3(size / 1.3f, -size);
  const Vec3 left = position + Vec3(-size, size / 4), right = position + Vec3(size, size / 4);
  drawLine({leftFoot, position + Vec3(0, size), rightFoot, left, right, leftFoot}, color);
}

// --- texts

bool DebugGUI::hasID(const Ref<Object>& obj) { return std::ranges::count(DebugObjs, obj) > 0; }

void DebugGUI::DrawText(std::string_view text, Ref<Object> target) {
  if (!target || hasID(target)) return;
  std::erase_if(DebugObjs, [](const Ref<Object>& gone) { return !gone; });
  DebugObjs.push_back(target);
  const Ref<Object> made = makeMark("Text");
  const Ref<DebugText> label = made ? made->Get<DebugText>() : nullptr;
  if (!label) return;
  if (Quorvel.HUD) made->SetParent(Quorvel.HUD->DebugCanvas);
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
  if (const Ref<Object> made = overlay ? nullptr : makeMark("GUIText")) overlay = made->Get<GUIText>();
  if (overlay) overlay->AddText(text);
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
  DeveloperGui::SetFontSize(static_cast<float>(FontSize));
  ColouredText::Write(LogText);
  ImGui::End();
}
