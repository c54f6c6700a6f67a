#include "characters/looks/face_parts.h"

#include "characters/looks/player_appearance.h"
#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(Mouth, Component) { FIELDS(MouthAnimations, StopMouth, Renderer, MouthEmpty) }
DESCRIBE(Chewing, Component) {
  FIELDS(Player, Appearance, Chins, HideItemKey, ChewCooldown, ChewDivide, Face, FaceChew, FaceChewDark, DarkFace)
}

// --- talking

void Mouth::StartSpeaking(float time) {
  speakTime = time;
  speakTimeTmp = 0;
  Speak = true;
}

void Mouth::StopSpeaking() {
  speakTimeTmp = speakTime;
  Speak = false;
}

void Mouth::frame() {
  Speak = speakTimeTmp < speakTime;
  if (MouthEmpty) MouthEmpty->object().Show(Speak);
  if (!Renderer) return;
  if (!Speak) {
    Renderer->Image = StopMouth;
    return;
  }
  speakTimeTmp += Clock::FrameTime();
  frameCooldownTmp -= Clock::FrameTime();
  if (frameCooldownTmp > 0) return;
  Renderer->Image = Chance::Pick(MouthAnimations);
  frameCooldownTmp = Chance::Real(0.01f, 0.1f);
}

// --- eating

void Chewing::started() {
  for (const Ref<Object>& chin : Chins) scaleTmp.push_back(chin ? chin->Scale() : Vec3(1, 1, 1));
  scaleGo = scaleTmp;
}

void Chewing::MouthChewing(float time) {
  chewingTime += time;
  IsCanChewing = true;
  if (!Player || !Player->Inventory) return;
  for (const std::string& key : HideItemKey)
    if (Player->Inventory->IsEquiped(key)) IsCanChewing = false;
}

void Chewing::frame() {
  if (!isShowChin && Face) FaceNormal = Face->Image;
  bool chews = chewingTime > 0;
  isShowChin = chews && IsCanChewing;
  ShowAll(Chins, isShowChin);
  if (!isShowChin && Face) Face->Image = FaceNormal;
  if (!chews) {
    chewingTime = 0;
    return;
  }
  moveChins();
  chewingTime -= Clock::FrameTime();
  if (!IsCanChewing || !Face) return;
  bool dark = Appearance && Ext::Has(DarkFace, Appearance->Face);
  Face->Image = dark ? FaceChewDark : FaceChew;
}

void Chewing::moveChins() {
  bool turn = chewTime >= ChewCooldown;
  chewTime = turn ? 0 : chewTime + Clock::FrameTime();
  for (size_t i = 0; i < Chins.size(); ++i) {
    if (turn)
      scaleGo[i] =
          scaleTmp[i] +
          Vec3(static_cast<float>(Chance::Whole(-10, 10)), static_cast<float>(Chance::Whole(-5, 5))) / ChewDivide;
    if (Chins[i]) Chins[i]->SetScale(Lerp(Chins[i]->Scale(), scaleGo[i], 0.5f));
  }
}
