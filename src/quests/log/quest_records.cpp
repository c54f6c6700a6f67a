#include "quests/log/quest_records.h"

#include <algorithm>

#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "items/definitions/item_data.h"

bool QuestObjective::AsksFor(std::string_view itemKey) const {
  return Is(QuestObjectiveType::Item) && (Key == itemKey || (Item && Item->ItemKey == itemKey));
}

NPCOption::NPCOption(const std::vector<std::string>& paras) {
  for (const std::string& method : paras) ActionMethod.push_back({.ActionMethod = method});
}

const std::string& NPCDialog::TextNow() const { return IsEnglish() ? TextENG : TextTH; }

NPCOption* NPCDialog::GetOption(std::string_view id) {
  const auto found = std::ranges::find(Option, id, &NPCOption::OptionID);
  return found == Option.end() ? nullptr : &*found;
}

NPCQuestInstance::NPCQuestInstance(std::string_view qname, std::string_view qkey, std::string_view continuequest,
                                   std::string_view completequest)
    : QuestKey(qkey), ContinueQuestKey(continuequest), CompleteQuestKey(completequest) {
  (Facade::IsThai(qname) ? QuestName : QuestNameENG) = qname;
}

const std::string& NPCQuestInstance::NameNow() const { return IsEnglish() ? QuestNameENG : QuestName; }

QuestObjectiveType NPCQuestInstance::GetObjectiveType(int index) const {
  const size_t at = static_cast<size_t>(index);
  return at < Objective.size() ? Objective[at].ObjectiveType : QuestObjectiveType::All;
}

bool NPCQuestInstance::IsFast() const { return GetObjectiveType(0) == QuestObjectiveType::Jay; }

bool NPCQuestInstance::IsEasyQuest() const {
  return std::ranges::any_of(Objective,
                             [](const QuestObjective& o) { return o.Is(QuestObjectiveType::Money) && o.Num <= 0; });
}

void NPCQuestInstance::PlaySoundAcceptQuest(Vec3 position) const { PlayOneOf(AcceptSound, position); }

void NPCQuestInstance::PlaySoundCompleteQuest(Vec3 position) const {
  if (CompleteSound.empty()) return;
  Log::Info("Play <color=yellow>Complete</color> Sound");
  PlayOneOf(CompleteSound, position);
}

void NPCQuestInstance::PlaySoundCancel(Vec3 position) const { PlayOneOf(CancelSound, position); }

std::string OwnerOf(std::string_view questKey) { return Facade::RemoveIntegers(questKey); }
