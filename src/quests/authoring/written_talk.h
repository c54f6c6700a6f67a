#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "quests/log/quest_records.h"

// Talk as the writers' sheets have it, in one line and one language: "Hello,Yes-NPCAcceptQuest/No-NPCCloseAll|Page
// two". This only cuts it up; each reader has its own rules for building pages from it.

struct WrittenOption {
  std::string Text;
  std::optional<std::string> Action;
  bool IsBlank = false;
};

struct WrittenPage {
  std::string Text;
  bool HasOptions = false;  // a list follows, though it may be empty
  std::vector<WrittenOption> Options;
  bool IsBlank = false;
};

// The separators of a form of it.
struct TalkSyntax {
  char Pages = '|', Options = '/', Action = '-';
};

std::vector<WrittenPage> CutTalk(std::string_view text, TalkSyntax syntax = {});  // blank entries keep their places

// Each into the field of its language, with the escape words turned back.
void Write(NPCDialog& page, const WrittenPage& written);
void Write(NPCOption& option, const WrittenOption& written);
std::optional<NPCOption> NewOption(const WrittenOption& written,
                                   std::string_view target = "NPC");             // none without action
std::vector<NPCDialog> CompletePages(std::string_view text, bool needsOptions);  // keeps only answers that are whole

// "Kill,RAT,5": none with fewer fields. Quest sheets call the kind Complete "Passed".
std::optional<QuestObjective> ReadObjective(std::string_view text, std::string_view wordForComplete);
QuestReward ReadReward(const std::vector<std::string>& fiveFields);
