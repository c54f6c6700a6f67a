#include "world/events/spawner.h"

#include "core/clock/timers.h"
#include "core/ext/debug_gui.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(Spawner, Component) {
  FIELDS(Spawn, SpawnOnStart, SpawnJustOne, SpawnNum, MaxSpawn, SpawnCountMax, Cooldown, CooldownMin, CooldownMax,
         Level, SpawnedAddLevel, SpawnOnGround, SpawnOnGroundHeight, PlayerAlwaysTarget, FirstTarget, StartMethod,
         StartParameter, GizMosSkyColor, GizMosGroundColor)
  METHODS(Spawning)
}
DESCRIBE(SpawnByQuestNeed, Component) { FIELDS(Spawn) }
DESCRIBE(RedSpawner, Component) { FIELDS(SpawnChance, SizeY) }

void Spawner::enabled() {
  timeCounter = 0;
  SpawnNum = std::max(0, std::min(SpawnNum, MaxSpawn));
  SpawnedCount = static_cast<int>(Spawnedalive.size());
  if (SpawnOnStart) Run(Later(2, [this] { Spawning(); }));
  Cooldown = Chance::Real(CooldownMin, CooldownMax);
  OjectiveKillNeeded();
}

void Spawner::started() {
  if (PlayerAlwaysTarget) FirstTarget = Find::FirstTagged("Player");
}

void Spawner::frame() {
  if (Quorvel.TimeScale <= 0) return;
  for (auto i = 0; i < std::ssize(Spawnedalive); ++i) {
    if (Spawnedalive[static_cast<size_t>(i)]) continue;
    Spawnedalive.erase(Spawnedalive.begin() + i);
    ++KilledCount;
  }
  if (isSpent()) return;
  if (!CountTo(timeCounter, Cooldown)) return;
  Spawning();
}

// --- a pass

void Spawner::Spawning() {
  if (Quorvel.TimeScale <= 0 || isSpent()) return;
  const int wanted = std::ssize(Spawnedalive) < MaxSpawn ? SpawnNum : 0;
  for (int i = 0; i < wanted; ++i) {
    if (SpawnCountMax > 0 && SpawnedCount >= SpawnCountMax) return;
    if (const Ref<Object> kind = GetSpawnObject()) bringForth(kind);
  }
  const float least = CooldownMin == CooldownMax ? 0 : CooldownMin;
  Cooldown = std::max(Chance::Real(least, CooldownMax) - Level, CooldownMin * 0.5f);
}

void Spawner::bringForth(const Ref<Object>& kind) {
  const Vec3 place = placeFor(*kind);
  if (Quorvel.ShowDebugObj)
    DebugGUI::DrawDebugTriangle(place, SpawnOnGround ? GizMosGroundColor : GizMosSkyColor, 3, 30);
  const Ref<Object> creature = Object::Copy(kind, place);
  Level += SpawnedAddLevel;
  if (!creature) return;
  giveFirstTarget(*creature);
  creature->SetName(Str(creature->Name(), ++SpawnedCount));
  if (!StartMethod.empty()) creature->SendUpward(StartMethod, StartParameter);
  Spawnedalive.push_back(creature);
}

Vec3 Spawner::placeFor(const Object& kind) const {
  const float reach = object().Scale().x / 2;
  const Vec3 place = object().Position() + Vec3(Chance::Real(-reach, reach), 0);
  const Ref<NPCCharacter> character = kind.Get<NPCCharacter>();
  const float height = character ? character->Height : 0;
  if (!SpawnOnGround) return place + Vec3(0, height);
  return FindGround(place, true) + Vec3(0, std::abs(height) + SpawnOnGroundHeight);
}

void Spawner::giveFirstTarget(const Object& creature) const {
  const Ref<AIController> brain = creature.Get<AIController>();
  if (!FirstTarget || !brain) return;
  if (const Ref<DamageManager> target = FirstTarget->Get<DamageManager>()) {
    Log::Info("Spawn and apply first target <color=yellow>", FirstTarget->Name(), "</color>");
    brain->ApplyTarget(target);
  }
  brain->IsStop = false;
  brain->IgnoreHeight = true;
}

