#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

class Button;
class Image;
class Label;
class NPCCharacter;
class ToolTips;
class UiRect;

// One who follows the player, as a button: a press leaves it in this scene, when there is room.
class GUINPCFollower : public Component {
 public:
  Ref<Object> NPC;
  Ref<NPCCharacter> MyNPC;
  std::string UID, SceneStay;
  Ref<Image> Icon;
  Ref<Label> Name;
  Ref<ToolTips> Tooltips;
  Ref<Button> BT;
  std::vector<Ref<Image>> Ranks;  // of a chef's bonus

  void Setup(NPCCharacter& npc);
  void Release();
  bool CanDrop() const;
  void showRanged(int level);

  // Makes a follower one who stays in this part of this scene.
  static void LeaveHere(NPCCharacter& npc);

  void frame() override;
};

// The followers who are here, at the edge of the screen.
class GUINPCFollowerList : public Component {
 public:
  Ref<Object> Canvas;
  float Room = 370;  // for all rows side by side; many shrink to fit
  Ref<GUINPCFollower> FollowerInstance;
  std::vector<Ref<GUINPCFollower>> GUIFollwer;
  std::vector<Ref<UiRect>> GUINPCFollowers;  // the same rows

  static Ref<GUINPCFollowerList> OfHUD();

  void UpdateNPCList();
  void OnChanged();
  void DrawList();
  void ClearAllGUI();
  void ClearGUI(std::string_view uid);
  Ref<GUINPCFollower> GetGUIFollowerByUID(std::string_view uid) const;
  static bool HasNPCInScene(std::string_view uid);
  static bool IsFollowed(std::string_view uid);
  static void enableTrigger(bool show, std::string_view uid);

  void frame() override;

 private:
  int countTmp = 0;
};

// Marks a scene as one where these may always be left.
class NPCStayAt : public Component {
 public:
  std::string NPCScene;  // keys between ","
};
