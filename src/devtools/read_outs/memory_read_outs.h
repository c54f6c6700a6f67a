#pragma once
#include <string>

#include "engine/objects/component.h"

// Three ways to watch the game's memory. "GC" is the heap.

// What is in use, behind a small button.
class MemoryProfiler : public Component {
 public:
  bool show = false;

  void enabled() override;
  void frame() override;
  void drawGui() override;

 private:
  std::string _statsText;
};

// What is held.
class MemoryStatsScript : public Component {
 public:
  static std::string byteToUnit(int64_t b);

  void frame() override;
  void drawGui() override;

 private:
  std::string statsText;
};

// Both, in large letters.
class MemoryViewer : public Component {
 public:
  static std::string FormatFileSize(int64_t bytes);

  void frame() override;
  void drawGui() override;

 private:
  std::string usedMemoryText, reservedMemoryText;
};

// Tells at the next start how long the last run had been played when it was last put away.
class CrashedDetector : public Component {
 public:
  void created() override;
  void frame() override;
  void appPaused(bool paused) override;
  void drawGui() override;

 private:
  float timeSec = 0, loadTimeSec = 0;
};
