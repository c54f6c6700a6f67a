#include "core/ext/effects.h"

#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "hud/feedback/emotion_manager.h"

void PlayOneOf(const std::vector<Sound>& sounds, Vec3 place, float volume, int priority) {
  if (Sound sound = Chance::Pick(sounds)) Quorvel.Play3DSound(sound, place, Quorvel.SFXVolume * volume, priority);
}

Ref<Object> SpawnEffect(const Ref<Object>& effect, Vec3 place, float life, const Ref<Object>& parent) {
  if (!effect) return {};
  Ref<Object> copy = Object::Copy(effect, place, parent);
  if (copy && life > 0) copy->Destroy(life);
  return copy;
}

void PopWord(std::string_view text, Vec3 place, Color color, float size) {
  if (Quorvel.HasFX && Quorvel.emotion) Quorvel.emotion->SpawnPopUpText(text, place, color, false, true, size);
}

Picture GameIcon(Picture GameData::*icon) { return Quorvel.gameData ? *Quorvel.gameData.*icon : Picture(); }

void Notice(std::string_view english, std::string_view thai, const Picture& icon, std::string_view id, float life,
            bool permanent) {
  Quorvel.AddActionText(IsEnglish() ? english : thai, icon, id, life, permanent);
}
