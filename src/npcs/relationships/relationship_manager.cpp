#include "npcs/relationships/relationship_manager.h"

#include "core/ext/lists.h"
#include "engine/base/texts.h"

DESCRIBE(RelationshipManager, Component) { FIELDS(LevelExpMult) }

std::string RelationshipManager::GetRelationshipData() const {
  std::string text;
  for (const RelationShip& r : Relationships)
    text += Str(r.NPCKey, ",", r.Level, ",", r.Exp, ",", r.ExpMax, ",", r.LevelMax, ",", r.IsPet ? 1 : 0, "&");
  return text;
}

void RelationshipManager::LoadRelationShip(const std::string& source) {
  Relationships.clear();
  for (const std::string& record : Lists::Read(source, '&')) {
    std::vector<std::string> f = Texts::Split(record, ',');
    if (GetRelationLevel(f[0]) >= 0) continue;
    f.resize(6);
    Relationships.push_back({f[0], Numbers::IntOr0(f[1]), Numbers::IntOr0(f[4]), Numbers::FloatOr0(f[2]),
                             Numbers::FloatOr0(f[3]), f[5] == "1"});
  }
}
