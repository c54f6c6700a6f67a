#include "skills/jobs/merchant/investing/invest_widgets.h"

#include "engine/base/log.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "engine/ui/rows.h"
#include "engine/ui/ui_rect.h"
#include "skills/jobs/merchant/investing/gui_invester.h"

DESCRIBE(GUIInvestingInstance, Component) {
  FIELDS(Icon, IconUp, IconDown, TextName, PriceText, State, MoneyIcon, WinFX, LoseFX)
  METHODS(OpenGraph, CloseGraph)
}
DESCRIBE(InvestCandle, Component) {
  FIELDS(Body, Centre1, Centre2, SelfTransform, HText, LText, OpenText, CloseText, HPoint, LPoint, OpenPoint,
         ClosePoint)
}
DESCRIBE(UILineRenderer, Component) { FIELDS(LineColor, DrawLine, IsLoop, Rect, Size) }
DESCRIBE(GUIInvesterGraphLoader, Component) {
  FIELDS(CandleObj, Canvas, line)
  METHODS(Close)
}
DESCRIBE(GUIAllIn, Component) { FIELDS(PriceText, PercentText, IconUp, IconDown) }

// --- a row

void GUIInvestingInstance::OpenGraph() {
  if (Main) Main->LookGraph(LookingIndex);
}
void GUIInvestingInstance::CloseGraph() {
  if (Main) Main->CloseGraph();
}

void GUIInvestingInstance::flash(const Ref<Object>& effect) {
  timeTmp = 10;
  setted = true;
  Show(effect);
}

void GUIInvestingInstance::resetState() {
  timeTmp = 0;
  setted = false;
  Show(WinFX, false);
  Show(LoseFX, false);
}

void GUIInvestingInstance::frame() {
  Show(MoneyIcon, PriceText && !PriceText->Text.empty());
  if (setted && timeTmp <= 0) resetState();
  if (setted) timeTmp -= Clock::FrameTime();
  const Investor* const inv = Main ? Main->Sector(LookingIndex) : nullptr;
  if (!inv) return;
  SetText(TextName, inv->ShownName());
  if (Icon) Icon->Shown = inv->Icon;
  UpdateState(*inv);
}

void GUIInvestingInstance::UpdateState(const Investor& inv) {
  SetText(PriceText, Numbers::Grouped(inv.Price));
  if (inv.State < Investor::kNone || inv.State > Investor::kDown) return;
  Show(State, inv.State != Investor::kNone);
  if (IconUp) IconUp->object().Show(inv.State == Investor::kUp);
  if (IconDown) IconDown->object().Show(inv.State == Investor::kDown);
}

// --- a candle

static void raise(const Ref<Image>& part, float height, Color colour) {
  if (!part) return;
  part->Tint = colour;
  if (const Ref<UiRect> rect = part->Get<UiRect>()) rect->SetHeight(height);
}

static void writeAt(const Ref<Label>& text, float value, const Ref<UiRect>& marker) {
  SetText(text, Str(value));
  const Ref<UiRect> rect = text ? text->Get<UiRect>() : nullptr;
  if (!rect || !marker || rect->CanvasBox().size.x <= 0) return;
  const float parentsUnit = rect->CanvasBox().size.x / (rect->Width() * rect->object().Scale().x);
  rect->At += (marker->CanvasBox().Center() - rect->CanvasBox().Center()) / parentsUnit;
}

void InvestCandle::SetupVal(float open, float close, float h, float l) {
  constexpr struct {
    Color colour;
    float pivot;
  } kLooks[] = {{{0x3E / 255.f, 0xAA / 255.f, 0x4E / 255.f}, 0},
                {{0xE8 / 255.f, 0x4A / 255.f, 0x3F / 255.f}, 1},
                {Colors::Grey, 0.5f}};

  Direction = close > open ? CandleDirection::Up : close < open ? CandleDirection::Down : CandleDirection::Same;
  const auto& look = kLooks[static_cast<int>(Direction)];
  if (SelfTransform) SelfTransform->At.y = open;
  if (const Ref<UiRect> rect = Body ? Body->Get<UiRect>() : nullptr) rect->Pivot = {0.5f, look.pivot};
  raise(Body, Direction == CandleDirection::Same ? 2 : std::abs(close - open), look.colour);
  raise(Centre1, h > close ? std::abs(h - open) : 0, look.colour);
  raise(Centre2, l < close ? std::abs(open - l) : 0, look.colour);
}

void InvestCandle::frame() {
  SetupVal(VarOpen, VarClose, VarH, VarL);
  writeAt(HText, VarH, HPoint);
  writeAt(LText, VarL, LPoint);
  writeAt(OpenText, VarOpen, OpenPoint);
  writeAt(CloseText, VarClose, ClosePoint);
}

// --- a line

void UILineRenderer::SetPoint(const std::vector<Vec2>& points, Color color) {
  LineColor = color;
  if (Rect) Rect->At = {};
  for (size_t i = 0; i < points.size(); i++) {
    const Ref<Image> piece = i + 1 < points.size() ? Rows::Add(Ref<Object>(&object()), DrawLine) : nullptr;
    if (piece) piece->Tint = LineColor;
    lines.push_back({piece, points[i]});
  }
  frame();
}

void UILineRenderer::frame() {
  for (size_t i = 0; i + 1 < lines.size(); i++) {
    const Ref<UiRect> piece = lines[i].Obj ? lines[i].Obj->Get<UiRect>() : nullptr;
    if (!piece) continue;
    const Vec2 way = lines[i + 1].Point - lines[i].Point;
    piece->At = lines[i].Point;
    piece->Size = {Size, way.Length()};
    piece->object().SetLocalRotation(std::atan2(-way.x, way.y) * kDegrees);
  }
}

void UILineRenderer::ClearPoint() {
  for (const LineObject& entry : std::exchange(lines, {}))
    if (entry.Obj) entry.Obj->object().Destroy();
}

// --- the chart

const Investor* GUIInvesterGraphLoader::Looking() const { return market_ ? market_->Sector(sector_) : nullptr; }

void GUIInvesterGraphLoader::Open(GUIInvester& market, int32_t sector) {
  market_ = &market;
  sector_ = sector;
  if (object().IsShown()) return AddGraph();
  object().Show();
}

void GUIInvesterGraphLoader::ClearCanvas() {
  if (Canvas) Rows::Clear(&Canvas->object());
}

void GUIInvesterGraphLoader::AddGraph() {
  constexpr float kFirst = 5, kApart = 20;
  if (!Looking()) return;
  line = {};
  ClearCanvas();
  if (!Canvas || !CandleObj) return;
  float width = 0;
  for (const CandlePoint& point : Looking()->Points) {
    const Ref<InvestCandle> candle = Rows::Add(Ref<Object>(&Canvas->object()), CandleObj);
    if (!candle) return;
    candle->object().Need<UiRect>()->At = {kFirst + width, 0};
    candle->VarOpen = point.Open;
    candle->VarClose = point.Close;
    candle->VarH = point.H;
    candle->VarL = point.L;
    width += kApart;
  }
  Canvas->SetWidth(width);
}

// --- the bet

void GUIAllIn::SetAllIn(int32_t price, bool up, float percent) {
  Log::Info("<color=yellow>Invested!</color>");
  Price = price;
  Up = up;
  Percent = percent;
  object().Show();
}

void GUIAllIn::frame() {
  SetText(PriceText, Numbers::Grouped(Price));
  SetText(PercentText, Str(Numbers::ToInt(Percent * 100), "%"));
  Show(IconUp, Up);
  Show(IconDown, !Up);
}
