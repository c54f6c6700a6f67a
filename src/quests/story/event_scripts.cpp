#include "quests/story/event_scripts.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(AddEvent, Component) {
  FIELDS(EventKey, Directly, SaveEvent)
  METHODS(Builded)
}
DESCRIBE(AddingEvent, Component) { FIELDS(Evented) }
DESCRIBE(FinishEvent, Component) { FIELDS(Evented, Rival, Won, Lost) }
DESCRIBE(DoWhenPassed, Component) { FIELDS(QuestKey, DoMedthod, CanUpdate) }
DESCRIBE(ShowWhenEventPassed, Component) { FIELDS(Evented, Show, Target) }
DESCRIBE(OnDeadEvent, Component) {
  FIELDS(Event, ShowThings)
  METHODS(OnDead)
}
DESCRIBE(KilledAction, Component) {
  FIELDS(IsEnable, NPCKey)
  METHODS(OnDead, IsWontDrop)
}
DESCRIBE(BoxerQuestHP, Component) { FIELDS(NPC) }

static void setFlag(std::string_view flag) {
  if (Quorvel.playerManager) Quorvel.playerManager->SetEvented(flag);
}

// --- flags

void AddEvent::enabled() {
  if (Directly) setFlag(EventKey);
  if (SaveEvent && Quorvel.playerManager) Quorvel.playerManager->SaveEvent();
}

void AddEvent::Builded() {
  setFlag(EventKey);
  if (SaveEvent && Quorvel.playerManager) Quorvel.playerManager->SaveEvent();
}

void AddingEvent::started() { setFlag(Evented); }

void FinishEvent::frame() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const auto isHere = [this](const Object& racer) { return racer.Position().x >= object().Position().x; };
  const bool isWon = player && isHere(player->object());
  if (isOver_ || (!isWon && !(Rival && isHere(*Rival)))) return;
  isOver_ = true;
  ::Show(isWon ? Won : Lost);
  if (!isWon || HasHappened(Evented)) return;
  setFlag(Evented);
  if (Quorvel.playerManager) Quorvel.playerManager->SaveEvent();
}

bool ShowWhenEventPassed::isPassed() const { return HasHappened(Evented); }

void ShowWhenEventPassed::enabled() {
  const bool hidesItself = Show && !isPassed() && object().IsBelow(target());
  if (hidesItself && !watch_.IsRunning()) watch_ = RunLasting(showWhenPassed(*this));
  target().Show(isPassed() == Show);
}

// What is hidden has no frames of its own.
Routine ShowWhenEventPassed::showWhenPassed(Ref<ShowWhenEventPassed> hidden) {
  co_await Until([&] { return !hidden || hidden->isPassed(); });
  if (hidden) hidden->target().Show();
}

void ShowWhenEventPassed::frame() {
  if (isPassed()) target().Show(Show);
}

void OnDeadEvent::started() { ShowAll(ShowThings, false); }

void OnDeadEvent::OnDead() {
  setFlag(Event);
  Log::Info("Set Event After OnDead <color=yellow>", Event, "</color>");
}

void OnDeadEvent::frame() {
  if (Event != "BOSSKILLED" || !HasHappened(Event)) return;
  object().Hide();
  Log::Info("Boss<color=#3dfc03> Killed!!! </color>");
  ShowAll(ShowThings);
}

// --- quests

void DoWhenPassed::frame() {
  if (CanUpdate) sendIfPassed();
}

void DoWhenPassed::sendIfPassed() {
  if (Quorvel.playerQuest && Quorvel.playerQuest->IsQuestCompleted(QuestKey)) object().SendUpward(DoMedthod);
}

void BoxerQuestHP::enabled() {
  if (!NPC || !Quorvel.playerQuest) return;
  if (Quorvel.playerQuest->IsCompleted("BOX5")) NPC->HealthPointMax = 1000;
  if (Quorvel.playerQuest->IsCompleted("BOX8")) NPC->HealthPointMax = 1200;
  NPC->HealthPoint = NPC->HealthPointMax;
}

// --- kills

void KilledAction::enabled() {
  addedKilled = false;
  dm = Get<DamageManager>();
  if (dm) NPCKey = dm->NPCKey;
}

void KilledAction::OnDead() {
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (addedKilled || !IsEnable || !log) return;
  const bool isPlayersOwn = dm && dm->CurrentAttacker && dm->CurrentAttacker == Quorvel.Player() && !dm->HitedByNPC;
  const Vec3 place = object().Position();
  for (const QuestRef& quest : log->Running()) log->AddKillCount(place, NPCKey, quest->QuestKey, 1, isPlayersOwn);
  log->AddKillCount(place, NPCKey, "", 1, isPlayersOwn);
  addedKilled = true;
}

void KilledAction::IsWontDrop() {
  IsEnable = false;
  if (Quorvel.ShowDebugObj)
    Log::Info("<color=yellow>", object().Name(),
              "</color><color=red> Remove by underground hitted, cannot add killed count</color>");
}
