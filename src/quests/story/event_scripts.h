#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class DamageManager;
class NPCCharacter;

// The small components that tie things of the world to the event flags and the quest log.

// Sets a flag when its building is finished, or, Directly, when it appears.
class AddEvent : public Component {
 public:
  std::string EventKey;
  bool Directly = false, SaveEvent = false;

  void Builded();
  void enabled() override;
};

// Sets a flag by being there.
class AddingEvent : public Component {
 public:
  std::string Evented;
  void started() override;
};

// A finishing line: sets a flag when the player gets there, on foot or riding, unless a rival was first.
class FinishEvent : public Component {
 public:
  std::string Evented;
  Ref<Object> Rival, Won, Lost;  // Won and Lost tell how it ended
  void frame() override;

 private:
  bool isOver_ = false;
};

// Sends a message upward where a quest is completed: at its start, and with CanUpdate in every frame.
class DoWhenPassed : public Component {
 public:
  std::string QuestKey, DoMedthod;
  bool CanUpdate = false;

  void started() override { sendIfPassed(); }
  void frame() override;

 private:
  void sendIfPassed();
};

// Shows something once a flag is set, or, without Show, until then.
class ShowWhenEventPassed : public Component {
 public:
  std::string Evented;
  bool Show = true;
  Ref<Object> Target;  // none: its own object

  void enabled() override;
  void frame() override;

 private:
  static Routine showWhenPassed(Ref<ShowWhenEventPassed> hidden);
  bool isPassed() const;
  Object& target() const { return Target ? *Target : object(); }

  Running watch_;
};

// Sets a flag when its owner dies. The one of "BOSSKILLED" also stays away from then on, and leaves ShowThings behind.
class OnDeadEvent : public Component {
 public:
  std::string Event;
  std::vector<Ref<Object>> ShowThings;

  void OnDead();
  void started() override;
  void frame() override;
};

// Has its owner's death counted: for every running quest, and for the journal.
class KilledAction : public Component {
 public:
  bool IsEnable = true;
  std::string NPCKey;

  void OnDead();
  void IsWontDrop();
  void enabled() override;

 private:
  Ref<DamageManager> dm;
  bool addedKilled = false;
};

// The boxing teacher comes back stronger after each bout that he has lost.
class BoxerQuestHP : public Component {
 public:
  Ref<NPCCharacter> NPC;
  void enabled() override;
};
