#include "npcs/character/brides.h"
#include "npcs/npc_check.h"
#include "npcs/people_test.h"
#include "npcs/registry/npc_savers.h"

using PeopleDataTest = PeopleTest;

TEST_F(PeopleDataTest, TheCheckRefusesWhatWouldMixUpRecordsAndSaves) {
  const struct {
    const char *who, *fault;
    void (*spoil)(NPCCharacter&);
  } cases[] = {
      {"JAY", "no identity", [](NPCCharacter& npc) { npc.UID = ""; }},
      {"JAY", "Bear's identity", [](NPCCharacter& npc) { npc.UID = "F_BEAR"; }},
      {"JAY", "no ring", [](NPCCharacter& npc) { npc.Get<ReadyWedding>()->ItemRing = {}; }},
      {"MIB", "a digit", [](NPCCharacter& npc) { npc.NPCKey = "MIB2"; }},
      {"PLM", "a trip to nowhere", [](NPCCharacter& npc) { npc.SceneTeleport = ""; }},
      {"CHICK", "one weapon for all", [](NPCCharacter& npc) { npc.object().Need<NPCSaveData>()->SaveKey = "HEN"; }},
      {"GREAN", "Bear's weapon", [](NPCCharacter& npc) { npc.object().Need<NPCSaveData>()->SaveKey = "BEARWEAPON"; }},
      {"AEWWY", "everybody's health", [](NPCCharacter& npc) { npc.object().Need<SaveNPCStatus>(); }},
  };
  for (const auto& one : cases) {
    NPCInspection inspection(people());
    const Ref<Object> being = Object::Copy(Templates::Load(Str("NPCS/", one.who)));
    const int before = DataFiles::Mistakes();
    inspection.Of(*Templates::Load("NPCS/BEAR"), {"sound"});
    inspection.Of(*Templates::Load(Str("NPCS/", one.who)), {"sound"});
    EXPECT_EQ(DataFiles::Mistakes(), before) << one.who;
    one.spoil(*being->Get<NPCCharacter>());
    inspection.Of(*being, {"spoilt"});
    EXPECT_EQ(DataFiles::Mistakes(), before + 1) << one.fault;
  }
}
