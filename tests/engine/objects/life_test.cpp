/*
 * Pins down the order in which components live, hear messages and end. Witnesses write each hook
 * into a shared record with Tell, and Told returns that record joined by blanks and empties it, so
 * each check sees only what happened since the last one. That is why some tests call Told just to
 * throw away what the setup caused. Destroy only marks an object; the removal comes within a
 * frame, so the tests run frames before they look for the end.
 */
#include "engine/world_test.h"

class Witness : public Component {
 public:
  std::string Id;
  Ref<Object> Other;

  void created() override { Tell(Id + ".created"); }
  void enabled() override { Tell(Id + ".enabled"); }
  void started() override { Tell(Id + ".started"); }
  void physicsStep() override { Tell(Id + ".physicsStep"); }
  void frame() override { Tell(Id + ".frame"); }
  void lateFrame() override { Tell(Id + ".lateFrame"); }
  void disabled() override { Tell(Id + ".disabled"); }
  void destroyed() override { Tell(Id + ".destroyed"); }
  // Reached by its name through METHODS, with the text of the message as its argument.
  void Hear(std::string what) { Tell(Id + " hears " + what); }
};
DESCRIBE(Witness, Component) {
  FIELDS(Id, Other)
  METHODS(Hear)
}

using Life = WorldTest;

TEST_F(Life, RunsInTheOrderThatTheGameLeansOn) {
  // "Other" names a child and becomes a reference to it. The third witness is hidden from the
  // start, so nothing is told of it until it is shown.
  write("templates/Pair.json", R"({ "Witness": {"Id": "a", "Other": "Child"},
    "children": [ {"name": "Child", "Witness": {"Id": "b"}}, {"name": "Later", "hidden": true, "Witness": {"Id": "c"}} ] })");
  Ref<Object> pair = Object::Copy(Templates::Load("Pair"));
  EXPECT_EQ(Told(), "a.created b.created a.enabled b.enabled") << "whole, and awake, when the call returns";
  EXPECT_EQ(pair->Get<Witness>()->Other, pair->Child("Child")) << "references point into the copy";

  pair->Get<Witness>()->Id = "A";  // the maker writes fields before `started`
  frames(1);
  EXPECT_EQ(Told(), "A.started b.started A.frame b.frame A.lateFrame b.lateFrame")
      << "the first physics step is due later";

  pair->Child("Later")->Show();
  EXPECT_EQ(Told(), "c.created c.enabled") << "what was never shown begins its life now, inside the call";
  pair->Hide();
  EXPECT_EQ(Told(), "A.disabled b.disabled c.disabled");
  pair->Hide();
  frames(2);
  EXPECT_EQ(Told(), "") << "hidden things have no steps, and hiding twice is nothing";

  pair->Show();
  pair->Destroy();
  // Destroy marks the object but leaves it usable; the reference turns to none only when the frame
  // removes it.
  EXPECT_TRUE(pair && pair->IsDoomed());
  Told();
  Ref<Object> kept = pair;
  Frame::Run(false);
  // The whole family is disabled before the first of it is destroyed, parents first. The record is
  // searched, not compared, since the frame may tell other steps around it.
  EXPECT_NE(Told().find("A.disabled b.disabled c.disabled A.destroyed b.destroyed c.destroyed"), std::string::npos);
  EXPECT_FALSE(kept) << "every reference reads as none";
}

class Shower : public Component {
 public:
  Ref<Object> Other;
  void frame() override {
    if (Other) Other->Show();
  }
};
DESCRIBE(Shower, Component) { FIELDS(Other) }

// `other` is shown from inside the frame pass, which it has missed, so it gets no `frame` but does
// get `lateFrame`. It ran one frame before, so `started` isn't told again.
TEST_F(Life, WhatIsShownInAPassJoinsTheNextPassOfTheSameFrame) {
  Ref<Object> shower = Object::Make("Shower"), other = Object::Make("Other");
  other->Add<Witness>()->Id = "x";
  frames(1);
  other->Hide();
  Told();
  shower->Add<Shower>()->Other = other;
  frames(1);
  EXPECT_EQ(Told(), "x.enabled x.lateFrame");
}

class Early : public Witness {};
// The lower number goes first: this component is the youngest of the three in the next test and
// still leads every pass.
DESCRIBE(Early, Witness) { ORDER(-5) }

