#include "world/sea/pirate_ship.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "npcs/character/npc_character.h"

DESCRIBE(PirateShip, Component) {
  FIELDS(Enabled, Barrels, ShootingPoint, Bullet, Aim, ShootFX, ShootSFX, ShootDelay, RandomRanged, PiratePerson,
         PirateRangedPerson, Spawner, PirateCount, SpawnTimeDelay, OnBoatDoor, TeleportFX)
  METHODS(OnSaveGame, PirateKilled, PirateJackKilled)
}
DESCRIBE(BulletCannon, Component) { FIELDS(Damage, Ranged, ExplosionFX, ExplosionSFX) }

namespace {
std::string toComeKey() { return Quorvel.PlayerUID() + "_PIRATESPAWN"; }
std::string onDeckKey() { return Quorvel.PlayerUID() + "_PIRATESPAWNSLEFT"; }
}  // namespace

void PirateShip::started() {
  constexpr size_t kFullDeck = 100;
  SpawnCounter = std::min(SaveTool::GetInt(toComeKey(), PirateCount), PirateCount);
  const std::string text = SaveTool::GetString(onDeckKey());
  Log::Info("Load pirate <color=yellow>", text, "</color>\n count <color=yellow>", SpawnCounter, "</color>");
  std::vector<std::string> onDeck = Ext::ReadList(text);
  onDeck.resize(std::min(onDeck.size(), kFullDeck));
  for (const std::string& key : onDeck)
    if (key == "PIRATE" || key == "PIRATE_R")
      board(key == "PIRATE" ? PiratePerson : PirateRangedPerson, static_cast<float>(Chance::Whole(-10, 10)));
}

void PirateShip::OnSaveGame() const {
  std::string onDeck;
  for (const Ref<NPCCharacter>& pirate : crew)
    if (pirate && pirate->IsAlive) onDeck += pirate->NPCKey + ",";
  SaveTool::SetString(onDeckKey(), onDeck);
  Log::Info("Save pirate Spawned <color=yellow>", onDeck, "</color>");
  SaveTool::SetInt(toComeKey(), SpawnCounter);
  Log::Info("Save pirate Count <color=yellow>", SpawnCounter, "</color>");
}

void PirateShip::frame() {
  if (SpawnCounter <= 0) Enabled = false;
  if (Quorvel.TimeScale <= 0) return;
  landShots();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (Enabled && Quorvel.IsPlayerLoaded() && player && player->IsAlive) raid();
  Show(OnBoatDoor, !Enabled && !Find::FirstTagged("Enemy"));
  if (IsShown(OnBoatDoor) && TeleportFX && !TeleportFX->IsPlaying()) TeleportFX->Play();
}

void PirateShip::raid() {
  spawnPirate(Chance::Whole(0, 2));
  if (ShootingPoint) ShootingPoint->SetPosition(Quorvel.Player()->object().Position());
  shootCounter += Clock::FrameTime();
  if (shootCounter < ShootDelay) return;
  shootCounter = 0;
  shooting();
}

// --- the crew

void PirateShip::spawnPirate(int index) {
  spawnTimeCounter += Clock::FrameTime();
  if (spawnTimeCounter < SpawnTimeDelay) return;
  board(index == 0 ? PiratePerson : PirateRangedPerson, 0);
  spawnTimeCounter = 0;
  --SpawnCounter;
}

void PirateShip::board(const Ref<Object>& pirate, float aside) {
  if (!pirate || !Spawner) return;
  if (const Ref<Object> boarder = Object::Copy(pirate, Spawner->Position() + Vec3(aside, 0), 0))
    crew.push_back(boarder->Get<NPCCharacter>());
}

// --- the cannons

void PirateShip::shooting() {
  if (const Ref<Object> barrel = Chance::Pick(Barrels)) SpawnEffect(ShootFX, barrel->Position(), 3);
  PlayOneOf(ShootSFX, object().Position());
  if (!ShootingPoint) return;
  const Vec2 aim = ShootingPoint->Position().xy() + Vec2(Chance::Real(-RandomRanged, RandomRanged), 0);
  BulletShooted shot;
  shot.ShootedPoint = {Facade::FindGround(aim + Vec2(0, 1)).value_or(aim), ShootingPoint->Depth()};
  shot.Aimer = SpawnEffect(Aim, shot.ShootedPoint);
  if (shot.Aimer) shot.Aimer->SetScale(1.5f);
  shootedDelay.push_back(shot);
}

void PirateShip::landShots() {
  std::erase_if(shootedDelay, [this](const BulletShooted& shot) {
    if (shot.Delay > 0) return false;
    SpawnEffect(Bullet, shot.ShootedPoint, 3);
    if (shot.Aimer) shot.Aimer->Destroy();
    return true;
  });
  for (BulletShooted& shot : shootedDelay) {
    shot.Delay -= Clock::FrameTime();
    if (shot.Aimer) shot.Aimer->SetScale(std::max(shot.Aimer->Scale().x - Clock::FrameTime(), 0.01f));
  }
}

void BulletCannon::created() {
  const Vec3 place = object().Position();
  for (const Ref<Collider>& collider : Physics::InCircle(place.xy(), Ranged)) {
    DamagePackage hit;
    hit.Damage = Chance::Real(Damage / 2, Damage);
    hit.MinimumDamage = Damage / 2;
    hit.Team = kEnemyTeam;  // pirates are spared
    hit.PureDamage = true;
    hit.Type = DamagesType::Any;
    if (collider) collider->object().SendUpward("ApplyDamage", Argument::Record(hit));
  }
  SpawnEffect(Chance::Pick(ExplosionFX), place, 3);
  PlayOneOf(ExplosionSFX, place);
  object().Destroy();
}
