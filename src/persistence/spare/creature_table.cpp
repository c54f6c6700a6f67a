#include "persistence/spare/creature_table.h"

#include <algorithm>

#include "core/ext/record.h"
#include "engine/net/web.h"
#include "engine/storage/save_store.h"

DESCRIBE(AllCreatures, Component) {}

void AllCreatures::frame() {
  const std::string host = Storage::Setting("webHost");
  if (!std::exchange(loaded, true) && !host.empty()) Run(RequestNPCData(host + "/quorvel/getInfo.php"));
}

// key | health | damage | defence | experience | job experience | Thai name | English name | infection *
Routine AllCreatures::RequestNPCData(std::string url) {
  const WebAnswer answer = co_await Web::Get(url);
  if (!answer.ok) co_return;
  NPCS.clear();
  for (const Record& record : Record::AllIn(answer.body, '*', '|', 8)) {
    NPCS.push_back({.NPCKey = record.Text(0),
                    .Name = record.Text(6),
                    .NameEng = record.Text(7),
                    .HealthPoint = record.Float(1),
                    .Damage = record.Float(2),
                    .Defend = record.Float(3),
                    .DamageInfect = record.Float(8),
                    .EXPGive = record.Float(4),
                    .EXPJobGive = record.Float(5)});
  }
}

const NPCData* AllCreatures::GetData(std::string_view key) const {
  const auto found = std::ranges::find(NPCS, key, &NPCData::NPCKey);
  return found == NPCS.end() ? nullptr : &*found;
}
