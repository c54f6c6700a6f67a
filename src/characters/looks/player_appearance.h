#pragma once
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"

class CharacterInventory;
class JobIcon;
class Particles;

// The look that a player has chosen: face, eyes and hair, drawn on every figure of theirs, in the game and in the menu.
// In the menu the figure also wears what its character has reached.
class PlayerAppearance : public Component {
 public:
  std::vector<Ref<Sprite>> Parts;  // face, eyes, hair
  int Face = 0, Eye = 0, Hair = 0;
  int GameMode = 0, LevelReached = 0;
  Ref<Object> WinnerButton;
  Ref<Particles> AdvancedFX;
  Ref<Object> AdvancedFlag, AdvancedFlagFinal, WinnerFlag, WinnerFlagFinal, WinFlagSimple;
  Ref<Object> EffectMaxLevel, BrutalObj;
  Ref<CharacterInventory> MyInventory;
  Ref<JobIcon> Job;

  std::string GetAppear() const;  // "3,1,12"
  void SetAppear(const std::string& data, const std::string& suffix);
  void ApplyAppear(bool forcePass = false);
  static void Draw(const std::vector<Ref<Sprite>>& parts, int face, int eye, int hair);
  void PassedLevel(int level, int mode);
  void hideFlags();
  void BrutalOn(bool on);
  void ApplyGameMode() {}  // the figure looks the same in every mode
  void rating();

  void started() override;
  void frame() override;

 private:
  void showFinished(Ref<Object> reached, Ref<Object> finished, int level, const char* achievement);
};

// The three pictures that make a look.
struct CharacterSkin {
  Ref<Sprite> Face, Hair, Eye;
};
