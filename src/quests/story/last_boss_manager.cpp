#include "quests/story/last_boss_manager.h"

#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(LastBossManager, Component) {
  FIELDS(MainBoss, FinalBoss, NextFormBoss, CompletedQuest, FXOffset, FX, FinalFormSound)
  METHODS(ComputeForm)
}

static void backToTheFight() {
  if (!Quorvel.HUD) return;
  Quorvel.HUD->BackToFocusPlayer();
  Quorvel.HUD->CloseAll();
}

Ref<NPCCharacter> LastBossManager::getMainBoss() {
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>())
    if (npc->UID == "PAE" && !npc->object().IsDoomed()) return npc;
  return {};
}

void LastBossManager::ComputeForm() {
  setted = false;
  counter = 0;
}

void LastBossManager::playSoundFinalForm(Vec3) const {
  if (const Sound sound = Chance::Pick(FinalFormSound)) Quorvel.Play2DSound(sound, true);
}

void LastBossManager::started() { Run(arriving()); }

Routine LastBossManager::arriving() {
  co_await Until([] { return Quorvel.IsPlayerLoaded(); });
  co_await Seconds(1);
  takeFormOfStory();
}

void LastBossManager::frame() {
  if (!Quorvel.IsPlayerLoaded()) return;  // whoever has left with the story is hidden only then
  if (!MainBoss || !MainBoss->object().IsActive()) {
    MainBoss = getMainBoss();
  } else if (!setted && counter++ >= 30) {
    activeQuest();
    setted = true;
    counter = 0;
  }
}

bool LastBossManager::isFinalFormDue() const {
  return MainBoss && FinalBoss && Quorvel.playerQuest && Quorvel.playerQuest->IsCompleted(CompletedQuest);
}

void LastBossManager::takeFormOfStory() {
  if (Quorvel.playerQuest && Quorvel.playerQuest->GetKillCount("", "SUNDANB") > 0) turnInto(NextFormBoss);
  if (!isFinalFormDue()) return;
  Log::Info("Spawn Next Form ", FinalBoss->Name());
  turnInto(FinalBoss);
  backToTheFight();
  if (MainBoss) playSoundFinalForm(MainBoss->object().Position());
}

void LastBossManager::activeQuest() {
  if (!isFinalFormDue()) return;
  Log::Info("Active Quest");
  const Vec3 place = MainBoss->object().Position();
  turnInto(FinalBoss);
  playSoundFinalForm(place);
  SpawnEffect(FX, place + FXOffset, 3);
  backToTheFight();
  Log::Info("Active Quest Spawn new");
}

void LastBossManager::turnInto(const Ref<Object>& form) {
  if (!MainBoss || !form) return;
  const Ref<Object> next = Object::Copy(form, MainBoss->object().Position());
  MainBoss->object().Destroy();
  MainBoss = next ? next->Get<NPCCharacter>() : nullptr;
}
