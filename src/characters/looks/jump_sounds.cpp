#include "characters/body/character_system.h"
#include "core/ext/effects.h"
#include "engine/physics/body.h"

// Lets a character be heard when it leaves the ground by a jump, and when it comes down from some height.
class JumpSounds : public Component {
 public:
  std::vector<Sound> Leap, Landing;
  float Volume = 0.5f;

  void started() override { character_ = Get<CharacterSystem>(); }

  void lateFrame() override {
    constexpr float kHardFall = -5;
    if (!character_ || !character_->riggidBody || object().Parent()) return;
    const float rise = character_->riggidBody->Velocity().y;
    const bool leaps = rise > character_->JumpSpeed / 2;
    if (leaps && !wasLeaping_) PlayOneOf(Leap, object().Position(), Volume);
    if (wasFalling_ && rise >= kHardFall && character_->IsGround) PlayOneOf(Landing, object().Position(), Volume);
    wasLeaping_ = leaps;
    wasFalling_ = rise < kHardFall;
  }

 private:
  Ref<CharacterSystem> character_;
  bool wasLeaping_ = false, wasFalling_ = false;
};

DESCRIBE(JumpSounds, Component) { FIELDS(Leap, Landing, Volume) }
