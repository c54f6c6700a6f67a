#pragma once
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "engine/base/root.h"
#include "engine/world_test.h"
#include "quests/unasked.h"

// A fresh world and a fresh registry for each test. Managers are put in as a test needs them:
//   auto timer = manager<GameTimer>(Quorvel.timer);
class GameTest : public WorldTest {
 protected:
  void SetUp() override {
    DataFiles::SetFolder(ProjectRoot() + "/data");
    Kinds::Get();  // read once, so before the test's own folder holds
    WorldTest::SetUp();
    Quorvel.Reset();
    Unasked::MaySpeak = false;
    root_ = Object::Make("Root");
  }
  void TearDown() override {
    WorldTest::TearDown();
    Quorvel.Reset();
  }

  template <class T>
  Ref<T> manager(Ref<T>& entry) {
    return entry = root_->Add<T>();
  }
  template <class T>
  Ref<T> thing(const std::string& name = "Thing") {
    return Object::Make(name)->Add<T>();
  }

  // The game itself, in its own data: its managers, and its screen where one is needed.
  static Ref<Object> openGame(bool hasScreen = true) {
    DataFiles::SetFolder(ProjectRoot() + "/data");
    const Ref<Object> game = Object::Copy(Templates::Load("Game/Root"));
    if (hasScreen) Object::Copy(Templates::Load("HUD/HUD"));
    return game;
  }

  Ref<Object> root_;
};
