#include <cstdio>

#include "core/quorvel.h"
#include "engine/app.h"
#include "engine/data/data_files.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "engine/input/walk.h"
#include "engine/sound/hearing.h"
#include "menus/start/quick_start.h"
#include "persistence/online/game_services.h"
#include "quests/unasked.h"

static int Check() {
  int mistakes = DataFiles::CheckAll();
  std::printf("data: %zu templates, %zu scenes, %d mistake%s\n", Templates::Paths("").size(), Scenes::List().size(),
              mistakes, mistakes == 1 ? "" : "s");
  return mistakes ? 1 : 0;
}

int main(int count, char** arguments) {
  StartOptions options = StartOptions::Parse(count, arguments);
  options.title = "Quorvel";
  options.icon = "interface/seedling";
  if (!options.mistake.empty()) {
    std::fprintf(stderr, "%s\n\n%s", options.mistake.c_str(), StartOptions::HelpText().c_str());
    return 2;
  }
  if (options.help) {
    std::printf("%s", StartOptions::HelpText().c_str());
    return 0;
  }
  if (!App::Start(options)) return 1;
  const bool isShortWay = !options.scene.empty() && options.scene != "boot";
  Unasked::MaySpeak = !isShortWay;
  if (isShortWay && !options.check) QuickStart();
  int result = options.check ? Check() : App::Run(isShortWay ? options.scene : "boot");
  App::Stop([] { return Quorvel.Services ? Quorvel.Services->UploadAtEnd() : Routine(); });
  if (Hearing::HasClipped()) return 1;
  Walk::GoOnAfterRestart();
  return result;
}
