#pragma once
#include <string>
#include <vector>

#include "engine/ui/graphics.h"
#include "persistence/game/character_manager.h"

class CharacterInventory;
class EnableDelay;
class FrameDrawing;
class GUIPopUp;
class Particles;
class PlayerAppearance;
class ShowTypeOfCharacter;
class TutorialShowPages;

// The page where the player chooses a character: shows one at a time on a figure, removes it, or begins its game.
class GUICharacterStart : public Component {
 public:
  Ref<PlayerAppearance> Previewer;  // the figure, with an inventory beside it
  Ref<Object> Card;                 // there whenever anybody is
  Ref<Object> CharacterInfoTab, CharacterInfo;
  Ref<Object> BTcreate, BTcreate2;  // to make a character: when there are some, and when there is none
  Ref<Object> BTremove, BTNextChar, BTPrevChar, BTplay, ButtonStart;
  Ref<GUIPopUp> RemovePopup;
  Ref<Label> CharacterName, CharacterLevel, TimeText, PlayTimeText;
  Ref<TutorialShowPages> tuto;
  Ref<Object> FXMaxLevel;
  Ref<ShowTypeOfCharacter> ShowType;
  Ref<Object> SmokeSpawn;  // template
  Ref<Object> AdvancedIcon;
  Ref<Particles> AdvancedFX;
  Ref<Object> WarningStarting;
  Ref<Object> SaveDisc, SaveDiscParrent;  // one falls down for each time the save was copied
  Ref<Image> ToggleBackHome;
  Ref<Object> CharacterPreviewerForRemove;
  Ref<EnableDelay> DelayButton;
  Ref<FrameDrawing> FrameDraw;

  std::vector<CharacterSet> CharacterList;
  int indexPreview = 0;
  bool Created = false;  // a character was just made

  const CharacterSet* Shown() const;  // the chosen one, or none

  // --- choosing (gui_character_start.cpp)
  void Reload();
  void Previewing();
  void ChangeLoad(int dir);
  void SaveLatestPreviewIndex();
  void OnCreateCharacter();
  void MustShowNewIndex();
  Routine ShowNewIndex();
  void ResetTimeColor();

  // --- beginning and removing (gui_character_start_game.cpp)
  void StartGame();
  void BackHome(bool sfx);
  void SetBackHome(bool back);
  void SetBackHome();
  void Remove();
  void ResetGame();

  void enabled() override;
  void started() override;
  void frame() override;
  void disabled() override;

 private:
  void showCardAtOnce();
  void previewNobody();
  void previewCharacter(const CharacterSet& shown);
  void showFlags(const std::string& uid);
  void dressFigure(const std::string& uid);
  void describe(const CharacterSet& shown);
  void defaultBackHome(const std::string& uid);
  void fadeInPlayTime();
  void dropDiscs(const std::string& uid);
  void removeDiscs();
  Routine reloadSoon();
  Routine showInfoTabSoon();
  Routine turnPage();
  Routine starting();
  Routine removing();
  Routine askAgainToReset();
  void resetAll();
  Ref<Object> figure() const;

  Ref<CharacterInventory> inventory;
  bool backHome = false, loaded = false, starting_ = false, removing_ = false;
  std::string seePlayerUID = "UID", seeUIDTmp;
  int GamePassed = -1;
};

// The marks of a finished game in the menu.
void HideWinFlags();
