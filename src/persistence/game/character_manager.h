#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

class PlayerAppearance;

// A saved character as the menu lists it.
struct CharacterSet {
  std::string UID, APPEARANCE;
  int32_t LEVEL = 0;
  std::string NAME;
  int32_t GameMode = 0;
};

// The saved characters: makes them, lists them, removes them, and ends them for good. Also the looks they choose from.
class CharacterManager : public Component {
 public:
  Picture BaseHair;
  std::vector<Picture> Faces, Eyes, Hairs;
  int32_t StartSTR = 1, StartINT = 1, StartAGI = 1;
  int32_t StartPoint = 10;  // for the player to spread
  int32_t STR = 1, INT = 1, AGI = 1;
  std::string PermadeathList;
  std::vector<std::string> RemovedName;
  Sound SoundRemove;

  bool Create(Ref<PlayerAppearance> newplayer, const std::string& playername, int32_t gameMode);
  bool RegisterPlayer(const std::string& uid, const std::string& appear, const std::string& name, int32_t gameMode);
  std::vector<CharacterSet> GetPlayers() const;
  static int32_t GameModeOf(const std::string& uid);  // an unknown one is 0: no death is for good by mistake
  bool SelectPlayer(const std::string& uid);
  bool IsPermadeath(const std::string& key);
  bool Remove(const CharacterSet& character);
  bool RemovePlayer(const std::string& uid);
  void PermaDeath(const std::string& uid);
  void RemoveDataOfCharacterKeys(const std::string& uid);
  void DeleteRemovedCharacters();

  void enabled() override { DeleteRemovedCharacters(); }
  void started() override;

 private:
  Routine removeKeyDelay(std::string uid);
  Routine deletingKeys(std::string uid);
  Routine warpToPermadeathScene(float t);
  void showNextCharacter();
};
