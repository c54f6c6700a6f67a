#include "core/map/mini_map.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/ext/ext.h"
#include "core/ext/waiting.h"
#include "core/game_data.h"
#include "core/map/root_nodes.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/data/scenes.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_place.h"
#include "hud/player_hud.h"
#include "hud/widgets/gui_tool_tip.h"
#include "hud/widgets/value_bar.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/quest_records.h"
#include "quests/tutorials/warp_tutorial.h"
#include "world/placed/object_placed_manager.h"

DESCRIBE(MapPoint, Component) {
  FIELDS(MarkerImage, HasKeys, GreenIcon, WarpToScene, SceneName, ButtonCanvarp, IsAvairable, FlagStay, MyRect, ID)
  METHODS(WarpTo)
}
DESCRIBE(GUIMiniMap, Component) {
  FIELDS(MyHPBar, ParrentMap, Map, MapImg, MapPoint, Scroll, WarpSelector, Marker, WatchText, WarpTip)
  METHODS(Open, Close, LoadMap, resetTimeClosed)
}
DESCRIBE(ScalingMapByFinger, Component) {
  FIELDS(Main, MapObj, Fade, Duration)
  METHODS(Plus)
}
DESCRIBE(ToolTipMapDisable, Component) { FIELDS(point, tooltip) }
DESCRIBE(MapPointName, Component) { FIELDS(NameText, MapKey) }

// --- the map

void GUIMiniMap::created() { KnowPlaces(); }

void GUIMiniMap::KnowPlaces() {
  if (MapPoint.empty()) MapPoint = object().GetAllBelow<::MapPoint>();
  for (const Ref<::MapPoint>& point : MapPoint) {
    point->MinimapGUI = point->GuiMap = *this;
    point->WarpTip = WarpTip;
  }
}

void GUIMiniMap::enabled() {
  Quorvel.PauseSider = PauseSide::Left;
  LoadMap();
  if (WarpTip && Clock::Now() - static_cast<double>(lastTimeClosed) >= 0.1) WarpTip->OnEnableMap();
  if (ParrentMap) ParrentMap->SetScale(1);
  isOpening_ = true;
  if (WarpSelector) WarpSelector->object().Hide();

  // Keys go out from where the player is.
  if (const Ref<::MapPoint> here = GetMyPoint(); here && here->ButtonCanvarp)
    KeyFocus::Lead(here->ButtonCanvarp->Get<Control>());
}

void GUIMiniMap::disabled() {
  SaveMyPosition();
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
  lastTimeClosed = static_cast<float>(Clock::Now());
}

// What it showed last, as long as the player's flag is in that; else where the player is.
void GUIMiniMap::showOldPlace() {
  constexpr float kEdge = 64;
  const Ref<UiRect> content = ParrentMap ? ParrentMap->Get<UiRect>() : nullptr;
  if (!content) return;
  const float zoom = ParrentMap->Scale().x;
  content->At = SavePosition;
  const Ref<::MapPoint> here = GetMyPoint();
  if (!here || !here->MyRect || !ParrentMap->Parent()) return;
  const Vec2 flag = SavePosition + zoom * here->MyRect->At, seen = UiPlaces::SizeOf(*ParrentMap->Parent()) / 2;
  const bool isSeen = std::abs(flag.x) < seen.x - kEdge && std::abs(flag.y) < seen.y - kEdge;
  if (SavePosition == Vec2() || !isSeen) content->At = -zoom * here->MyRect->At;
}

void GUIMiniMap::resetTimeClosed() {
  lastTimeClosed = 0;
  if (WarpTip) WarpTip->DirectlyClose = false;
}

void GUIMiniMap::Open() {
  Quorvel.PlayButtonSound(false, "Open");
  object().Show();
}
void GUIMiniMap::Close() {
  object().Hide();
  Quorvel.PlayButtonSound(false, "Close");
}

void GUIMiniMap::SaveMyPosition() {
  if (Ref<UiRect> content = ParrentMap ? ParrentMap->Get<UiRect>() : nullptr) SavePosition = content->At;
}

static std::string whereThePlayerIs() {
  return Quorvel.sceneLoader ? Quorvel.sceneLoader->OutsideOf(Scenes::Current()) : Scenes::Current();
}

