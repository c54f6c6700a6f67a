#include "characters/looks/player_appearance.h"

#include "characters/looks/job_icon.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/texts.h"
#include "engine/drawing/particles.h"
#include "engine/storage/save_store.h"
#include "items/inventory/character_inventory.h"
#include "persistence/game/character_manager.h"
#include "quests/achievements/achievement_system.h"

DESCRIBE(PlayerAppearance, Component) {
  FIELDS(Parts, Face, Eye, Hair, GameMode, WinnerButton, AdvancedFX, AdvancedFlag, AdvancedFlagFinal, WinnerFlag,
         WinnerFlagFinal, WinFlagSimple, EffectMaxLevel, BrutalObj, Job)
  METHODS(rating)
}

namespace {
// An index that no longer names a picture leaves the present one.
void drawPart(const std::vector<Ref<Sprite>>& parts, size_t part, const std::vector<Picture>& pictures, int index) {
  if (part < parts.size() && parts[part] && index >= 0 && static_cast<size_t>(index) < pictures.size())
    parts[part]->Image = pictures[static_cast<size_t>(index)];
}
}  // namespace

void PlayerAppearance::started() { MyInventory = Get<CharacterInventory>(); }

void PlayerAppearance::frame() {
  if (!AdvancedFX) return;
  if (Quorvel.GameMode < 2)
    AdvancedFX->Stop();
  else if (!AdvancedFX->IsPlaying())
    AdvancedFX->Play();
}

std::string PlayerAppearance::GetAppear() const { return Str(Face, ",", Eye, ",", Hair); }

void PlayerAppearance::SetAppear(const std::string& data, const std::string& suffix) {
  std::vector<std::string> indices = Texts::Split(data, ',');
  if (indices.size() >= 3) {
    Face = Numbers::IntOr0(indices[0]);
    Eye = Numbers::IntOr0(indices[1]);
    Hair = Numbers::IntOr0(indices[2]);
  }
  if (Job) Job->UpdateJob(suffix);
}

void PlayerAppearance::ApplyAppear(bool) { Draw(Parts, Face, Eye, Hair); }

void PlayerAppearance::Draw(const std::vector<Ref<Sprite>>& parts, int face, int eye, int hair) {
  if (!Quorvel.character) return;
  drawPart(parts, 0, Quorvel.character->Faces, face);
  drawPart(parts, 1, Quorvel.character->Eyes, eye);
  drawPart(parts, 2, Quorvel.character->Hairs, hair);
}

// --- what the character has reached, on its figure in the menu

void PlayerAppearance::hideFlags() {
  for (const Ref<Object>& flag :
       {WinnerFlag, WinnerFlagFinal, AdvancedFlagFinal, WinFlagSimple, WinnerButton, AdvancedFlag})
    Show(flag, false);
}

void PlayerAppearance::PassedLevel(int level, int mode) {
  hideFlags();
  if (mode == 0) Show(WinFlagSimple, level > 2);
  if (mode == 1) showFinished(WinnerFlag, WinnerFlagFinal, level, "ACHIEVEMENT_1_9");
  if (mode == 2) showFinished(AdvancedFlag, AdvancedFlagFinal, level, "ACHIEVEMENT_1_26");
}

void PlayerAppearance::showFinished(Ref<Object> reached, Ref<Object> finished, int level, const char* achievement) {
  Show(reached, level > 0);
  if (level < 3) return;
  Show(WinnerButton, Quorvel.IsInternetReached());
  Show(finished);
  Achieve(achievement);
}

void PlayerAppearance::BrutalOn(bool on) { Show(BrutalObj, on); }

// Players are asked once, ever.
void PlayerAppearance::rating() {
  if (Storage::Setting("storePage").empty()) return;
  if (SaveTool::GetInt("RATED") > 0) {
    Log::Info("Already asked for rate");
    return;
  }
  Log::Info("<color=#3dfc03>Must Rate this Game</color>");
  if (Quorvel.gameData) Quorvel.gameData->RateThisGame();
  SaveTool::SetInt("RATED", 1);
}
