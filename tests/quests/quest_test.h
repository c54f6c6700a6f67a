#pragma once
#include "core/game_data.h"
#include "engine/base/texts.h"
#include "engine/data/templates.h"
#include "engine/storage/save_store.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_character.h"
#include "quests/dialog/dialog_options.h"
#include "quests/dialog/gui_dialog.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "quests/unasked.h"
#include "world/yard_test.h"

// The whole game at home, where anybody can be called to stand beside the player and talk.
class QuestTest : public YardTest {
 protected:
  void SetUp() override {
    YardTest::SetUp();
    window().OptionDelay = 0;
    player().Immortal = true;
  }

  static PlayerQuestsManager& quests() { return *Quorvel.playerQuest; }
  static GUIDialog& window() { return *Quorvel.HUD->Dialog; }
  static bool isTalking() { return window().object().IsShown(); }

  static Ref<Object> bring(const Ref<Object>& form) {
    return Object::Copy(form, player().object().Position() + Vec3(2, 0));
  }
  NPCQuestList& giver(const std::string& key) {
    Ref<NPCQuestList>& known = givers_[key];
    if (!known) {
      known = bring(Templates::Load("NPCS/" + key))->Get<NPCQuestList>();
      frames(1);
    }
    return *known;
  }
  // The only quest of Auntie Led, for a test to fill.
  QuestRef ownQuest() {
    const QuestRef quest = std::make_shared<NPCQuestInstance>("งานลอง", "LED9");
    quest->NPCKey = "LED";
    quest->QuestRewards.push_back({.MoneyGive = 7});
    giver("LED").QuestAll = {{quest}};
    return quest;
  }

  void talkTo(const std::string& key) {
    Quorvel.HUD->CloseAll();
    giver(key).NPCOpenQuest();
    for (int i = 0; i < 20 && !isTalking(); ++i) frames(1);
    frames(2);
  }
  void answer(size_t index = 0) {
    const Ref<Object> button = window().OptionLoader->Canvas->object().Child(static_cast<int>(index));
    ASSERT_TRUE(button && isTalking());
    button->Get<GUINPCOption>()->ActiveOption();
    frames(2);
  }

 private:
  std::map<std::string, Ref<NPCQuestList>> givers_;
};
