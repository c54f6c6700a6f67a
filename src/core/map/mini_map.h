#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"

class GUIMiniMap;
class Image;
class Label;
class ScrollView;
class ToolTips;
class UiGroup;
class UiRect;
class ValueBar;
class WarpTutorial;
enum class QuestObjectiveType : int;

// How many scenes lie between two places of the map; counts both ways.
struct DistanceMap {
  std::string Scene1, Scene2;
  int Distance = 0;
};

// A place on the world map that the player can travel to.
class MapPoint : public Component {
 public:
  Ref<GUIMiniMap> MinimapGUI, GuiMap;  // the same one
  Ref<UiRect> Marker;
  Ref<Image> MarkerImage;
  Color Markerolor;
  std::vector<std::string> HasKeys;  // the items and people to be found here
  Ref<Image> GreenIcon;
  std::string WarpToScene;
  std::vector<std::string> SceneName;  // the scenes this point stands for
  Ref<Object> ButtonCanvarp;
  bool IsAvairable = true, IsCanWarp = false;
  Ref<Object> FlagStay;
  float delayPress = 0;
  Ref<UiRect> MyRect;
  bool IsStayHere = false;
  std::string ID;
  Ref<WarpTutorial> WarpTip;

  void WarpTo();
  bool Has(std::string_view key) const;
  bool isInTime(std::string_view npcKey) const;
  bool IsInScene(std::string_view scene) const;
  bool IsStay(std::string_view sceneName);
  void SetAvailable(bool available);
  void SetMarkerColor(Color color) { Markerolor = color; }
  void ShowMarker(bool on);
  void SizeMarker(float size);

  void frame() override;

 private:
  Routine warping();
};

// The world map: shows where the player is, marks where something can be found, and takes the player to every place
// that was reached before.
class GUIMiniMap : public Component {
 public:
  Ref<ValueBar> MyHPBar;
  Ref<Object> ParrentMap;
  Ref<UiRect> Map;
  Ref<Object> MapImg;
  std::vector<Ref<::MapPoint>> MapPoint;
  Ref<ScrollView> Scroll;
  Ref<UiRect> WarpSelector, Marker;
  Ref<Label> WatchText;
  Ref<WarpTutorial> WarpTip;
  std::vector<DistanceMap> Distances;
  Vec2 moveTo;
  bool HasMarker = false, CanMove = false;
  bool HittedFrame = false;  // the map stands at an edge of its window
  Vec2 SavePosition;
  float lastTimeClosed = 0;

  // Marks every place that offers a key, and shows the nearest of them.
  void FindKey(std::string_view key, QuestObjectiveType type);
  bool MapHasKey(std::string_view map, std::string_view key) const;
  void resetTimeClosed();
  void KnowPlaces();  // the errands ask for them before the map is first opened
  void LoadMap();
  void Open();
  void Close();
  void SaveMyPosition();
  int FindDistanceBetween(std::string_view scene1, std::string_view scene2);
  Ref<::MapPoint> GetMapPoint(std::string_view sceneToGo) const;
  Ref<::MapPoint> GetMyPoint() const;  // where the flag stands
  Ref<::MapPoint> GetStay() const;
  bool IsCanDoQuest(std::string_view scene) const;

  void created() override;
  void enabled() override;
  void frame() override;
  void lateFrame() override;
  void disabled() override;

 private:
  void showOldPlace();
  std::vector<Ref<::MapPoint>> mark(std::string_view key, QuestObjectiveType type);
  Ref<::MapPoint> nearest(const std::vector<Ref<::MapPoint>>& marked, const ::MapPoint& here);
  void brighten(::MapPoint& nearest, std::string_view key) const;

  bool isOpening_ = false;
};

// Zooms the map, by two fingers or by the wheel, and keeps the zoom until the map is opened again.
class ScalingMapByFinger : public Component {
 public:
  Ref<UiRect> Main;    // the map
  Ref<Object> MapObj;  // kept shown
  Ref<UiGroup> Fade;
  float scaleDetal = 1;
  float Duration = 0.5f;  // of the fade-in

  void Plus(float size) { scaleDetal += size; }

  void enabled() override;
  void frame() override;
  void disabled() override;

 private:
  void zoom(float factor, Vec2 around);

  float fingersApart_ = 0, scaleTmp_ = 1;
};

// Says "You are here" instead of a place's own words while the player is there.
class ToolTipMapDisable : public Component {
 public:
  Ref<MapPoint> point;
  Ref<ToolTips> tooltip;
  std::string textTmp, textEngTmp;

  void started() override;
  void frame() override;
};

// The name of a place, in the player's language.
class MapPointName : public Component {
 public:
  Ref<Label> NameText;
  std::string MapKey;

  void frame() override;
};
