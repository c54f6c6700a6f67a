#include "skills/objects/skill_base.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(SkillBase, Component) {
  FIELDS(ActiveFirst, SkillValues, SkillName, SkillKey, LifeTime, Pose, IsRageEyes, Team, HitCount, SoundFX,
         SoundFXMult, SoundStartUsing, SoundUsingMult, BoundSound, SoundBoundMult, VolumeMult, SourceAudio)
  METHODS(ApplyValues, PlaySoundStartUsing, PlaySoundFX, PlayBoundSoundFX, PlaySoundFXAtPlayer)
}
DESCRIBE(MultipleSkill, Component) { FIELDS(SkillKey) }

void SkillBase::Inz() {
  if (!SkillValues) return Log::Info("Skill Value is <color=red>Null</color>");
  TimeTmp = 0;
  LifeTime = SkillValues->SkilledDuration;
}

const SkilledValuesData& SkillBase::Values() const {
  static constexpr SkilledValuesData kNone;
  return SkillValues ? *SkillValues : kNone;
}

void SkillBase::begin() {
  Inz();
  PlaySoundStartUsing();
}

void SkillBase::beginOnce(float seconds) {
  begin();
  object().Destroy(seconds);
}

void SkillBase::gatherHit(float range) {
  NpcHitted.clear();
  for (const Ref<Object>& npc : Targets::Creatures().NotOfTeam(Team).Within(range, object().Position()))
    if (HitCount == 0 || std::ssize(NpcHitted) <= HitCount) NpcHitted.push_back(npc->Get<CharacterSystem>());
}

bool SkillBase::liveOn() {
  if (TimeTmp >= LifeTime) {
    object().Destroy();
    return false;
  }
  TimeTmp += GameFrameTime();
  return true;
}

void SkillBase::BuffUpdate() {
  if (Clock::Now() <= buffTimeTmp + 1 || Quorvel.TimeScale <= 0) return;
  buffTimeTmp = Clock::Now();
  if (!user && object().Parent()) user = object().Parent()->Get<CharacterSystem>();
  if (!user) return;
  const SkilledValuesData& v = Values();
  CharacterStatus& status = user->Status;
  const float health = v.SkilledHealthRegen + v.SkilledHealthRegenPercent * user->HealthPointMax;
  if (health > 0 && Quorvel.emotion)
    Quorvel.emotion->SpawnPopUpText("+" + Numbers::Short(health, 2), object().Position() + Vec3(0, 2), Colors::Green,
                                    false, false, 3);
  Heal(*user, health);
  status.Infected -= v.SkilledHeal;
  status.Energy += v.SkilledEnergyRegen + v.SkilledEnergyRegenPercent * status.EnergyMax;
  status.Food += v.SkilledFoodRegen + v.SkilledFoodRegenPercent * status.FoodMax;
}

// --- sounds

void SkillBase::PlaySoundStartUsing() { play(SoundStartUsing, SoundUsingMult, SoundUsingMult); }
void SkillBase::PlaySoundFX() { play(SoundFX, SoundFXMult, SoundFXMult); }
void SkillBase::PlayBoundSoundFX() { play(BoundSound, SoundBoundMult, SoundBoundMult * SoundFXMult); }

void SkillBase::play(const std::vector<Sound>& clips, float volume, float sourceVolume) {
  if (clips.empty()) return;
  if (!SourceAudio) return PlayOneOf(clips, object().Position(), volume, 0);
  SourceAudio->Volume = sourceVolume * VolumeMult * Quorvel.SFXVolume;
  SourceAudio->Clip = Chance::Pick(clips);
  SourceAudio->Play();
}

void SkillBase::PlaySoundFXAtPlayer() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (SoundFX.empty() || !player) return;
  player->audioSource = player->Get<SoundSource>();
  if (!player->audioSource) return;
  player->audioSource->Clip = Chance::Pick(SoundFX);
  player->audioSource->Volume = SoundFXMult * Quorvel.SFXVolume * 0.25f;
  player->audioSource->Play();
}