// Empty for all who don't live with the player: the map itself knows where to find those.
static std::string whereACompanionIs(std::string_view key) {
  if (!Quorvel.npcManger || !Quorvel.objectManager) return "";
  const auto isMeant = [&](const NPCFollower& one) {
    return one.NPCKey == key && !one.CanFarm && !NPCManager::IsBoughtDog(one);
  };
  const auto one = std::ranges::find_if(Quorvel.npcManger->FollowerList, isMeant);
  if (one == Quorvel.npcManger->FollowerList.end()) return "";
  if (one->IsFollowing()) return whereThePlayerIs();
  const std::vector<ObjectPlacedSaved>& placed = Quorvel.objectManager->Objects;  // the tent that it stays in, perhaps
  const auto tent = std::ranges::find(placed, one->SceneKey, &ObjectPlacedSaved::Key);
  return tent == placed.end() ? one->SceneStay : tent->Scene;
}

void GUIMiniMap::LoadMap() {
  const Ref<PlayerManager> player = Quorvel.playerManager;
  const std::string here = whereThePlayerIs();
  for (const Ref<::MapPoint>& point : MapPoint) {
    if (Marker && !point->Marker)
      if (Ref<Object> made = Object::Copy(Marker->object(), point->object())) {
        made->ToBack();  // under the place's name
        point->Marker = made->Get<UiRect>();
      }
    point->IsStay(here);
    const bool isReached =
        Quorvel.IsTraveller ||
        (player && std::ranges::any_of(point->SceneName, [&](const auto& scene) { return player->IsReached(scene); }));
    if (!point->SceneName.empty()) Show(point->ButtonCanvarp, isReached);
    point->ShowMarker(false);
  }
}

static bool isAtEnd(float share) { return share < 0.01f || share > 0.99f; }

void GUIMiniMap::frame() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (MyHPBar && player) MyHPBar->SetBar(player->HealthPoint, player->HealthPointMax);
  if (std::exchange(isOpening_, false)) showOldPlace();
  if (Scroll) HittedFrame = isAtEnd(Scroll->Position().x) || isAtEnd(Scroll->Position().y);
  if (Map && std::exchange(CanMove, false)) Map->At = moveTo * Map->object().Scale().x;
  if (Quorvel.timer) SetText(WatchText, Quorvel.timer->WorldDate.Clock());
}

void GUIMiniMap::lateFrame() {
  HasMarker = std::ranges::any_of(MapPoint, [](const auto& p) { return p->Marker && p->Marker->object().IsShown(); });
}

// --- where something is to be found

Ref<MapPoint> GUIMiniMap::GetMapPoint(std::string_view sceneToGo) const {
  const auto found = std::ranges::find_if(MapPoint, [&](const auto& point) { return point->WarpToScene == sceneToGo; });
  return found == MapPoint.end() ? nullptr : *found;
}

Ref<MapPoint> GUIMiniMap::GetMyPoint() const {
  const auto found = std::ranges::find_if(MapPoint, [](const auto& point) { return IsShown(point->FlagStay); });
  return found == MapPoint.end() ? nullptr : *found;
}

Ref<MapPoint> GUIMiniMap::GetStay() const { return GetMapPoint(Quorvel.SceneName()); }

bool GUIMiniMap::IsCanDoQuest(std::string_view scene) const {
  return std::ranges::any_of(MapPoint, [&](const auto& point) {
    return point->IsInScene(scene) && point->Marker && point->Marker->object().IsShown();
  });
}

bool GUIMiniMap::MapHasKey(std::string_view map, std::string_view key) const {
  return std::ranges::any_of(MapPoint, [&](const auto& point) { return point->WarpToScene == map && point->Has(key); });
}

int GUIMiniMap::FindDistanceBetween(std::string_view scene1, std::string_view scene2) {
  if (scene1 == scene2 || !Quorvel.sceneLoader || !Quorvel.sceneLoader->MapRoot) return 0;
  for (const DistanceMap& known : Distances)
    if ((known.Scene1 == scene1 && known.Scene2 == scene2) || (known.Scene1 == scene2 && known.Scene2 == scene1))
      return known.Distance;
  const int distance = Quorvel.sceneLoader->MapRoot->FindDistanceBetween(scene1, scene2);
  Distances.push_back({std::string(scene1), std::string(scene2), distance});
  return distance;
}

