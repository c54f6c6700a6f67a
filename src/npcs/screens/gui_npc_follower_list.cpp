#include "npcs/screens/gui_npc_follower_list.h"

#include <algorithm>

#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "core/travel/scene_loader.h"
#include "engine/base/texts.h"
#include "engine/objects/find.h"
#include "engine/ui/controls.h"
#include "hud/player_hud.h"
#include "hud/widgets/gui_tool_tip.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"

DESCRIBE(GUINPCFollower, Component) {
  FIELDS(Icon, Name, Tooltips, BT, Ranks)
  METHODS(Release)
}
DESCRIBE(GUINPCFollowerList, Component) {
  FIELDS(Canvas, FollowerInstance, Room)
  METHODS(UpdateNPCList, OnChanged)
}
DESCRIBE(NPCStayAt, Component) { FIELDS(NPCScene) }

namespace {
int ranksFor(float bonus) {
  if (bonus == 0.1f || bonus == 0.2f) return 1;
  if (bonus == 0.3f || bonus == 0.4f) return 2;
  return bonus == 0.5f ? 3 : 0;
}
}  // namespace

// --- a row

void GUINPCFollower::Setup(NPCCharacter& npc) {
  NPC = npc.object();
  MyNPC = npc;
  SceneStay = NPCFollower::kFollowing;
  if (Icon) Icon->Shown = npc.Icon;
  frame();
}

void GUINPCFollower::frame() {
  if (!MyNPC) return;
  UID = MyNPC->UID;
  SetText(Name, IsEnglish() ? MyNPC->NameENG : MyNPC->Name);
  if (Tooltips) {
    Tooltips->Text = "ปล่อย " + MyNPC->Name;
    Tooltips->TextENG = "Release " + MyNPC->NameENG;
  }
  showRanged(ranksFor(MyNPC->PerformanceAdditive));
}

void GUINPCFollower::showRanged(int level) {
  for (const Ref<Image>& mark : Ranks)
    if (mark) mark->object().Show(level-- > 0);
}

bool GUINPCFollower::CanDrop() const {
  if (!MyNPC || !Quorvel.npcManger || !Quorvel.sceneLoader || !Quorvel.SceneConfig) return false;
  if (Ref<NPCStayAt> mark = Find::First<NPCStayAt>();
      mark && Ext::Has(Texts::Split(mark->NPCScene, ','), MyNPC->NPCKey)) {
    Log::Info("Can <color=yellow>Release</color>");
    return true;
  }
  const int staying = Quorvel.npcManger->CountStaying(Quorvel.sceneLoader->SceneLoaded, Quorvel.sceneLoader->SceneKey);
  if (staying < Quorvel.SceneConfig->MinionDropLimited) return true;
  if (Quorvel.ToolTipObj) Quorvel.ToolTipObj->SetText(Tr("Room is full", "ห้องเต็ม"));
  return false;
}

void GUINPCFollower::Release() {
  if (!CanDrop()) return;
  if (Quorvel.ToolTipObj) Quorvel.ToolTipObj->ResetShow();
  if (Quorvel.SceneConfig->MinionDropLimited <= 0 && !Quorvel.SceneConfig->HasNPC(MyNPC->NPCKey)) return;
  const Vec3 place = NPC->Position();
  if (std::optional<Vec2> ground = Quorvel.FindGround(place.xy() + Vec2(0, 2))) NPC->SetPosition({*ground, place.z});
  SceneStay = Quorvel.sceneLoader->SceneLoaded;
  LeaveHere(*MyNPC);
}

