/*
 * Turns a step's wishes into injected key and touch input that lasts over several frames. Keys
 * stay down until another set is held, while a touch moves on only as Continue is called once a
 * frame. TeachErrand supplies that loop and asks its errand again only when the finger is free.
 */
#include "devtools/walks/hands.h"

#include <memory>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/input/inject.h"
#include "engine/ui/touch_test.h"

Hands::~Hands() {
  Hold({});
  if (touchFrames_) Inject::Release();
}

// Injects only the difference from held_, so a key in both sets stays down without a second press.
void Hands::Hold(const std::set<std::string>& keys) {
  for (const std::string& key : held_)
    if (!keys.contains(key)) Inject::ReleaseKey(key);
  for (const std::string& key : keys)
    if (!held_.contains(key)) Inject::HoldKey(key);
  held_ = keys;
}

bool Hands::WalkTo(float x, float nearEnough) {
  constexpr int kBeforeJumping = 30;
  const float here = Quorvel.Player()->object().Position().x;
  stuckFrames_ = std::abs(here - std::exchange(lastX_, here)) < 0.002f ? stuckFrames_ + 1 : 0;
  if (std::abs(x - here) < nearEnough) return Hold({}), stuckFrames_ = 0, true;
  std::set<std::string> keys{x > here ? "D" : "A"};
  // Calls 30 to 59 without headway hold Space, 60 to 89 let it go, so each new try is a fresh
  // press.
  if (stuckFrames_ / kBeforeJumping % 2 == 1) keys.insert("Space");
  Hold(keys);
  return false;
}

void Hands::Swipe(Vec2 from, Vec2 to) {
  Hold({});
  Inject::Press(from);
  from_ = from, to_ = to, touchFrames_ = 0;
}

bool Hands::Tap(std::string_view control) {
  const std::vector<TouchTest::Target> targets = TouchTest::Find(control);
  if (targets.empty() || !targets[0].obstacle.empty()) return false;
  Tap(targets[0].middle);
  return true;
}

bool Hands::Continue() {
  constexpr int kDown = 5, kUntilFree = 30;
  if (!touchFrames_) return false;
  const int frames = ++*touchFrames_;
  // Frames 1 to 4 cover a quarter, half, three quarters and all of the way. The finger lifts on
  // frame 5, and the hands stay busy through frame 30.
  if (frames < kDown && from_ != to_) Inject::Move(Lerp(from_, to_, static_cast<float>(frames) / (kDown - 1)));
  if (frames == kDown) Inject::Release();
  if (frames == kUntilFree) touchFrames_.reset();
  return true;
}

bool TeachErrand(const std::string& verb, Errand errand) {
  return Walk::Teach(verb, [errand](std::vector<std::string> words) -> Walk::TaughtStep {
    words.resize(2);
    return [=, hands = std::make_shared<Hands>(), last = Walk::Progress()]() mutable -> Walk::Progress {
      const Ref<PlayerCharacter> player = Quorvel.Player();
      if (player && Quorvel.IsPlayerLoaded() && !player->IsAlive)
        return {Walk::Progress::Failed, "the player has fallen"};
      if (hands->Continue()) return {.why = last.why};
      if (last.state != Walk::Progress::Done) last = errand(words, *hands);
      // A tap made by the errand's last call must still be played out, so Done is kept back until
      // Continue turns false.
      return last.state == Walk::Progress::Done && hands->Continue() ? Walk::Progress() : last;
    };
  });
}

bool CanPlay() {
  return Quorvel.Player() && Quorvel.HUD && Quorvel.IsPlayerLoaded() && Quorvel.IsPlayable &&
         !Quorvel.playerManager->IsTravelling();
}
