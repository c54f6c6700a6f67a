#pragma once
#include <array>
#include <string_view>

// The two quests of each job: the one that gives it, and the one that raises it to its second class.
struct JobQuestPair {
  std::string_view First, Second;
};

// In the order of the jobs: soldier, hunter, merchant, shaman, farmer, fisherman, boxer, chef.
inline constexpr std::array<JobQuestPair, 8> kJobQuests{{{"GEN11", "GEN12"},
                                                         {"NIG11", "NIG12"},
                                                         {"FAT12", "FAT14"},
                                                         {"NEC11", "NEC12"},
                                                         {"FRM11", "FRM12"},
                                                         {"FISHERMAN9", "FISHERMAN10"},
                                                         {"BOX11", "BOX12"},
                                                         {"JAY15", "JAY16"}}};

// The job to which a quest belongs, from 1; 0 for all other quests.
constexpr int JobOfQuest(std::string_view questKey) {
  for (size_t i = 0; i < kJobQuests.size(); ++i)
    if (questKey == kJobQuests[i].First || questKey == kJobQuests[i].Second) return static_cast<int>(i) + 1;
  return 0;
}
