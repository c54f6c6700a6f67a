#include "persistence/game/character_manager.h"

#include <algorithm>

#include "characters/looks/player_appearance.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/ext/waiting.h"
#include "core/game_data.h"
#include "core/store/identifiers.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/objects/find.h"
#include "menus/characters/frame_drawing.h"
#include "menus/characters/gui_character_start.h"
#include "persistence/online/game_services.h"

DESCRIBE(CharacterManager, Component) {
  FIELDS(BaseHair, Faces, Eyes, Hairs, StartSTR, StartINT, StartAGI, StartPoint, STR, INT, AGI, SoundRemove)
}

void CharacterManager::started() { PermadeathList = SaveTool::GetString("PERMADEATH"); }

// --- the roster
bool CharacterManager::IsPermadeath(const std::string& key) {
  PermadeathList = SaveTool::GetString("PERMADEATH");
  return key.empty() || Ext::Has(Ext::ReadList(PermadeathList), key);
}

bool CharacterManager::Create(Ref<PlayerAppearance> newplayer, const std::string& playername, int32_t gameMode) {
  return RegisterPlayer(Quorvel.GetUniqueID(), newplayer ? newplayer->GetAppear() : "", playername, gameMode);
}

bool CharacterManager::RegisterPlayer(const std::string& uid, const std::string& appear, const std::string& name,
                                      int32_t gameMode) {
  SaveTool::SetInt(uid, 0);
  SaveTool::SetString(uid + "_APPEAR", appear);
  SaveTool::SetString(uid + "_NAME", name);
  SaveTool::SetInt(uid + "_MODE", gameMode);
  SaveTool::SetInt(uid + "_STR", STR + StartSTR);
  SaveTool::SetInt(uid + "_AGI", AGI + StartAGI);
  SaveTool::SetInt(uid + "_INT", INT + StartINT);

  std::string all = SaveTool::GetString("CHAR") + uid + ",";
  SaveTool::SetString("CHAR", all);
  auto living = std::ranges::count_if(Ext::ReadList(all), [&](const std::string& one) { return !IsPermadeath(one); });
  SaveTool::SetInt("CHARINDEX", std::max(0, static_cast<int32_t>(living) - 1));  // the new one is chosen
  return true;
}

std::vector<CharacterSet> CharacterManager::GetPlayers() const {
  std::vector<std::string> ended = Ext::ReadList(SaveTool::GetString("PERMADEATH"));
  std::vector<CharacterSet> players;
  for (const std::string& uid : Ext::ReadList(SaveTool::GetString("CHAR"))) {
    std::string name = SaveTool::GetString(uid + "_NAME");
    if (name.empty() || Ext::Has(ended, uid)) continue;
    players.push_back(
        {uid, SaveTool::GetString(uid + "_APPEAR"), SaveTool::GetInt(uid + "_LEVEL"), name, GameModeOf(uid)});
  }
  return players;
}

int32_t CharacterManager::GameModeOf(const std::string& uid) {
  const int32_t mode = SaveTool::GetInt(uid + "_MODE");
  return mode >= 0 && mode <= 3 ? mode : 0;
}

bool CharacterManager::SelectPlayer(const std::string& uid) {
  if (Quorvel.playerManager) Quorvel.playerManager->PlayerUID = uid;
  return true;
}

// --- removed by the player
bool CharacterManager::Remove(const CharacterSet& character) { return RemovePlayer(character.UID); }

bool CharacterManager::RemovePlayer(const std::string& uid) {
  Log::Info("<color=red>Remove</color> Player");
  Quorvel.Play2DSound(SoundRemove, true);
  SaveTool::SetString("REMOVEDCHAR", SaveTool::GetString("REMOVEDCHAR") + uid + ",");

  std::vector<std::string> all = Texts::Split(SaveTool::GetString("CHAR"), ',');
  bool had = !uid.empty() && std::erase(all, uid) > 0;
  if (had) SaveTool::SetString("CHAR", Texts::Join(all, ",") + ",");  // a list that is there, even with nobody in it
  Run(removeKeyDelay(uid));
  Quorvel.GenerateNewSaveID();  // by which other devices learn of it
  return had;
}

Routine CharacterManager::removeKeyDelay(std::string uid) {
  co_await Seconds(0.1f);
  Waiting waiting("character");
  co_await Seconds(1);
  RemoveDataOfCharacterKeys(uid);
}

// Ends a removal that was cut short.
void CharacterManager::DeleteRemovedCharacters() {
  for (const std::string& uid : Ext::ReadList(SaveTool::GetString("REMOVEDCHAR"))) {
    if (!SaveTool::HasKey(uid + "_APPEAR")) continue;
    Log::Info("<color=yellow>", uid, "</color> still in Saved File");
    RemoveDataOfCharacterKeys(uid);
  }
}

// --- ended for good
void CharacterManager::PermaDeath(const std::string& uid) {
  Log::Info("<color=red> Permadeath </color>", uid);
  RemoveDataOfCharacterKeys(uid);
  SaveTool::SetInt("CHARINDEX", 0);
  if (!IsPermadeath(uid)) SaveTool::SetString("PERMADEATH", PermadeathList += uid + ",");
  Run(warpToPermadeathScene(3));
}

Routine CharacterManager::warpToPermadeathScene(float t) {
  co_await Seconds(t);
  if (Quorvel.sceneLoader) Quorvel.sceneLoader->BackToPermaDeath();
}

// --- what the save knows of one character
void CharacterManager::RemoveDataOfCharacterKeys(const std::string& uid) { Run(deletingKeys(uid)); }

Routine CharacterManager::deletingKeys(std::string uid) {
  showNextCharacter();
  Notice("Character Removed!", "ลบตัวละครแล้ว!", GameIcon(&GameData::PlayerIcon), "remove_" + uid, 5);
  co_await EndOfFrame();
  for (const std::string& key : SaveTool::GetKeys())
    if (BelongsTo(key, uid)) SaveTool::DeleteKey(key);
  if (Quorvel.Services) co_await Quorvel.Services->UploadSaveFile(true, true);  // the copy is to forget it too
}

void CharacterManager::showNextCharacter() {
  if (Ref<FrameDrawing> frame = Find::First<FrameDrawing>()) {
    frame->ResetNull();
    std::vector<std::string> all = Ext::ReadList(SaveTool::GetString("CHAR"));
    int32_t index = SaveTool::GetInt("CHARINDEX");
    if (index > static_cast<int32_t>(all.size())) index = 0;
    if (index >= 0 && index < static_cast<int32_t>(all.size()))
      frame->ApplyDrawScene(SaveTool::GetString(all[static_cast<size_t>(index)] + "_PLAYERMAP"));
  }
  Ref<GUICharacterStart> page = Find::First<GUICharacterStart>();
  if (page && page->CharacterPreviewerForRemove) page->CharacterPreviewerForRemove->Show(true);
}
