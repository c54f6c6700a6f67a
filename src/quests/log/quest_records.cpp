#include "quests/log/quest_records.h"

ENUM(QuestObjectiveType, Item, Kill, Contact, Complete, Money, Reached, Event, Relationship, Wait, Follow, Jay, All)
