#include "hud/feedback/emotion_manager.h"

#include "characters/damage/sand_bag.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/shapes.h"
#include "engine/time/clock.h"
#include "hud/widgets/curve.h"
#include "world/effects/faders.h"

DESCRIBE(FXTextUp, Component) {
  FIELDS(TextMeshObj, Fx, ScaleCurve, ScaledCurve, LifeTime, FontSize, SpeedXRandom, Gravity, Fader)
}
DESCRIBE(EmotionHUD, Component) {
  FIELDS(Owner, Offset)
  METHODS(OnActivated)
}
DESCRIBE(EmotionManager, Component) {
  FIELDS(DamageHud, Emotions, DamageText, CriDamageText, CreatureCriDamageText, PopUpText, PopUpTextNOL, MissText,
         BloodEffects, BloodDuration, TimeShowNumFX)
}

namespace {
constexpr float kNumberSpeed = 10, kNumberSize = 7, kCriticalSize = 8;
constexpr float kUnitsPerSize = 0.07f;
}  // namespace

// --- rising texts

void FXTextUp::created() { scaleTmp = object().Scale(); }

void FXTextUp::Pop(std::string_view text, float speedY, Color color, bool Xpos) {
  if (TextMeshObj) {
    TextMeshObj->Text = text;
    TextMeshObj->Tint = color;
    TextMeshObj->FontSize = FontSize * kUnitsPerSize;
  }
  SpeedY = speedY;
  speedX = Xpos ? Chance::Real(-SpeedXRandom, SpeedXRandom) : 0;
}

void FXTextUp::UpdateText(std::string_view text, float lifeTime) {
  if (Fader) Fader->RestartFade();
  LifeTime = lifeTime;
  timeCount = 0;
  if (TextMeshObj) TextMeshObj->Text = text;
}

float FXTextUp::scaleNow() const {
  const float share = LifeTime > 0 ? timeCount / LifeTime : 1;
  return CurveAt(ScaleCurve, share * (static_cast<float>(ScaleCurve.size()) - 1));
}

void FXTextUp::frame() {
  float time = Clock::FrameTime();
  if (LifeTime <= 0) {
    object().Destroy();
    return;
  }
  LifeTime -= time;
  timeCount += time;
  if (TextMeshObj) TextMeshObj->FontSize = FontSize * kUnitsPerSize;
  if (ScaledCurve) object().SetScale(scaleTmp * scaleNow());

  SpeedY -= Gravity * time;
  Vec3 way(speedX * time, SpeedY * time);
  if (!ParrentObject) {
    object().SetPosition(object().Position() + way);
    return;
  }
  object().SetPosition(ParrentObject->Position() + Offset);
  Offset += way;
  Offset.y = std::min(Offset.y, 2.0f);
}

// --- icons over heads

void EmotionHUD::lateFrame() {
  if (Owner)
    object().SetPosition(Owner->Position() + Offset);
  else if (!object().Parent())
    object().Destroy();
  object().SetRotation(0);
}

Ref<Object> EmotionManager::SpawnEmotion(std::string_view emoname, Ref<Object> parent, Vec3 offset, bool isstatic) {
  if (!parent) return {};
  for (const Ref<Object>& form : Emotions) {
    if (!form || form->Name() != emoname) continue;
    Ref<Object> icon = SpawnEffect(form, parent->Position() + offset);
    if (!icon) return {};
    icon->SetRotation(0);
    if (Ref<EmotionHUD> floating = icon->Get<EmotionHUD>(); floating && !isstatic) {
      floating->Owner = parent;
      floating->Offset = offset;
    } else {
      icon->SetParent(parent);  // which keeps its size
    }
    return icon;
  }
  return {};
}

Ref<Object> EmotionManager::SpawnEmotion(std::string_view emoname, Ref<Object> parent, Vec3 offset, float lifetime,
                                         bool isstatic) {
  Ref<Object> icon = SpawnEmotion(emoname, parent, offset, isstatic);
  if (icon) icon->Destroy(lifetime);
  return icon;
}

