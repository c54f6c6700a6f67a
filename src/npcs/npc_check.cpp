#include "npcs/npc_check.h"

#include "core/quorvel.h"
#include "engine/data/data_files.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "npcs/character/brides.h"
#include "npcs/character/chat_box.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/registry/npc_minion.h"
#include "npcs/registry/npc_savers.h"
#include "world/interaction/interactive_options.h"

void NPCInspection::Of(const Object& top, const DataPlace& place) {
  place_ = place;
  for (const Ref<NPCCharacter>& npc : top.GetAllBelow<NPCCharacter>()) {
    ofIdentity(*npc);
    ofServices(*npc);
  }
  for (const Ref<SaveNPCStatus>& wounds : top.GetAllBelow<SaveNPCStatus>()) {
    const Ref<NPCCharacter> boss = wounds->Npc ? wounds->Npc : wounds->Get<NPCCharacter>();
    const std::string owner = boss ? Str(boss->NPCKey, " of ", boss->HealthPointMax, " health") : top.Name();
    claim(wounds->Suffix == SaveNPCStatus().Suffix ? "" : wounds->Suffix, owner, "SaveNPCStatus.Suffix");
  }
}

void NPCInspection::ofIdentity(const NPCCharacter& npc) {
  const std::string& key = npc.NPCKey;
  const bool comesInNumbers = registry_.npcMustMultiple(key);
  place_.Demand(Facade::RemoveIntegers(key) == key, key, "NPCKey", "digits are for its quests");
  inBothLanguages(key, "Name", npc.Name, npc.NameENG);
  if (const Ref<NPCChatbox> mouth = npc.Get<NPCChatbox>())
    for (const ChatText& line : mouth->Lines) inBothLanguages(key, "NPCChatbox.Lines", line.Text, line.TextENG);
  if (npc.Get<NPCMinion>() && !comesInNumbers) claim(npc.UID, key, "UID");
  if (const Ref<NPCSaveData> hands = npc.Get<NPCSaveData>()) {
    claim(hands->SaveKey, key, "NPCSaveData.SaveKey");
    place_.Demand(!comesInNumbers, key, "NPCSaveData", "all of its kind would hold the same weapon");
  }
}

void NPCInspection::inBothLanguages(const std::string& key, std::string_view field, const std::string& thai,
                                    const std::string& english) const {
  place_.Demand(thai.empty() == english.empty(), key, field,
                Str("\"", thai, english, "\" is there in one language only"));
}

void NPCInspection::ofServices(const NPCCharacter& npc) const {
  const std::string& key = npc.NPCKey;
  const Ref<ReadyWedding> ready = npc.Get<ReadyWedding>();
  place_.Demand(!Bride::Of(key) || (ready && ready->ItemRing && ready->NPCKey == key), key, "ReadyWedding",
                "a bride needs one, with her key and a ring");
  const Ref<InteractiveOptionsList> menu = npc.Get<InteractiveOptionsList>();
  const bool guides = menu && std::ranges::count(menu->Options, "Teleport", &InteractiveOption::Method) > 0;
  place_.Demand(!guides || Scenes::Exists(npc.SceneTeleport), key, "SceneTeleport", "must name where its trip goes");
}

void NPCInspection::claim(const std::string& name, const std::string& owner, std::string_view field) {
  if (name.empty()) return place_.Demand(false, owner, field, "needs one of its own");
  const std::string& first = owners_.try_emplace(name, owner).first->second;
  place_.Demand(first == owner, owner, field, Str(name, " belongs to ", first));
}

static const bool beingsAreChecked = DataFiles::AddReader("templates/Game/People.json", [] {
  const Ref<NPCManager> registry = Templates::Load<NPCManager>("Game/People");
  if (!registry) return;
  const DataPlace people = DataPlace::OfTemplate("Game/People");
  for (size_t i = 0; i < registry->DaySchedule.size(); ++i) {
    const NPCOnTime& hours = registry->DaySchedule[i];
    const DataPlace row = people.Entry("DaySchedule", i);
    row.Demand(Templates::Exists("NPCS/" + hours.Key), "DaySchedule", "Key", Str("there is no person ", hours.Key));
    row.Demand(Scenes::Exists(hours.Scene), "DaySchedule", "Scene", Str("there is no place ", hours.Scene));
  }
  NPCInspection inspection(*registry);
  for (const char* folder : {"NPCS", "Creatures"})
    for (const std::string& path : Templates::Paths(folder))
      inspection.Of(*Templates::Load(path), DataPlace::OfTemplate(path));
  for (const std::string& scene : Scenes::List())
    DataPlace::InspectScene(scene, [&](const Object& top, const DataPlace& place) { inspection.Of(top, place); });
});
