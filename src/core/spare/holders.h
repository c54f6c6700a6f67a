#pragma once
#include <string>
#include <vector>

#include "core/travel/player_manager.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

class Image;
class Label;
class PlayerHUD;
class PolygonCollider;

// The outline from which a flat shape would be drawn.
class PolygonMesh2D : public Component {
 public:
  Ref<PolygonCollider> polygon;
  int pathIndex = 0;
  float zPosition = 0;

  void started() override;
};

// The labels of a page that tells the keys.
class BindingController : public Component {
 public:
  Ref<Label> UpKey, DownKey, LeftKey, RightKey, Shortcut1, Shortcut2, Shortcut3, Shortcut4, Shortcut5, AttackText,
      InventoryText, QuestText, RelationText, CraftText, MapText, RecentlyText, ReloadText, AcceptText;
  int settingKeyType = 0;
};

// Marks the object that looks after chosen keys.
class InputSaveManager : public Component {};

// Names a way of drawing.
class RPSet : public Component {
 public:
  std::string RP;
};

// A link to the game's screen.
class Carrier : public Component {
 public:
  Ref<PlayerHUD> Hud;
};

// How the world is blurred behind a panel.
class ApplyBlurBG : public Component {
 public:
  bool IgnoreCanvas = true;
  Ref<Image> Blur, GrayFade, Tile;
  Picture SSTexture;
  int MipMapBias = 4;
  std::string Fillter = "Bilinear";
};

// The glow around a figure of the highest level.
class MaxLevelShowFX : public Component {
 public:
  Ref<Object> PlayerPreview, MaxLevelFX;
};
struct WarpingPossiblePoint {
  std::string PreviousScene;
  std::vector<DoorKey> Doors;
};

// A table of the doors that lead out of each scene. It outlives scenes.
class PossibleScene : public Component {
 public:
  std::vector<WarpingPossiblePoint> Warps;

  void created() override { object().SetLasting(); }
};
