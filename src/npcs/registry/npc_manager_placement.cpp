#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "hud/player_hud.h"
#include "npcs/character/brides.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"

// When a place comes back and after each sleep, the figures of those who have a record are taken away, and the ones who
// belong here are made anew beside the player.

namespace {
bool isTent(std::string_view scene) { return scene == "tent" || scene == "newtent"; }
bool isHouse(std::string_view scene) { return scene == "myhouse" || scene == "myhousebuild"; }

// Also those whom their hours hide just now: they would come back as doubles.
void removeFiguresOf(const std::vector<NPCFollower>& records, const auto& test) {
  if (records.empty()) return;
  for (const Ref<NPCCharacter>& npc : Find::AllWithHidden<NPCCharacter>()) {
    const bool hasKin = Quorvel.npcManger->npcMustMultiple(npc->NPCKey);  // then only the record's own figure goes
    const auto isHis = [&](const NPCFollower& record) {
      return record.NPCKey == npc->NPCKey && (!hasKin || record.UID == npc->UID) && test(record);
    };
    if (!npc->IsProp && std::ranges::any_of(records, isHis)) npc->object().Destroy();
  }
}

// Side by side on both hands of the player, as far as the ground goes on and no wall is in the way.
std::vector<Vec2> spotsAround(Vec2 feet) {
  constexpr float kApart = 1;
  constexpr int kASide = 4;
  std::vector<Vec2> spots;
  for (float side : {-1.0f, 1.0f})
    for (int n = 1; n <= kASide; ++n) {
      const Vec2 last = n == 1 ? feet : spots.back();
      const std::optional<Vec2> ground = Quorvel.FindGround(last + Vec2(side * kApart, 2));
      if (!ground || std::abs(ground->y - last.y) > kApart) break;
      if (Physics::Ray(last + Vec2(0, kApart), {side, 0}, 1.5f * kApart, kGround)) break;
      spots.push_back(*ground);
    }
  std::ranges::stable_sort(spots, {}, [&](Vec2 spot) { return std::round(std::abs(spot.x - feet.x)); });
  return spots.empty() ? std::vector{feet} : spots;
}
}  // namespace

void NPCManager::LoadNPCToScene(bool nextDay) {
  placing_.Stop();
  placing_ = Run(placingAnew(nextDay));
}

Routine NPCManager::placingAnew(bool nextDay) {
  clearNPCfollowing();
  co_await Seconds(1.2f);
  ClearNPCFollowingInScene();
  co_await Seconds(0.4f);
  co_await PlaceFollowers(nextDay);
}

bool NPCManager::IsSpawnedNPC() const { return Quorvel.IsBack(RestoreStep::Company) && !placing_.IsRunning(); }

void NPCManager::ClearNPCFollowingInScene() {
  removeFiguresOf(FollowerList, [](const NPCFollower&) { return true; });
}

void NPCManager::clearNPCfollowing() {
  removeFiguresOf(FollowerList, [](const NPCFollower& record) {
    return !record.IsFollowing() && record.SceneStay != Scenes::Current();
  });
}

// An unwed bride goes home for the night, unless she is camping; a spouse who lives here joins the waking player.
void NPCManager::settleBridesForTheNight(bool sleepy) {
  if (!sleepy && !IsNight()) return;
  if (sleepy && !FollowerList.empty()) {
    Quorvel.ClearOption();
    if (Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
  }
  const std::string scene = Scenes::Current();
  std::vector<std::string> goingHome;
  for (const NPCFollower& record : FollowerList) {
    const Bride* bride = Bride::Of(record.NPCKey);
    if (!bride) continue;
    const bool inTent = isTent(record.IsFollowing() ? scene : record.SceneStay);
    if (!bride->IsWed()) {
      if (!inTent && (sleepy || !IsFollowing(bride->Key))) goingHome.push_back(record.NPCKey);
    } else if (sleepy && isHouse(scene) && record.SceneKey == scene) {
      SetStay(bride->Key, NPCFollower::kFollowing, "");
    }
  }
  for (const std::string& key : goingHome) RemoveFollowNPCByNPCKey(key);
}

// A large herd comes in over some frames.
Routine NPCManager::PlaceFollowers(bool nextDay) {
  constexpr size_t kFiguresAFrame = 10;
  settleBridesForTheNight(nextDay || Quorvel.Sleeping);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) co_return;
  const Vec2 beside = player->object().Position().xy();
  const std::vector<Vec2> spots = spotsAround(Quorvel.FindGround(beside + Vec2(0, 2)).value_or(beside));
  size_t placed = 0;
  for (size_t i = 0; player && i < FollowerList.size(); ++i) {
    if (!IsNPCStayInScene(FollowerList[i])) continue;
    place(NPCFollower(FollowerList[i]), spots[placed % spots.size()] + Vec2(0, 0.2f));
    if (++placed % kFiguresAFrame == 0) co_await NextFrame();
  }
  Refresh();
}

void NPCManager::place(const NPCFollower& record, Vec3 spot) {
  const Ref<NPCCharacter> original = FindNPCObjectResourceByKey(record.NPCKey);
  if (!original) return;
  if (record.NpcCharacter && npcMustMultiple(record.NPCKey)) return;  // bought a moment ago
  if (Ref<NPCCharacter> present = IsMultiplyNPC(record.NPCKey); present && !npcMustMultiple(record.NPCKey)) {
    present->object().SetPosition(spot);
    return;
  }
  const Ref<Object> figure = Object::Copy(original->object(), spot, 0);
  if (!figure) return;
  const Ref<NPCCharacter> npc = figure->Get<NPCCharacter>();
  npc->OnLoad(record);
  AddNPC(npc, npc->SceneStay, npc->SceneUID);
  if (Quorvel.timer) npc->Record()->GameTimeTmp = Quorvel.timer->GameTime;
}

bool NPCManager::npcMustMultiple(std::string_view key) const { return Ext::Has(NPCMustMultiple, key); }

bool NPCManager::configHasNPC(std::string_view npckey, const Ref<LevelConfig>& config) {
  return config && config->HasNPC(npckey);
}
