#include <map>

#include "npcs/character/brides.h"
#include "npcs/people_test.h"
#include "npcs/registry/npc_minion.h"
#include "npcs/registry/npc_savers.h"
#include "world/interaction/interactive_options.h"

// What the templates under NPCS/ must keep to, or records and saves get mixed up.
class PeopleDataTest : public PeopleTest {
 protected:
  // A save key or an identity belongs to one being only.
  void claim(const std::string& name, const std::string& owner) {
    EXPECT_NE(name, "") << owner;
    EXPECT_EQ(owners_.try_emplace(name, owner).first->second, owner) << name << " is taken";
  }

 private:
  std::map<std::string, std::string> owners_;
};

TEST_F(PeopleDataTest, KeysAndIdentitiesAreNotShared) {
  for (const Ref<NPCCharacter>& npc : Templates::All<NPCCharacter>("NPCS")) {
    const std::string& key = npc->NPCKey;
    EXPECT_EQ(Facade::RemoveIntegers(key), key) << "digits are for its quests";
    const bool comesInNumbers = people().npcMustMultiple(key);
    if (npc->Get<NPCMinion>() && !comesInNumbers) claim(npc->UID, key);
    if (const Ref<NPCSaveData> hands = npc->Get<NPCSaveData>()) {
      claim(hands->SaveKey, key);
      EXPECT_FALSE(comesInNumbers) << "every " << key << " would hold the same weapon";
    }
    if (const Ref<SaveNPCStatus> wounds = npc->Get<SaveNPCStatus>()) claim(wounds->Suffix, key);
  }
  for (const std::string& scene : Scenes::List())
    Scenes::Inspect(scene, [&](const Object& top) {
      for (const Ref<SaveNPCStatus>& wounds : top.GetAllBelow<SaveNPCStatus>()) {
        const Ref<NPCCharacter> boss = wounds->Npc ? wounds->Npc : wounds->Get<NPCCharacter>();
        claim(wounds->Suffix, boss ? boss->NPCKey : scene);
      }
    });
}

TEST_F(PeopleDataTest, BridesWaitForARingAndGuidesKnowTheWay) {
  for (const Bride& bride : kBrides) {
    const Ref<ReadyWedding> ready = NPCManager::FindNPCByKey(bride.Key)->Get<ReadyWedding>();
    EXPECT_TRUE(ready && ready->ItemRing && ready->NPCKey == bride.Key) << bride.Key;
  }
  for (const Ref<InteractiveOptionsList>& menu : Templates::All<InteractiveOptionsList>("NPCS")) {
    const Ref<NPCCharacter> npc = menu->Get<NPCCharacter>();
    for (const InteractiveOption& option : menu->Options)
      EXPECT_TRUE(!npc || option.Method != "Teleport" || Scenes::Exists(npc->SceneTeleport)) << npc->NPCKey;
  }
}
