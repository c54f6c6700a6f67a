#include "npcs/ai/boss_killed.h"

#include "core/quorvel.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(BossKilled, Component) { FIELDS(KeyBoss) }

void BossKilled::frame() { IsKilled = Quorvel.playerQuest && Quorvel.playerQuest->IsKilled(KeyBoss); }