void EmotionManager::Emotioning(std::string_view emoname, Ref<Object>& receiver, bool isExist, Ref<Object> parent,
                                Vec3 offset, bool isstatic) {
  if (isExist && !receiver) receiver = SpawnEmotion(emoname, parent, offset, isstatic);
  if (isExist || !receiver) return;
  receiver->Destroy();
  receiver = {};
}

// --- numbers and words

Ref<FXTextUp> EmotionManager::throwUp(const Ref<Object>& form, std::string_view text, Vec3 position, Color color,
                                      float size) {
  Ref<Object> thrown = SpawnEffect(form, position, TimeShowNumFX);
  Ref<FXTextUp> number = thrown ? thrown->Get<FXTextUp>() : nullptr;
  if (!number) return {};
  if (size > 0) number->FontSize = size;
  number->LifeTime = TimeShowNumFX;
  number->Pop(text, kNumberSpeed, color);
  return number;
}

void EmotionManager::splash(Vec3 position, Color bloodColor, int bloodType, bool hasBlood) {
  if (!hasBlood || !Quorvel.HasBlood || bloodType < 0 || static_cast<size_t>(bloodType) >= BloodEffects.size()) return;
  if (Ref<Object> blood = SpawnEffect(BloodEffects[static_cast<size_t>(bloodType)], position, BloodDuration))
    blood->SendUpward("ApplyBloodColor", bloodColor);
}

void EmotionManager::SpawnMissText(std::string_view text, Vec3 position) {
  const Ref<Object> thrown = SpawnEffect(MissText, position);
  if (const Ref<FXTextUp> word = thrown ? thrown->Get<FXTextUp>() : nullptr)
    word->Pop(text, kNumberSpeed, Colors::White);
}

void EmotionManager::SpawnDamageText(std::string_view text, Vec3 position, Ref<Object>, Color textColor,
                                     Color bloodColor, int bloodType, bool hasBlood) {
  if (Quorvel.HasFX) throwUp(DamageText, text, position, textColor, kNumberSize);
  splash(position, bloodColor, bloodType, hasBlood);
}

void EmotionManager::SpawnCriticalDamageText(std::string_view text, Vec3 position, int, Color bloodColor, int bloodType,
                                             bool hasBlood) {
  Quorvel.Eq(0.3f, 1);
  if (Quorvel.HasFX) throwUp(CriDamageText, text, position, Colors::Yellow, kCriticalSize);
  splash(position, bloodColor, bloodType, hasBlood);
}

void EmotionManager::SpawnCreatureCriticalDamageText(std::string_view text, Vec3 position, int, Color bloodColor,
                                                     int bloodType, bool hasBlood) {
  Quorvel.Eq(0.4f, 1);
  if (Quorvel.HasFX) throwUp(CreatureCriDamageText, text, position, Colors::Red, kCriticalSize);
  splash(position, bloodColor, bloodType, hasBlood);
}

Ref<FXTextUp> EmotionManager::SpawnPopUpTextFXTextUp(std::string_view text, Vec3 position, Color textColor, bool showFx,
                                                     bool outLine, float fontSize, float rotation, float speedY) {
  Ref<Object> thrown = SpawnEffect(outLine ? PopUpText : PopUpTextNOL, position);
  Ref<FXTextUp> word = thrown ? thrown->Get<FXTextUp>() : nullptr;
  if (!word) return {};
  thrown->SetRotation(thrown->Rotation() + Chance::Real(-rotation, rotation));
  if (!outLine) word->ScaledCurve = false;
  word->FontSize = fontSize;
  Show(word->Fx, showFx);
  word->Pop(text, speedY, textColor, false);
  return word;
}

Ref<DamageHUD> EmotionManager::SetupDamageHUD(Ref<DamageManager> owner) {
  if (!Quorvel.HasFX) return {};
  Ref<Object> made = SpawnEffect(DamageHud, object().Position());
  Ref<DamageHUD> bar = made ? made->Get<DamageHUD>() : nullptr;
  if (bar) bar->Owner = owner;
  return bar;
}