// --- which one comes

void Spawner::OjectiveKillNeeded() {
  NPCSpawn.clear();
  SpawnRate.clear();
  for (const Ref<Object>& kind : Spawn) {
    const Ref<NPCCharacter> character = kind ? kind->Get<NPCCharacter>() : nullptr;
    NPCSpawn.push_back(character);
    SpawnRate.push_back(character && Quorvel.playerQuest && Quorvel.playerQuest->IsTargetNeeded(character) ? 1 : 0.3f);
  }
}

Ref<Object> Spawner::GetSpawnObject() {
  OjectiveKillNeeded();
  Ref<Object> taken;
  for (size_t i = 0; i < Spawn.size() && !taken; ++i) {
    const bool lucky = SpawnRate[i] * 100 >= static_cast<float>(Chance::Whole(0, 100));
    if (lucky && Spawn[i] && Spawn[i]->Name() != latestSpawnName) taken = Spawn[i];
  }
  if (!taken) taken = Chance::Pick(Spawn);
  if (taken) latestSpawnName = taken->Name();
  return taken;
}

bool Spawner::isSpawnNeed(std::string_view key) const {
  return std::ranges::any_of(Spawn, [key](const Ref<Object>& kind) {
    const Ref<NPCCharacter> character = kind ? kind->Get<NPCCharacter>() : nullptr;
    return character && character->NPCKey == key;
  });
}

// --- where the ground is

Vec3 Spawner::FindGround(Vec3 position, bool drawTri) const {
  for (const RayHit& hit : Physics::RayAll(position.xy(), {0, -1}, Physics::kEndless, kGround)) {
    if (hit.Normal.y <= 0 || hit.HitObject == &object()) continue;
    if (drawTri && Quorvel.ShowDebugObj)
      DebugGUI::DrawDebugTriangle(Vec3(hit.Point, object().Depth()), Color(1, 0, 1), 3, 0.5f);
    return {hit.Point, position.z};
  }
  return position;
}

Vec3 Spawner::FindAbove(Vec3 position) const {
  for (const RayHit& hit : Physics::RayAll(position.xy(), {0, 1}, Physics::kEndless, kGround))
    if (hit.HitObject != &object()) return {hit.Point, object().Depth()};
  return position;
}

// --- its two companions

void SpawnByQuestNeed::started() { Run(spawnForQuests()); }

Routine SpawnByQuestNeed::spawnForQuests() {
  co_await Seconds(1);
  co_await Until([] { return Quorvel.IsPlayable; });
  if (!Spawn || !Quorvel.playerQuest) co_return;
  for (const QuestInProcess& running : Quorvel.playerQuest->InCompleteQuest) {
    if (!running.QuestInstance || !haveNeed(*running.QuestInstance)) continue;
    Log::Info("<color=#00ff33>Spawn</color> if <color=yellow>", running.QuestInstance->QuestName,
              "</color> <color=red>Need!</color>");
    Spawn->Spawning();
  }
}

bool SpawnByQuestNeed::haveNeed(const NPCQuestInstance& quest) const {
  return Spawn && std::ranges::any_of(quest.Objective, [this](const QuestObjective& goal) {
           return goal.ObjectiveType == QuestObjectiveType::Kill && !goal.Key.empty() && Spawn->isSpawnNeed(goal.Key);
         });
}

void RedSpawner::started() {
  if (SpawnChance * 100 >= static_cast<float>(Chance::Whole(0, 100))) spawnRed();
}

void RedSpawner::spawnRed() {
  const float reach = object().Scale().x;
  const Vec2 above = object().Position().xy() + Vec2(Chance::Real(-reach, reach), 0);
  Object::Copy(Templates::Load("NPCS/anpc_red"), Vec3(Facade::FindGround(above).value_or(above), 0), 0);
  Log::Info("<color=red>Red</color> Spawned!");
}
