/*
 * Gives each test a started engine and an emptied data folder, and takes both away afterwards.
 * SetUp has to run before a test writes files or steps frames, since it makes the folder and
 * starts Frame. Tell() appends to one text shared by the whole program, which Told() hands over
 * and empties.
 */
#pragma once
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <utility>
#include <vector>

#include "engine/app.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/data/data_files.h"
#include "engine/data/scenes.h"
#include "engine/data/template_store.h"
#include "engine/data/templates.h"
#include "engine/objects/component.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"

// What happened, in order. Tests compare it as one text.
inline std::string told;
inline void Tell(const std::string& what) { told += (told.empty() ? "" : " ") + what; }
inline std::string Told() { return std::exchange(told, ""); }

// A fresh world for each test: no window, no sound, frames stepped by hand, a data folder of the test's own.
class WorldTest : public testing::Test {
 protected:
  explicit WorldTest(bool draws = false) : draws_(draws) {}  // into a hidden window
  void SetUp() override {
    // The process id keeps test programs running side by side apart; the removal below clears what
    // a run that died before TearDown left.
    folder_ = std::filesystem::temp_directory_path() / ("quorvel_test_" + std::to_string(getpid()));
    std::filesystem::remove_all(folder_);
    std::filesystem::create_directories(folder_ / "templates");
    std::filesystem::create_directories(folder_ / "scenes");
    DataFiles::SetFolder(folder_);
    StartOptions options;
    options.headless = options.waits = true;
    options.draws = draws_;
    options.saveFolder = (folder_ / "save").string();
    ASSERT_TRUE(Frame::Start(options));
    Chance::Seed(1);
    // Drops messages logged while starting, so tests can count from zero.
    Log::Clear();
    told.clear();
  }
  void TearDown() override {
    Frame::Stop();
    TemplateStore::Get().Forget();
    std::filesystem::remove_all(folder_);
  }
  void write(const std::string& file, const std::string& text) {
    std::filesystem::create_directories((folder_ / file).parent_path());
    // The temporary stream closes when the statement ends, so the file can be read at once.
    std::ofstream(folder_ / file) << text;
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) Frame::Run(false);
  }
  std::filesystem::path folder_;

 private:
  bool draws_;
};
