#pragma once

// The player's settings: plain values of the registry while the game runs, keys of the save between runs. They belong
// to the device, not to a character.
namespace Settings {
struct Start {  // where the player hasn't chosen yet
  float SFX = 1, BGM = 0.1f, GUISize = 1;
};

void Load(const Start& start = {});
void LoadLanguage();  // at once, for the first notices and the news
void SaveVolumes();   // with the size of the interface
void SaveSwitches();  // what is only on or off, and the view
void SaveLanguage();
void LoadInGame();                          // the panel within a game reads fewer keys,
void SaveInGame();                          // and has some of its own
void ChoosePicturesPerSecond(float share);  // 0.5 stands for 60
float PicturesPerSecond();                  // as it was saved, or what this device can do
}  // namespace Settings
