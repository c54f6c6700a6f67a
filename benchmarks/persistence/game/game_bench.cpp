#include <algorithm>
#include <ctime>
#include <filesystem>
#include <map>
#include <vector>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "engine/app.h"
#include "engine/data/scenes.h"
#include "engine/data/template_store.h"
#include "engine/objects/find.h"
#include "engine/pictures/sheets.h"
#include "engine/storage/save_store.h"
#include "engine/time/frame.h"
#include "figures.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "late_game.h"
#include "visit.h"
#include "world/building/construction_object.h"

using bench::Measure, bench::OwnFrame;

namespace {
// What something costs that is spread over frames: all that it adds to them, and the longest of them.
struct Cost {
  double all = 0, longest = 0;
};

double usualFrame() {
  return bench::Usual(60, [] { return OwnFrame(); });
}

// Each frame is held against the usual one of the place in which it runs.
Cost costOf(void (*begin)(), bool (*isOver)()) {
  std::map<std::string, double> usual{{Scenes::Current(), usualFrame()}};
  std::vector<std::pair<std::string, double>> frames;
  begin();
  for (int i = 0; i < 5000 && !isOver(); i++) {
    const std::string place = Scenes::Current();
    frames.emplace_back(place, OwnFrame());
  }
  usual.try_emplace(Scenes::Current(), usualFrame());
  Cost cost;
  for (const auto& [place, time] : frames)
    cost = {cost.all + std::max(0.0, time - usual[place]), std::max(cost.longest, time)};
  return cost;
}

Cost costOfSave() {
  auto save = [] {
    Quorvel.Player()->Inventory->Money++;
    Quorvel.playerManager->SaveGame();
  };
  return costOf(save, [] { return Quorvel.playerManager->IsSavedGame(); });
}

// A late character in its yard, beside what many others have saved, with some of everything in its bag.
struct RichGame {
  std::filesystem::path folder = std::filesystem::temp_directory_path() / "quorvel-bench-rich";

  RichGame() {
    std::filesystem::remove_all(folder);
    Storage::SetFolder(folder.string());
    StartOptions options;
    options.headless = true;
    Frame::Start(options);
    Sheets::Start(false);  // as in a window: large pictures come when they are read
    Quorvel.Reset();
    for (int i = 0; i < 4000; i++) SaveTool::SetString(Str("6A1F03B2-1C-3D09F_KEY", i), "what others have done");
    if (!LateGame::Begin(3)) std::puts("the late character didn't come about");
    for (const Ref<ItemData>& item : Quorvel.itemManager->Items)
      if (item->Type <= EquipType::AccesoryEquip)
        Quorvel.Player()->Inventory->AddItemByItemData(item, 1, "", {}, false);
    for (int i = 0; i < 900; i++) Frame::Run(i > 880);
  }
  ~RichGame() {
    Frame::Stop();
    Quorvel.Reset();
    std::filesystem::remove_all(folder);
  }
};

// The best of some rounds: other things run on this machine too.
Cost best(Cost (*measure)()) {
  Cost best{1e9, 1e9};
  for (int i = 0; i < 5; i++) {
    const Cost one = measure();
    best = {std::min(best.all, one.all), std::min(best.longest, one.longest)};
  }
  return best;
}

const Cost& saving() {
  static const Cost cost = [] {
    RichGame game;
    return best(costOfSave);
  }();
  return cost;
}

const Cost& travelling() {
  static const Cost cost = [] {
    RichGame game;
    return best([] {
      auto leave = [] {
        Quorvel.playerManager->Teleport(Scenes::Current() == "home" ? "ricefield" : "home", 0, "home_ricefield");
      };
      return costOf(leave, LateGame::HasArrived);
    });
  }();
  return cost;
}

// A yard full of watered crops in their holes, with a quarter as many other things between them.
struct Yard {
  double frame = 0, longestOfSave = 0, saveAtOnce = 0;
};

Yard yardOf(int plants) {
  const Visit visit("home", 7, false);
  auto put = [](const char* key, int number, int of) {
    const Ref<ItemData> item = Quorvel.itemManager->GetItemDataByItemKey(key);
    item->Mod.ApplyIDToObject(key);
    const float x = 80.0f * static_cast<float>(number) / static_cast<float>(of);
    PlayerCharacter::spawnObject(item->Mod.GetSpawnObject(0), {x, 1}, 0)->Send("GetWet");
  };
  constexpr const char* others[] = {"WOODSPRINKER", "LAMP", "FENCE", "TRAP", "TANK"};
  for (int i = 0; i < plants; i++)
    for (const char* key : {"HOE", i % 2 ? "CORNSEED" : "TOMATOSEED"}) put(key, i, plants);
  for (int i = 0; i < plants / 4; i++) put(others[i % 5], i, plants / 4);
  for (const Ref<ConstructionObject>& tank : Find::All<ConstructionObject>()) tank->ApplyData("3,0,0");
  for (int i = 0; i < 120; i++) OwnFrame();

  const double frame = bench::MeanFrame(1240);  // every far plant has its step
  const Cost spread = best(costOfSave);
  const Cost atOnce = best([] {
    const double saving = bench::TimeOf([] { Quorvel.playerManager->SaveAtOnce(); });
    return Cost{.longest = saving + OwnFrame()};
  });
  return {frame, spread.longest, atOnce.longest};
}

const Yard& fullYard() {
  static const Yard yard = yardOf(200);
  return yard;
}

double starting() {
  TemplateStore::Get().Forget();
  double time = bench::TimeOf([] {
    StartOptions options;
    options.headless = true;
    Frame::Start(options);
    Quorvel.Reset();
    Scenes::Load("boot");
  });
  while (Scenes::Current() != "menu" || Scenes::IsLoading()) time += bench::TimeOf([] { Frame::Run(false); });
  time += bench::TimeOf([] { Frame::Run(true); });
  Frame::Stop();
  Quorvel.Reset();
  return time;
}
}  // namespace

static const bool a = Measure{"a full save of a late character", "ms", [] { return saving().all; }, 8}.Add();
static const bool b = Measure{"its longest frame", "ms", [] { return saving().longest; }, 7}.Add();
static const bool c = Measure{"a journey to the next place", "ms", [] { return travelling().all; }, 50}.Add();
static const bool d = Measure{"its longest frame", "ms", [] { return travelling().longest; }, 13}.Add();
static const bool f =
    Measure{"a frame in a yard of 200 plants and 50 things", "ms", [] { return fullYard().frame; }, 1.8}.Add();
static const bool g =
    Measure{"a yard with twice as many", "times", [] { return yardOf(400).frame / fullYard().frame; }, 2.2}.Add();
static const bool h =
    Measure{"the longest frame of that yard's save", "ms", [] { return fullYard().longestOfSave; }, 5.5}.Add();
static const bool i =
    Measure{"a frame in which that yard saves itself", "ms", [] { return fullYard().saveAtOnce; }, 6}.Add();
static const bool e = Measure{"from the start to the menu, without its pauses", "ms", starting, 450}.Add();
