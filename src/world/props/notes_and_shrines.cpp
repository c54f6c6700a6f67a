#include "world/props/notes_and_shrines.h"

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(Shrine, DamageManager) {
  FIELDS(HearthEffect, SFX)
  METHODS(GetHappy, OnLoadSaveGame, ApplyOnSaveGame)
}
DESCRIBE(DonateBox, Component) { METHODS(Select) }
DESCRIBE(BookForRead, Component) {
  FIELDS(ExpGiveMax, PaperFX)
  METHODS(Read)
}
DESCRIBE(NoteObject, Component) {
  FIELDS(Text, TextENG)
  METHODS(Select)
}
DESCRIBE(ClosedHappyness, Component) { FIELDS(HappynessMin, HappynessMax, Distance, TimeRate) }

// --- the shrine

static std::string shrineHealthKey() { return "SAN_HP_" + Quorvel.PlayerUID(); }

void Shrine::enabled() {
  restScale_ = object().Scale();
  restTurn_ = object().Rotation();
  OnLoadSaveGame();
}

void Shrine::OnLoadSaveGame() {
  if (SaveTool::HasKey(shrineHealthKey())) HealthPoint = SaveTool::GetFloat(shrineHealthKey());
  if (HealthPoint <= 0) object().Hide();
}

void Shrine::ApplyOnSaveGame() {
  if (Quorvel.playerManager) SaveTool::SetFloat(shrineHealthKey(), HealthPoint);
}

void Shrine::ApplyDamage(DamagePackage& dm) {
  PlayOneOf(HitedSound, object().Position());
  object().SetScale({restScale_.x * Chance::Real(1, 2), restScale_.y * Chance::Real(1, 2), object().Scale().z});
  object().SetRotation(Chance::Real(-50, 50));
  DamageManager::ApplyDamage(dm);
  for (const Ref<Shrine>& other : Find::All<Shrine>()) other->HealthPoint = HealthPoint;
  if (HealthPoint <= 0) ApplyOnSaveGame();  // it won't be there for the next save
}

void Shrine::frame() {
  object().SetScale(Lerp(object().Scale(), restScale_, 0.1f));
  object().SetRotation(LerpAngle(object().Rotation(), restTurn_, 0.95f));
}

void Shrine::GetHappy() {
  Quorvel.Play2DSound(Chance::Pick(SFX));
  SpawnEffect(HearthEffect, object().Position(), 3);
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) player->ApplyHappyness(Chance::Real(0, 0.1f));
  if (!Quorvel.HUD) return;
  Quorvel.HUD->CloseAll();
  Quorvel.HUD->BackToFocusPlayer();
}

// --- giving, reading, resting

void DonateBox::Select() {
  LastDonation = Chance::Whole(1, 10);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const auto amount = static_cast<float>(LastDonation);
  if (!player || !player->Inventory || !player->Inventory->CanPay(amount)) return;
  player->ApplyHappyness(amount / 50);
  player->Inventory->Money -= LastDonation;
  Quorvel.AddScore("donate", LastDonation);
  PopWord(Str("-", LastDonation), object().Position(), Colors::Yellow, 5);
  Quorvel.PlayMoneySound();
}

void BookForRead::Read() {
  constexpr int kLearning = 2;
  Quorvel.PlayPaperSound();
  if (!Quorvel.Player()) return;
  if (Quorvel.HUD) Quorvel.HUD->AddingStatus(kLearning, Chance::Real(0.25f * ExpGiveMax, ExpGiveMax));
  Run(Later(1, [this] {
    if (PaperFX) PaperFX->Play();
    Quorvel.PlayPaperSound();
  }));
}

void NoteObject::Select() {
  if (Quorvel.HUD) Quorvel.HUD->ShowNote(Tr(TextENG, Text));
}

void ClosedHappyness::frame() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (Quorvel.TimeScale <= 0 || !player || ::Distance(player->object().Position(), object().Position()) >= Distance)
    return;
  if (!CountTo(timer_, TimeRate)) return;
  if (Quorvel.relationshipManager && Quorvel.npcManger)
    player->ApplyHappyness(Chance::Real(HappynessMin, HappynessMax));
}