void GUIMiniMap::FindKey(std::string_view key, QuestObjectiveType type) {
  constexpr float kLarge = 200, kSmall = 130;
  const std::vector<Ref<::MapPoint>> marked = mark(key, type);
  const Ref<::MapPoint> here = GetMyPoint();
  if (!here || marked.empty()) return;
  for (const Ref<::MapPoint>& point : marked) {
    point->SizeMarker(kSmall);
    if (!Quorvel.IsNPC(key)) point->SetAvailable(false);
  }
  const Ref<::MapPoint> best = nearest(marked, *here);
  best->SizeMarker(kLarge);
  if (!Quorvel.IsNPC(key)) brighten(*best, key);
  if (Ref<UiRect> place = best->Get<UiRect>()) moveTo = -1 * place->At;
  CanMove = true;
}

std::vector<Ref<MapPoint>> GUIMiniMap::mark(std::string_view key, QuestObjectiveType type) {
  std::vector<Ref<::MapPoint>> marked;
  const std::string stay = whereACompanionIs(key);
  const bool isCompany = std::ranges::any_of(MapPoint, [&](const auto& point) { return point->IsInScene(stay); });
  for (const Ref<::MapPoint>& point : MapPoint) {
    point->ShowMarker(false);
    if (key.empty() || type > QuestObjectiveType::Wait) continue;
    const bool isPlace = type == QuestObjectiveType::Reached && point->IsInScene(key);
    if (!(isCompany ? point->IsInScene(stay) : point->Has(key)) && !isPlace) continue;
    // Who is away is marked all the same, but pale.
    if (Quorvel.IsNPC(key)) point->SetAvailable(isCompany || point->isInTime(key));
    point->ShowMarker(true);
    marked.push_back(point);
  }
  return marked;
}

Ref<MapPoint> GUIMiniMap::nearest(const std::vector<Ref<::MapPoint>>& marked, const ::MapPoint& here) {
  return *std::ranges::min_element(
      marked, {}, [&](const auto& point) { return FindDistanceBetween(here.WarpToScene, point->WarpToScene); });
}

// A thing that somebody sells is only there while its seller is.
void GUIMiniMap::brighten(::MapPoint& nearest, std::string_view key) const {
  if (!Quorvel.npcManger) return;
  const std::string seller = Quorvel.npcManger->IsWhoSellingThings(key);
  if (!seller.empty()) Log::Info("<color=yellow>", seller, "</color> sell <color=yellow>", key, "</color>");
  const bool isAlwaysThere = seller.empty() || key == "FISH" || key == "FISH2";
  if (isAlwaysThere || (Quorvel.npcManger->IsNPCInTime(seller) && nearest.isInTime(seller))) nearest.SetAvailable(true);
}

// --- its places

bool MapPoint::IsInScene(std::string_view scene) const { return Ext::Has(SceneName, scene); }

bool MapPoint::Has(std::string_view key) const { return Ext::Has(HasKeys, key); }

bool MapPoint::isInTime(std::string_view npcKey) const {
  if (!Quorvel.npcManger || !Quorvel.timer) return true;
  const float hour = Quorvel.timer->WorldDate.deltaHour;
  for (const NPCOnTime& row : Quorvel.npcManger->NpcOnTime)
    if (row.Key == npcKey && row.Scene == WarpToScene) {
      const bool isThere = row.Start <= hour && hour <= row.End;
      Log::Info("<color=green>", hour, "</color> >= <color=yellow>", row.Start, "</color> && <color=green>", hour,
                "</color> <= <color=yellow>", row.End, "</color> ");
      Log::Info("<color=yellow>", npcKey,
                isThere ? "</color> Is In Time" : "</color> Is <color=red>Not</color> In Time");
      return isThere;
    }
  return true;
}

bool MapPoint::IsStay(std::string_view sceneName) {
  const bool isHere = IsInScene(sceneName);
  if (Ref<Button> button = ButtonCanvarp ? ButtonCanvarp->Get<Button>() : nullptr)
    button->Usable = !isHere && IsAvairable;
  Show(FlagStay, isHere);
  return isHere;
}

void MapPoint::SetAvailable(bool available) { Markerolor = Colors::White.WithAlpha(available ? 1 : 0.3f); }
void MapPoint::ShowMarker(bool on) {
  if (Marker) Marker->object().Show(on);
}
void MapPoint::SizeMarker(float size) {
  if (Marker) Marker->Size = {size, size};
}

