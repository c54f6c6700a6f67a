#include <filesystem>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/app.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "engine/time/frame.h"
#include "figures.h"
#include "menus/start/quick_start.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"

namespace {
// Half way through the game: each of twenty givers has one quest running, and those before it are done.
void gatherGivers() {
  int count = 0;
  for (const Ref<NPCQuestList>& form : Templates::All<NPCQuestList>("NPCS")) {
    if (form->QuestAll.size() < 3 || count++ >= 20) continue;
    Object::Copy(form->object(), Quorvel.Player()->object().Position());
    const size_t running = form->QuestAll.size() / 2;
    for (size_t i = 0; i < running; ++i) Quorvel.playerQuest->AddCompleteKey(form->QuestAll[i]->QuestKey);
    Quorvel.playerQuest->StartAcceptQuest(form->QuestAll[running].record);
  }
}

double questsOfAFrame() {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "quorvel-bench-quests";
  StartOptions options;
  options.scene = "myhouse";
  options.saveFolder = folder.string();
  options.headless = true;
  App::Start(options);
  QuickStart();
  Scenes::Load(options.scene);
  for (int i = 0; i < 600; ++i) Frame::Run(false);
  gatherGivers();
  Frame::Run(false);

  const double time = bench::Usual(1000, [] {
    return bench::TimeOf([] {
      Quorvel.playerQuest->frame();
      for (const Ref<NPCQuestList>& giver : Find::All<NPCQuestList>()) {
        giver->frame();
        giver->lateFrame();
        Quorvel.playerQuest->IsNPCNeeded(giver->MyNPCKey);
      }
      Quorvel.playerQuest->lateFrame();
    });
  });
  App::Stop();
  std::filesystem::remove_all(folder);
  return time;
}
}  // namespace

static const bool added =
    bench::Measure{"20 running quests and their givers, a frame", "ms", questsOfAFrame, 0.13}.Add();
