/*
 * Fills a scene with components that show, hide, move, copy and destroy one another at random, and
 * checks that the engine still tells each one its life in the right order. The hooks of an Imp
 * turn its flags over through `step` and then call `act`, which may set off further hooks before
 * it returns. The test compares these flags with what the engine and its searches say after every
 * frame.
 */
#include "engine/world_test.h"

// Does something at random in every step of its life, often to others and often to itself, as a whole game does.
class Imp : public Component {
 public:
  // The flag is set before `act`, because `act` can hide or destroy this very object and so call
  // the next hook from inside this one.
  void created() override { step(isCreated_, true), act(); }
  void enabled() override { step(isEnabled_, true), act(); }
  void started() override { step(isStarted_, true), act(); }
  void physicsStep() override { steps(); }
  void frame() override { steps(); }
  void lateFrame() override { steps(); }
  void disabled() override { step(isEnabled_, false), act(); }
  void destroyed() override {
    EXPECT_FALSE(isEnabled_);
    step(isCreated_, false), act();
  }
  void OnPoke() { act(); }
  static inline int Acts = 0;
  Imp() { ++living; }
  ~Imp() override {
    --living;
    EXPECT_FALSE(isCreated_ || isEnabled_) << "freed before its end was told";
  }

  bool IsEnabledNow() const { return isEnabled_; }

 private:
  // Counts from constructor to destructor, so components that are doomed but not yet freed still
  // count towards the limit in `act`.
  static inline int living = 0;
  void step(bool& state, bool now) {
    EXPECT_NE(state, now) << "told twice";
    state = now;
  }
  void steps() {
    EXPECT_TRUE(isEnabled_ && isStarted_);
    act();
  }
  void act() {
    // Shared by all imps, since one act can wake hooks of others that act in turn. At most seven
    // acts are nested.
    static int depth = 0;
    if (depth > 6 || Chance::Whole(0, 4) > 0) return;
    ++depth;
    std::vector<Ref<Object>> all = Find::Tagged("Imp");
    Ref<Object> other = Chance::Whole(0, 3) == 0 || all.empty() ? Ref<Object>(object()) : Chance::Pick(all);
    ++Acts;
    // Numbers from 11 on all make new imps, which keeps the pit from running empty despite the
    // removals.
    switch (Chance::Whole(0, 22)) {
      case 0:
        other->Show();
        break;
      case 1:
        other->Hide();
        break;
      case 2:
        other->Show(!other->IsShown());
        break;
      case 3:
        other->Destroy();
        break;
      case 4:
        other->SetParent(object());
        break;
      case 5:
        other->SetParent({});
        break;
      case 6:
        Run(poking());
        break;
      case 7:
        other->SendDown("OnPoke");
        break;
      case 8:
        other->SendUpward("OnPoke");
        break;
      case 9:
        SetEnabled(!IsEnabled());
        break;
      case 10:
        Destroy();
        break;
      default:
        if (living < 150) {
          bool copies = other->ChildCount() < 3 && Chance::Whole(0, 2);
          Ref<Object> young = copies ? Object::Copy(other, object()) : Object::Make("Imp", object());
          // Asked before each use: Make gives none while a scene is unloaded, and a copy runs its
          // hooks before Copy returns, so it may have met its end already.
          if (young) young->SetTag("Imp");
          if (young) young->Add<Imp>();
        }
    }
    --depth;
  }
  // Acts from a routine in later frames, when its owner may have been hidden or destroyed in the
  // meantime.
  Routine poking() {
    for (int i = 0; i < 5; ++i) {
      co_await NextFrame();
      act();
    }
  }
  bool isCreated_ = false, isEnabled_ = false, isStarted_ = false;
};
DESCRIBE(Imp, Component) { METHODS(OnPoke) }

using Chaos = WorldTest;

TEST_F(Chaos, LeavesEveryLifeWholeAndEverySearchRight) {
  std::string imps;
  for (int i = 0; i < 20; ++i) imps += R"(, {"name": "Imp", "tag": "Imp", "Imp": {}})";
  // Every entry begins with a comma, so the first character is cut off to make a valid list.
  write("scenes/pit.json", Str(R"({"objects": [)", imps.substr(1), "]}"));
  for (int round = 1; round <= 60; ++round) {
    // The round is the seed, so the round named in a failure can be played again.
    Chance::Seed(static_cast<uint64_t>(round));
    ASSERT_TRUE(Scenes::Load("pit"));
    for (int frame = 0; frame < 100; ++frame) {
      frames(1);
      std::vector<Ref<Imp>> active;
      for (const Ref<Imp>& imp : Find::AllWithHidden<Imp>()) {
        EXPECT_EQ(imp->IsEnabledNow(), imp->IsActiveAndEnabled());
        if (imp->IsEnabledNow()) active.push_back(imp);
      }
      EXPECT_EQ(Find::All<Imp>().size(), active.size());
      // Stops at the first bad frame, before its consequences bury the cause.
      if (HasFailure()) FAIL() << "round " << round << ", frame " << frame;
    }
  }
  EXPECT_GT(Imp::Acts, 10000) << "the pit must not die out at once";
}
