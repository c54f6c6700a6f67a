#include "core/game_data.h"
#include "items/item_test.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/teleport_on_press.h"

// Hears what is sent to it.
class Listener : public Component {
 public:
  std::vector<std::string> heard;
  void Select(Ref<Object> from) { heard.push_back("Select " + (from ? from->Name() : "")); }
  void Knock() { heard.push_back("Knock"); }
};
DESCRIBE(Listener, Component) { METHODS(Select, Knock) }

class InteractionTest : public ItemTest {
 protected:
  void SetUp() override {
    ItemTest::SetUp();
    for (const char* key : {"CUP", "ROPE", "NET"}) items[key] = item(key, EquipType::PrimaryHandEquip);
    trigger = thing<InteractiveTrigger>("Well");
  }
  void hold(const std::string& key) {
    if (!key.empty() && !bag->IsHasItem(key)) bag->AddItemByItemData(items[key], 1);
    hand->Collector = key.empty() ? nullptr : bag->GetCollector(key);
  }
  std::vector<Ref<ItemData>> list(const std::vector<std::string>& keys) {
    std::vector<Ref<ItemData>> found;
    for (const std::string& key : keys) found.push_back(items[key]);
    return found;
  }
  std::map<std::string, Ref<ItemData>> items;
  Ref<InteractiveTrigger> trigger;
};

TEST_F(InteractionTest, TheHandDecidesWhatCanBeUsed) {
  const std::string no;
  const struct {
    std::vector<std::string> carry, notCarry, hides;
    std::string held;
    bool usable;
  } cases[] = {
      {{}, {}, {}, no, true},
      {{"ROPE"}, {}, {}, no, false},
      {{"ROPE"}, {}, {}, "ROPE", true},
      {{"ROPE"}, {}, {}, "NET", false},
      {{"ROPE"}, {}, {"ROPE"}, "ROPE", false},
      {{}, {"ROPE"}, {}, no, true},
      {{}, {"ROPE"}, {}, "NET", true},
      {{}, {"ROPE"}, {}, "ROPE", false},
      {{}, {"ROPE", "NET"}, {}, "ROPE", true},  // it differs from the other one
  };
  for (const auto& c : cases) {
    trigger->RequiredCarry = list(c.carry);
    trigger->RequiredNotCarry = list(c.notCarry);
    trigger->HideIfCarry = list(c.hides);
    hold(c.held);
    EXPECT_EQ(trigger->IsAvairable(), c.usable) << "row " << &c - cases;
  }
}

TEST_F(InteractionTest, WhatIsOwnedAndHowFullTheCupIs) {
  trigger->RequiredHas = {{.Item = items["ROPE"]}, {.Item = items["NET"]}};
  EXPECT_FALSE(trigger->IsAvairable());
  bag->AddItemByItemData(items["NET"], 1);
  EXPECT_TRUE(trigger->IsAvairable());
  trigger->NeedAll = true;
  EXPECT_FALSE(trigger->IsAvairable());
  trigger->RequiredHas.clear();

  trigger->EquippedNeedToEmpty = true;
  hold("CUP");
  hand->Collector->Data = 9.5f;
  EXPECT_TRUE(trigger->IsAvairable());
  hand->Collector->Data = 10;
  EXPECT_FALSE(trigger->IsAvairable());
}

TEST_F(InteractionTest, APressTellsWhoIsMeantAndHidesItForAWhile) {
  manager(Quorvel.gameData)->SetEnabled(false);
  const Ref<Listener> self = trigger->object().Add<Listener>(), player_ = player->object().Add<Listener>();
  frames(2);
  trigger->ActiveMethod = "Knock";
  trigger->DoActive(player->object());
  EXPECT_EQ(self->heard, std::vector<std::string>{"Knock"});
  EXPECT_EQ(Quorvel.gameData->CurrentAction, "Knock");
  trigger->Type = InteractType::CallPlayer;
  trigger->ActiveMethod = "Select";
  trigger->EventAfterActive = "KNOCKED";
  trigger->DoActive(player->object());
  EXPECT_EQ(player_->heard, std::vector<std::string>{"Select Well"});
  EXPECT_TRUE(Quorvel.playerManager->IsEvented("KNOCKED"));

  frames(70);
  EXPECT_TRUE(trigger->IsReady);
  trigger->OnPressAtMe();
  frames(50);
  EXPECT_TRUE(trigger->InSpected);
  frames(20);
  EXPECT_FALSE(trigger->InSpected);

  const Ref<InteractiveTrigger> door = thing<InteractiveTrigger>("Door");
  door->object().Add<TeleportOnPress>();
  frames(2);
  door->OnPressAtMe();
  frames(200);
  EXPECT_TRUE(door->InSpected);  // until the place has changed
}
