#pragma once
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"

class GUIInvester;
class Image;
class Label;
class UiRect;
struct Investor;

// A sector's row in the list: its name, the bet on it, and how the last one ended.
class GUIInvestingInstance : public Component {
 public:
  Ref<Image> Icon, IconUp, IconDown;
  Ref<Label> TextName, PriceText;
  Ref<Object> State, MoneyIcon, WinFX, LoseFX;
  Ref<GUIInvester> Main;
  int32_t LookingIndex = 0;

  void OpenGraph();
  void CloseGraph();
  void Win() { flash(WinFX); }
  void Lose() { flash(LoseFX); }
  void resetState();
  void UpdateState(const Investor& inv);

  void frame() override;

 private:
  void flash(const Ref<Object>& effect);

  bool setted = false;
  float timeTmp = 0;  // until the effect ends
};

enum class CandleDirection { Up = 0, Down = 1, Same = 2 };

// One day on the chart. Its body and both wicks begin at the price of opening.
class InvestCandle : public Component {
 public:
  Ref<Image> Body, Centre1, Centre2;  // the wicks: upper and lower
  CandleDirection Direction = CandleDirection::Same;
  Ref<UiRect> SelfTransform;
  float VarOpen = 0, VarClose = 0, VarH = 0, VarL = 0;
  Ref<Label> HText, LText, OpenText, CloseText;
  Ref<UiRect> HPoint, LPoint, OpenPoint, ClosePoint;  // where those stand

  void SetupVal(float open, float close, float h, float l);

  void frame() override;
};

// A line of pictures through points of the interface.
class UILineRenderer : public Component {
 public:
  struct LineObject {
    Ref<Image> Obj;  // from here to the next point; the last has none
    Vec2 Point;
  };

  Color LineColor;
  Ref<Image> DrawLine;  // template of a piece, with its pivot at the bottom
  bool IsLoop = false;
  Ref<UiRect> Rect;
  float Size = 1;
  std::vector<LineObject> lines;

  void SetPoint(const std::vector<Vec2>& points, Color color);
  void ClearPoint();

  void frame() override;
};

// The page with a sector's chart. A price point is one unit high.
class GUIInvesterGraphLoader : public Component {
 public:
  Ref<InvestCandle> CandleObj;
  Ref<UiRect> Canvas;
  Ref<UILineRenderer> line;

  const Investor* Looking() const;
  void Open(GUIInvester& market, int32_t sector);
  void Close() { object().Hide(); }
  void AddGraph();
  void ClearCanvas();

  void enabled() override { AddGraph(); }

 private:
  Ref<GUIInvester> market_;
  int32_t sector_ = -1;
};

// The open bet: how much, which way, for what share.
class GUIAllIn : public Component {
 public:
  Ref<Label> PriceText, PercentText;
  Ref<Object> IconUp, IconDown;
  int32_t Price = 0;
  float Percent = 0;
  bool Up = false;

  void SetAllIn(int32_t price, bool up, float percent);
  void Close() { object().Hide(); }

  void frame() override;
};