void GUINPCFollower::LeaveHere(NPCCharacter& npc) {
  if (!Quorvel.npcManger || !Quorvel.sceneLoader) return;
  Log::Info("<color=#3dfc03>Release</color> ", npc.Name);
  if (npc.AI) npc.AI->RemoveLeader();
  Quorvel.PlayButtonSound(false, "Release");
  Quorvel.npcManger->RemoveFollowNPCByUID(npc.UID);
  npc.SceneUID = Quorvel.sceneLoader->SceneKey;
  npc.SceneStay = Quorvel.sceneLoader->SceneLoaded;
  if (NPCFollower* record = npc.Record(); record && Quorvel.SceneConfig)
    record->SceneKey = Quorvel.SceneConfig->GetCanSpawnSceneKey();
  npc.object().SendUpward("Release");
  if (Quorvel.HUD) Quorvel.HUD->ReleaseNPC();
  if (Ref<GUINPCFollowerList> panel = GUINPCFollowerList::OfHUD()) panel->OnChanged();
}

// --- the panel

Ref<GUINPCFollowerList> GUINPCFollowerList::OfHUD() { return Quorvel.HUD ? Quorvel.HUD->NPCLists : nullptr; }

void GUINPCFollowerList::frame() {
  const Ref<NPCManager> all = Quorvel.npcManger;
  if (!all) return;
  const int count = all->GetFollowCount();
  if (std::exchange(Quorvel.RefreshNPCList, false) || count != countTmp) UpdateNPCList();
  countTmp = count;
  all->FollowingCount = static_cast<int>(GUIFollwer.size());
}

void GUINPCFollowerList::UpdateNPCList() {
  ClearAllGUI();
  DrawList();
  OnChanged();
}

void GUINPCFollowerList::ClearAllGUI() {
  for (const Ref<GUINPCFollower>& row : std::exchange(GUIFollwer, {}))
    if (row) row->object().Destroy();
  GUINPCFollowers.clear();
}

void GUINPCFollowerList::DrawList() {
  if (!Quorvel.npcManger || !Canvas || !FollowerInstance) return;
  for (const NPCFollower& record : Quorvel.npcManger->FollowerList) {
    const Ref<NPCCharacter> npc = record.IsFollowing() ? NPCManager::FindSceneNPCbyNPCUID(record.UID) : nullptr;
    const Ref<Object> row = npc ? Object::Copy(FollowerInstance->object(), Canvas) : nullptr;
    if (!row) continue;
    GUIFollwer.push_back(row->Get<GUINPCFollower>());
    GUIFollwer.back()->Setup(*npc);
    GUINPCFollowers.push_back(row->Need<UiRect>());
  }
}

void GUINPCFollowerList::OnChanged() {
  if (!Quorvel.npcManger) return;
  for (const NPCFollower& record : Quorvel.npcManger->FollowerList)
    if (!record.IsFollowing()) ClearGUI(record.UID);
  float x = 0;
  for (const Ref<UiRect>& row : GUINPCFollowers) {
    if (!row) continue;
    const float scale = std::min(1.0f, Room / (static_cast<float>(GUINPCFollowers.size()) * (row->Width() + 2)));
    row->object().SetScale(scale);
    row->At = {x, 0};
    x -= (row->Width() + 2) * scale;
  }
}

void GUINPCFollowerList::ClearGUI(std::string_view uid) {
  while (Ref<GUINPCFollower> row = GetGUIFollowerByUID(uid)) {
    std::erase(GUINPCFollowers, row->Get<UiRect>());
    std::erase(GUIFollwer, row);
    row->object().Destroy();
  }
}

Ref<GUINPCFollower> GUINPCFollowerList::GetGUIFollowerByUID(std::string_view uid) const {
  const auto found = std::ranges::find_if(GUIFollwer, [&](const auto& row) { return row && row->UID == uid; });
  return found == GUIFollwer.end() ? nullptr : *found;
}

bool GUINPCFollowerList::HasNPCInScene(std::string_view uid) {
  return NPCManager::FindSceneNPCbyNPCUID(uid) != nullptr;
}

bool GUINPCFollowerList::IsFollowed(std::string_view uid) {
  return Quorvel.npcManger && Quorvel.npcManger->FindFollowNPCByUID(uid);
}

void GUINPCFollowerList::enableTrigger(bool, std::string_view uid) {
  Log::Info("Enable Trigger");
  if (!uid.empty() && HasNPCInScene(uid)) Log::Info("Enable Trigger");
}