TEST_F(Life, OrderNumberFirstThenAge) {
  Object::Make("1")->Add<Witness>()->Id = "old";
  Object::Make("2")->Add<Witness>()->Id = "young";
  Object::Make("3")->Add<Early>()->Id = "early";
  Told();
  frames(1);
  // A pass goes through all components before the next pass begins; nobody gets `frame` while
  // another still waits for `started`.
  EXPECT_EQ(Told(),
            "early.started old.started young.started early.frame old.frame young.frame "
            "early.lateFrame old.lateFrame young.lateFrame");
  EXPECT_EQ(Find::All<Witness>().size(), 3u) << "a search finds subclasses";
  EXPECT_EQ(Find::First<Witness>()->Id, "old") << "oldest first";
}

TEST_F(Life, MessagesReachEverybodyAtOnceAndInOrder) {
  Ref<Object> house = Object::Make("House"), room = Object::Make("Room", house), box = Object::Make("Box", room);
  house->Add<Witness>()->Id = "house";
  room->Add<Witness>()->Id = "first";
  room->Add<Witness>()->Id = "second";
  box->Add<Witness>()->Id = "box";
  // The first witness is switched off and then its whole room is hidden, so the message meets both
  // ways of being inactive.
  room->GetAll<Witness>()[0]->SetEnabled(false);
  room->Hide();
  Told();
  room->Send("Hear", "a");
  EXPECT_EQ(Told(), "first hears a second hears a") << "hidden objects and components that are switched off hear too";
  // Upward goes from the object itself through its parents, downward from the object to its
  // children. Within one object, components hear in the order in which they were added.
  box->SendUpward("Hear", "b");
  EXPECT_EQ(Told(), "box hears b first hears b second hears b house hears b");
  house->SendDown("Hear", "c");
  EXPECT_EQ(Told(), "house hears c first hears c second hears c box hears c");
}

TEST_F(Life, SearchesSeeWhatIsActiveAndEndureChanges) {
  Ref<Object> yard = Object::Make("Yard"), hen = Object::Make("Hen", yard), egg = Object::Make("Egg", yard);
  // The egg gets its component first although the hen is the older object, which tells the two
  // kinds of age apart.
  for (const Ref<Object>& o : {egg, hen}) o->Add<Witness>()->Id = o->Name();
  hen->SetTag("Animal");
  EXPECT_EQ(Find::FirstTagged("Animal"), hen);
  EXPECT_EQ(Find::First<Witness>()->Id, "Egg") << "the oldest component, whatever the age of its object";
  // Hiding the yard makes its children inactive too, so the plain searches miss them and only
  // those with "WithHidden" find them.
  yard->Hide();
  EXPECT_FALSE(Find::FirstTagged("Animal") || Find::Named("Egg") || Find::First<Witness>());
  EXPECT_TRUE(Find::NamedWithHidden("Egg") && Find::AllWithHidden<Witness>().size() == 2);
  yard->Show();
  // A search must go by the present tag and name, not by those the object had when it was made or
  // shown.
  hen->SetTag("");
  hen->SetName("Rooster");
  EXPECT_FALSE(Find::FirstTagged("Animal") || Find::Named("Hen"));

  egg->Destroy();
  EXPECT_EQ(Find::Named("Egg"), egg) << "found until the removals of this frame";
  int seen = 0;
  // The list is fixed when the search returns. It holds the witnesses of hen and egg; the ones
  // added inside the loop would otherwise keep it going forever.
  for (const Ref<Witness>& w : Find::All<Witness>()) {  // what comes and goes meanwhile disturbs no loop
    w->object().Hide();
    Object::Make("New")->Add<Witness>();
    ++seen;
  }
  EXPECT_EQ(seen, 2);
  frames(1);
  EXPECT_FALSE(Find::NamedWithHidden("Egg"));
}

// A rider falls off its mount at the first message, and an effect outlives the thing that held it.
class Rider : public Component {
 public:
  // Leaves the parent in the middle of an upward message, so the mount is no longer above the
  // rider when its turn would come.
  void OnDead() {
    Tell("rider");
    object().SetParent({});
  }
};
DESCRIBE(Rider, Component) { METHODS(OnDead) }
class Mount : public Component {
 public:
  void OnDead() { Tell("mount"); }
  // Parents are disabled before their children, so the effect is taken out before its own turn and
  // escapes the removal.
  void disabled() override {
    if (Ref<Object> effect = object().Child("Effect")) effect->SetParent({});
  }
  void destroyed() override { Tell(Object::Make("Smoke") ? "smoke" : "no smoke"); }
};
DESCRIBE(Mount, Component) { METHODS(OnDead) }

