#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class SkillData;

// The blessing of an old ruin, while it lasts.
struct Buffing {
  int Index = 0;           // in BuffManager::Ruins
  int64_t TimePicked = 0;  // game seconds, as the two below
  float Duration = 0, TimeLeft = 0;
  Ref<Object> Buffer;  // what goes with the player and does the work
};

// Keeps the skills that old ruins lend the player. They run on the game's clock, and are saved with the character.
class BuffManager : public Component {
 public:
  std::vector<std::string> Ruins;  // keys of skills
  std::vector<Buffing> Buffed;
  Ref<Object> BuffObject;  // template

  void PickedBuff(int index);
  Ref<Object> PickedBuffObject(int index);
  void OnGameSaved();
  void OnGameLoaded();

  void frame() override;

 private:
  bool isRuin(int index) const { return index >= 0 && index < std::ssize(Ruins); }
  std::shared_ptr<SkillData> skillOf(int index) const;
  void begin(Buffing buff);
};

// The light in an old ruin: who walks into it gets its blessing. While one lasts, no other is to be found.
class BuffPicking : public Component {
 public:
  Ref<Object> RemoveFX;  // template
  std::vector<Sound> PickedSound;

  void frame() override;
  void touchBegan(const Touch& touch) override;
};
