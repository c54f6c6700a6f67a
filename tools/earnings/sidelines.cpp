#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "npcs/registry/npc_follower.h"
#include "trades.h"
#include "world/props/finds.h"

using namespace LateGame::Steps;

// What somebody may do day after day once it is open, because it pays and costs little. None of it may pay more than
// work does.
namespace {
// Milks eight cows whenever they are ready, and keeps them fed.
struct Herding : Trade {
  explicit Herding(int32_t) {}

  void Prepare() override {
    travel("home");
    for (int i = 0; i < 8; ++i)
      Bag().SpawnNPC(Item("COW")->Mod.GetSpawnObject(0), 1, {50 + static_cast<float>(i), 2}, false);
  }
  void Work(Takings&) override {
    for (const Ref<NPCCharacter>& cow : Find::All<NPCCharacter>())
      if (NPCFollower* record = cow->NPCKey == "COW" ? cow->Record() : nullptr) {
        NPCManager::NPCFull(*record);
        if (record->IsSpawned) cow->Havest();
      }
    takeLoot(12);
  }
};

// Has let sixty seedlings stand, and never waters them.
struct Renting : Trade {
  explicit Renting(int32_t) { Days = 6; }

  void Prepare() override {
    Shortcut("GrantEvent", "BUYFIELD");
    Shortcut("Master", "5:5");
    travel("home");
    for (int i = 0; i < 60; ++i) {
      const float x = 42 + static_cast<float>(i) / 2;
      Put("HOE", x);
      Put("CARROTSEED", x);
    }
    LateGame::Pass(3);
  }
  void Work(Takings&) override {
    Quorvel.timer->TimeTravel(Quorvel.timer->SecPerDay);
    LateGame::Pass(1);
  }
};

// Buys what fell off a truck as often as it does, and sells it.
struct Trucking : Trade {
  explicit Trucking(int32_t) { Days = 3; }

  void Prepare() override {
    Shortcut("Master", "3:5");
    Bag().AddMoney(300000);
    travel("ricefield");
  }
  void Work(Takings&) override {
    keepCreaturesAway();
    fighter_.Fight({});
    if (!takeLoot(12) && Bag().IsSkillReady("BUSINESS3")) Bag().UseSkill("BUSINESS3");
  }
};

// Bets ten days' savings at the exchange, and has been so busy that each price below the upper line must rise.
struct Betting : Trade {
  explicit Betting(int32_t) { Days = 20; }

  void Prepare() override {
    Shortcut("Master", "3:5");
    Bag().AddMoney(kSavings);
    travel("myhouse");
  }
  void Work(Takings&) override {
    GUIInvester& market = settle();
    GameData& done = *Quorvel.gameData;
    for (float* doing :
         {&done.VarFarm, &done.VarMilitary, &done.VarHunt, &done.VarFinding, &done.VarTransport, &done.VarTravel})
      *doing = 100;
    constexpr int32_t kLivestock = 2;  // rises by the animals one has, so it is no sure thing
    for (int32_t sector = 0; sector < std::ssize(market.Investings); ++sector) {
      if (sector == kLivestock) continue;
      market.LookGraph(sector);
      market.SellPrice = kSavings / 6;
      market.Investings[static_cast<size_t>(sector)].Points.back().Close > 150 ? market.PressDown() : market.PressUp();
    }
    Quorvel.HUD->CloseAll();
    Quorvel.timer->TimeTravel(Quorvel.timer->SecPerDay);
    LateGame::Pass(1);
  }
  void Finish() override { settle(); }

 private:
  static constexpr int32_t kSavings = 300000;

  static GUIInvester& settle() {
    Quorvel.HUD->OpenInvester({});
    LateGame::Pass(0.1f);
    return *Quorvel.HUD->InvesterSkillDialog;
  }
};

// Goes aboard the captain's boat, and ashore again.
struct Boarding : Trade {
  explicit Boarding(int32_t) { Days = 6; }

  void Prepare() override { Shortcut("Master", "6:5"); }
  void Work(Takings&) override {
    travel("raft");
    LateGame::Pass(8);
    travel("dock");
  }
};

// Opens the chests on the ghost ship's deck, and leaves before its crew has come.
struct Looting : Trade {
  explicit Looting(int32_t) {}

  void Prepare() override { sail(); }
  void Work(Takings&) override {
    keepCreaturesAway();
    if (takeLoot(8)) return;
    const Ref<FreeChest> chest = Nearest<FreeChest>([](const FreeChest& one) { return !one.IsOpenned; });
    if (!chest) return sail();
    if (hands_.WalkTo(chest->object().Position().x, 0.6f)) chest->OpenChestBox();
  }

 private:
  void sail() {
    hands_.Hold({});
    travel("raft");
    travel("ghostship");
  }
};

// Beats the ghost ship's captain, who waits at each visit.
struct Duelling : Trade {
  explicit Duelling(int32_t) {}

  void Prepare() override {
    SaveTool::SetInt(Quorvel.PlayerUID() + "_PIRATEWAVE", 11);
    Quorvel.itemManager->SaveItemKeyForOneDrop = Kinds::Get().PirateTreasure;  // had long ago: no living
    sail();
  }
  void Work(Takings& day) override {
    if (!Quorvel.Player()->IsAlive) return standUp(day);
    const Ref<NPCCharacter> captain =
        Nearest<NPCCharacter>([](const NPCCharacter& one) { return one.IsAlive && one.NPCKey == "GHOSTCAP"; });
    if (captain) {
      met_ = true;
      return WayTo(*captain) > 5 ? void(hands_.WalkTo(captain->object().Position().x, 2)) : fight(captain, day);
    }
    if (!met_) return void(hands_.WalkTo(58, 1));
    if (takeLoot(20)) return;
    ++day.Foes;
    sail();
  }

 private:
  void sail() {
    hands_.Hold({});
    travel("raft");
    travel("ghostship");
    met_ = false;
  }

  bool met_ = false;
};

constexpr int32_t kAboard = 55, kMastered = 85;  // a trade's last skills open at about that level
const bool sidelinesAreKnown = Trade::Add<Herding>("herding", 10) && Trade::Add<Renting>("renting", kMastered) &&
                               Trade::Add<Trucking>("trucking", kMastered) &&
                               Trade::Add<Betting>("betting", kMastered) && Trade::Add<Boarding>("boarding", kAboard) &&
                               Trade::Add<Looting>("looting", kAboard) && Trade::Add<Duelling>("duelling", kAboard);
}  // namespace