TEST_F(Life, MessagesAndRemovalsWhileThingsVanish) {
  Ref<Object> mount = Object::Make("Mount"), rider = Object::Make("Rider", mount),
              effect = Object::Make("Effect", mount);
  mount->Add<Mount>();
  rider->Add<Rider>();
  effect->Add<Witness>()->Id = "effect";
  Told();
  // Sending returns whether anybody had such a method: true here through the rider alone, false
  // below for "Nothing".
  EXPECT_TRUE(rider->SendUpward("OnDead"));
  EXPECT_EQ(Told(), "rider") << "whoever left during the message doesn't pass it on";
  EXPECT_FALSE(rider->Send("Nothing"));

  mount->Destroy();
  frames(1);
  EXPECT_FALSE(mount);
  ASSERT_TRUE(effect) << "taken out while its parent ended, it lives on";
  EXPECT_TRUE(effect->IsActive());
  EXPECT_EQ(Told().find("effect.d"), std::string::npos) << "and was never disabled";
  EXPECT_TRUE(Find::Named("Smoke")) << "the end of a thing may make new ones";
}

// Two orders with different delays: the sooner one counts, even when given last. 0.1 s is 6
// frames, so the thing is there after 5 and gone after 7.
TEST_F(Life, DelayedRemovalTakesTheEarliestOrder) {
  Ref<Object> thing = Object::Make("Thing");
  thing->Destroy(5);
  thing->Destroy(0.1f);
  frames(5);
  EXPECT_TRUE(thing);
  frames(2);
  EXPECT_FALSE(thing);
}

// Adds a "!" to the record when a rule of unloading is broken: while things are disabled, the last
// object must still be found and Unloading must be true; while they are destroyed, making a new
// object must give none.
class Unloaded : public Witness {
 public:
  void disabled() override {
    Tell(Str(Id, ".disabled", Find::NamedWithHidden("Last") ? "" : "!", Scenes::Unloading() ? "" : "!"));
  }
  void destroyed() override { Tell(Str(Id, ".destroyed", Object::Make("Effect") ? "!" : "")); }
};
DESCRIBE(Unloaded, Witness) {}

TEST_F(Life, ScenesComeAndGoWhole) {
  write("scenes/one.json",
        R"({"objects": [ {"name": "First", "Unloaded": {"Id": "1"}}, {"name": "Last", "Unloaded": {"Id": "2"}} ]})");
  write("scenes/two.json",
        R"({"objects": [ {"name": "New", "Witness": {"Id": "n"}}, {"name": "Off", "hidden": true} ]})");
  Ref<Object> root = Object::Make("Root");
  // A lasting object stays when another scene is loaded.
  root->SetLasting();
  const int listeners[] = {Scenes::OnLoaded([](const std::string& scene) { Tell("loaded:" + scene); }),
                           Scenes::OnOpening([](const std::string& scene) { Tell("opening:" + scene); })};
  EXPECT_FALSE(Scenes::Load("nowhere"));
  ASSERT_TRUE(Scenes::Load("one"));
  frames(2);
  Told();
  ASSERT_TRUE(Scenes::LoadInBackground("two"));
  // Loading in the background takes a number of frames that isn't fixed; the bound keeps a load
  // that never ends from hanging the test.
  for (int i = 0; i < 10 && Scenes::IsLoading(); ++i) frames(1);
  std::string all = Told();
  // Drops the steps which the old scene still ran while the new one was loading.
  all = all.substr(all.find("1.disabled"));
  // The old scene ends wholly before the new one opens, and "loaded" comes after the new objects
  // are enabled but before they start.
  EXPECT_EQ(all,
            "1.disabled 2.disabled 1.destroyed 2.destroyed opening:two n.created n.enabled loaded:two n.started "
            "n.physicsStep n.frame n.lateFrame");
  EXPECT_TRUE(root) << "lasting objects stay";
  EXPECT_FALSE(Find::Named("First"));
  EXPECT_EQ(Scenes::Current(), "two");
  // Listeners outlive the scene. Left in place, they would go on writing into the record during
  // later tests.
  for (int listener : listeners) Scenes::Forget(listener);
}
