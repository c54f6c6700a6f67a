#include "world/interaction/teleporter.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/sound/sound_behaviours.h"
#include "core/travel/player_manager.h"
#include "engine/physics/collider.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "world/vehicles/bike.h"

DESCRIBE(Teleporter, Component) {
  FIELDS(spawner, EnterScene, TimeTravel)
  METHODS(Warp, ApplyKey)
}
DESCRIBE(OnlyEnter, Component) { FIELDS(Collider, SoundFX, Boxer, OutFace, PushSpeed) }
DESCRIBE(WarpBack, Component) { FIELDS(BackPoint) }

void Teleporter::touchBegan(const Touch& touch) {
  if (touch.OtherObject->HasTag("Player")) Warp("");
}

void Teleporter::Warp(const std::string& sceneKey) {
  if (spawner && Quorvel.playerManager) Quorvel.playerManager->Teleport(EnterScene, TimeTravel, sceneKey);
}

void Teleporter::ApplyKey(const std::string& key) {
  if (spawner) spawner->SceneKey = key;
}

void OnlyEnter::started() {
  if (!Boxer || !Boxer->AI) return;
  Boxer->AI->TargetPosition = Boxer->AI->StayPosition = Boxer->object().Position();
  Boxer->AI->IsStop = true;
}

void OnlyEnter::touchBegan(const Touch& touch) {
  if (touch.OtherObject->HasTag("Player")) {
    enterPoint = touch.OtherObject->Position();
    touch.OtherObject->SetPosition(enterPoint + Vec3{OutFace * PushSpeed, 0, 0});
    if (playCount <= 0) {
      Entered = true;
      if (SoundFX) {
        ++playCount;
        SoundFX->PlayAgain();
      }
    }
  }
  if (Collider) Collider->object().Hide();
}

void OnlyEnter::touchEnded(const Touch& touch) {
  if (!touch.OtherObject) return;
  const float x = touch.OtherObject->Position().x;
  if (OutFace > 0 ? x < enterPoint.x : x > enterPoint.x) {
    Log::Info("Out <color=red>wrong</color> way ", OutFace > 0 ? 1 : -1);
    return;
  }
  if (Collider) Collider->object().Show();
  if (!Entered || !Boxer || !Boxer->AI || !Quorvel.Player()) return;
  Boxer->AI->ChoosedEnemy = Quorvel.Player();
  Boxer->AI->IsStop = false;
}

void WarpBack::touchBegan(const Touch& touch) {
  const Ref<Bike> bike = touch.OtherObject->Root()->Get<Bike>();
  const Ref<Object> ridden = touch.OtherObject->Parent();
  if (bike && bike->Rided && ridden && BackPoint) ridden->SetPosition(BackPoint->Position());
}