void MapPoint::frame() {
  if (!MarkerImage && Marker) MarkerImage = Marker->Get<Image>();
  if (MarkerImage) MarkerImage->Tint = Markerolor;
  IsStayHere = IsShown(FlagStay);
  IsCanWarp = IsShown(ButtonCanvarp);
  if (delayPress > 0) delayPress -= Clock::FrameTime();
  if (Quorvel.IsTraveller) IsAvairable = true;
  if (Ref<Image> image = ButtonCanvarp ? ButtonCanvarp->Get<Image>() : nullptr) image->Tint.a = IsAvairable ? 1 : 0.2f;
}

void MapPoint::WarpTo() {
  if (WarpTip) WarpTip->IKnowThat();
  if (delayPress > 0) return;
  if (Quorvel.gameData) Quorvel.gameData->VarTransport += 1;
  Quorvel.PlayButtonSound(false, "WarpTo");
  delayPress = 1;
  if (MinimapGUI) MinimapGUI->SaveMyPosition();
  if (!IsAvairable || !Quorvel.playerManager) return;
  object().SendUpward("StartWarp");
  // The map closes on the way: the journey must outlive it.
  Quorvel.playerManager->Run(warping());
}

Routine MapPoint::warping() {
  const std::string scene = WarpToScene;
  Waiting waiting("map");
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (player) player->Immortal = true;
  Quorvel.playerManager->Teleport(scene, 0, "minimap");
  co_await Until([&] { return Scenes::Current() == scene || !Quorvel.playerManager->IsTravelling(); });
  co_await Until([] { return Quorvel.IsPlayerLoaded(); });
  if (player) player->Immortal = false;  // it went nowhere
}

// --- its zoom

void ScalingMapByFinger::enabled() {
  fingersApart_ = 0;
  if (Fade) Fade->Alpha = 0;
  if (Main) Main->object().SetScale(scaleTmp_);
}

void ScalingMapByFinger::disabled() {
  if (Main) scaleTmp_ = Main->object().Scale().x;
}

void ScalingMapByFinger::frame() {
  if (Fade) Fade->Alpha = std::min(1.0f, Fade->Alpha + Clock::RealFrameTime() / std::max(Duration, 0.01f));
  if (!Main) return;
  Show(MapObj);
  if (const std::vector<Vec2> fingers = Interface::FingersOn(object()); fingers.size() >= 2) {
    const float apart = std::max(1.0f, Distance(fingers[0], fingers[1]));
    if (fingersApart_ > 0) zoom(apart / fingersApart_, (fingers[0] + fingers[1]) * 0.5f);
    fingersApart_ = apart;
  } else {
    fingersApart_ = 0;
  }
  if (const float wheel = Input::Wheel(); wheel != 0 && Interface::IsUnderPointer(object()))
    zoom(1 + 0.1f * wheel / Main->object().Scale().x, Input::Pointer());
  constexpr float kLeast = 0.5f, kMost = 2;
  const float scale = Main->object().Scale().x;  // beyond its range it springs back
  Main->object().SetScale(Lerp(scale, std::clamp(scale, kLeast, kMost), 0.5f));
}

// What lies under the fingers stays there.
void ScalingMapByFinger::zoom(float factor, Vec2 around) {
  const Object::Matrix toScreen = UiPlaces::OnScreen(object()).matrix;
  if (toScreen.Determinant() == 0) return;
  const float before = Main->object().Scale().x, after = std::max(before * factor, 0.1f);
  const Vec2 point = toScreen.Inverse().Apply(around);
  Main->At = point + (Main->At - point) * (after / before);
  Main->object().SetScale(after);
}

// --- its texts

void ToolTipMapDisable::started() {
  if (!tooltip) return;
  textTmp = tooltip->Text;
  textEngTmp = tooltip->TextENG;
}
void ToolTipMapDisable::frame() {
  if (!tooltip || !point) return;
  const bool isHere = IsShown(point->FlagStay);
  tooltip->Text = isHere ? "คุณอยู่จุดนี้" : textTmp;
  tooltip->TextENG = isHere ? "You are here" : textEngTmp;
  tooltip->AnswersTaps = isHere;  // the button beside it does nothing then
}

void MapPointName::frame() { SetText(NameText, Quorvel.GetLevelName(MapKey)); }
