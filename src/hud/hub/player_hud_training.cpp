#include <cmath>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "hud/panels/gui_status.h"
#include "hud/panels/trained_stats.h"
#include "hud/player_hud.h"
#include "hud/widgets/value_bar.h"

// A book or a workout trains a stat: it takes a second, and is lost if a window opens meanwhile.

void PlayerHUD::AddingStatus(int type, float addingValue) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!StatusAdder || !player) return;
  StatusAdder->object().Show();
  StatusAdder->StateType = type;
  AddingValue = ValueAdding{type, addingValue};
  if (const TrainedStat* stat = TrainedStat::Of(type); stat && StatusAdder->Value)
    StatusAdder->Value->CustomText = Numbers::Grouped(player->Status.*stat->level);
  valueCounter_ = 0;
}

void PlayerHUD::cancelAddingStatus() {
  valueCounter_ = 0;
  AddingValue.reset();
  if (StatusAdder) StatusAdder->Close();
}

void PlayerHUD::train() {
  if (!AddingValue) return;
  if (IsDialogOpenned() || !Quorvel.Player())
    cancelAddingStatus();
  else if (valueCounter_ < 1)
    valueCounter_ += Clock::FrameTime();
  else
    finishTraining();
  if (StatusAdder) SetBar(StatusAdder->Value, valueCounter_, 1);
}

void PlayerHUD::finishTraining() {
  const TrainedStat* stat = TrainedStat::Of(AddingValue->Type);
  if (stat) Quorvel.Player()->Status.*stat->experience += AddingValue->Value;
  Quorvel.AddActionText(
      Str(stat ? Tr(stat->training, stat->trainingThai) : "", " + ", Numbers::ToInt(std::ceil(AddingValue->Value))),
      GameIcon(&GameData::BookIcon), Str(Chance::Whole(0, 1000)), 3, false);
  cancelAddingStatus();
  Quorvel.PlayBookSound();
}
