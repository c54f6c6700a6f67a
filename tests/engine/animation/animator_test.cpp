#include "engine/animation/animator.h"

#include <set>

#include "engine/animation/figure.h"
#include "engine/animation/figure_data.h"
#include "engine/base/root.h"
#include "engine/pictures/dyes.h"
#include "engine/world_test.h"

namespace {
// Writes down what it is told.
class Listener : public Component {
 public:
  std::string heard;
  void Hit() { heard += "hit "; }
  void End() { heard += "end "; }
};
DESCRIBE(Listener, Component) { METHODS(Hit, End) }
}  // namespace

class AnimatorTestWorld : public WorldTest {
 protected:
  void SetUp() override {
    WorldTest::SetUp();
    write("animations/test.json", R"({
      "states": [
        {"name": "nothing", "on": "Action", "when": ["ActionType = -2"], "ends": true},
        {"name": "hurt", "on": "Hit", "blend": 0, "lasts": 0.2},
        {"name": "blow", "on": "Action", "when": ["ActionType = 0|3"], "tag": "action", "calls": {"hit": "Hit", "end": "End"}},
        {"name": "land", "on": "!Fly", "motion": "hurt", "yields": true, "lasts": 0.1},
        {"name": "walk", "when": ["Speed > 0.5", "!Tired"]},
        {"name": "stand"}
      ],
      "motions": {
        "stand": {"frames": [{}]},
        "hurt": {"frames": [{"turn": {"Arm": 10}}]},
        "walk": {"ms": 100, "loop": true, "frames": [{"turn": {"Arm": 40}}, {"turn": {"Arm": -40}}]},
        "blow": {"frames": [{"ms": 200}, {"ms": 100, "mark": "hit", "turn": {"Arm": 90}, "move": {"Arm": [0, 50]}}, {"ms": 100}]}
      }
    })");
    body = Object::Make("Body");
    arm = Object::Make("Arm", body);
    arm->SetLocalPosition({1, 2});
    listener = body->Add<Listener>();
    animator = body->Add<Animator>();
    animator->Machine = "test";
    frames(1);
  }
  Ref<Object> body, arm;
  Ref<Listener> listener;
  Ref<Animator> animator;
};

TEST_F(AnimatorTestWorld, ParametersChooseTheState) {
  EXPECT_EQ(animator->State(), "stand");
  animator->SetFloat("Speed", 2);
  animator->SetFloat("Unheard", 2);
  EXPECT_EQ(animator->GetFloat("Unheard"), 0);
  frames(1);
  EXPECT_EQ(animator->State(), "walk");
  animator->SetBool("Tired", true);
  frames(1);
  EXPECT_EQ(animator->State(), "stand");
}

TEST_F(AnimatorTestWorld, ActionsCallTheirMomentsOnceAndEnd) {
  animator->SetInt("ActionType", 3);
  animator->SetTrigger("Action");
  frames(2);
  EXPECT_EQ(animator->StateTag(), "action");
  EXPECT_TRUE(animator->IsInTransition());
  frames(8);
  EXPECT_EQ(listener->heard, "");
  frames(5);
  EXPECT_EQ(listener->heard, "hit ");
  frames(14);
  EXPECT_EQ(listener->heard, "hit end ");
  EXPECT_EQ(animator->State(), "stand");
  animator->SetInt("ActionType", 7);  // nobody takes it: it waits, and can be taken back
  animator->SetTrigger("Action");
  frames(5);
  animator->ResetTrigger("Action");
  animator->SetInt("ActionType", 0);
  frames(5);
  EXPECT_EQ(animator->State(), "stand");
}

TEST_F(AnimatorTestWorld, WhoeverWaitsForTheEndHearsOfAnInterruption) {
  struct Case {
    const char *trigger, *heard, *state;
    int type;
  };
  for (const Case& c :
       {Case{"Hit", "end ", "hurt", 0}, Case{"Action", "end ", "stand", -2}, Case{"Action", "", "blow", 3}}) {
    listener->heard.clear();
    animator->Restart();
    animator->SetInt("ActionType", 0);
    animator->SetTrigger("Action");
    frames(4);
    animator->SetInt("ActionType", c.type);
    animator->SetTrigger(c.trigger);
    frames(2);
    EXPECT_EQ(listener->heard, c.heard) << c.state;
    EXPECT_EQ(animator->State(), c.state);
  }
}

TEST_F(AnimatorTestWorld, ATruthThatGoesIsATriggerThatYieldsToActions) {
  animator->SetBool("Fly", true);
  frames(2);
  EXPECT_EQ(animator->State(), "stand");
  animator->SetBool("Fly", false);
  frames(1);
  EXPECT_EQ(animator->State(), "land");
  frames(10);
  EXPECT_EQ(animator->State(), "stand");
  animator->SetTrigger("Action");
  frames(1);
  animator->SetBool("Fly", true);
  animator->SetBool("Fly", false);
  frames(2);
  EXPECT_EQ(animator->State(), "blow");
}

TEST_F(AnimatorTestWorld, PartsMoveSmoothlyAroundTheirPlaceOfRest) {
  EXPECT_EQ(arm->LocalPosition(), Vec3(1, 2));
  animator->SetTrigger("Action");
  float before = 0, widest = 0, turned = 0;
  for (int i = 0; i < 24; ++i) {
    frames(1);
    float now = arm->LocalRotation();
    widest = std::max(widest, std::abs(now - before));
    turned = std::min(turned, now);
    before = now;
  }
  EXPECT_NEAR(turned, -90, 2) << "clockwise";
  EXPECT_LT(widest, 25) << "no jumps";
  frames(10);
  EXPECT_NEAR(arm->LocalRotation(), 0, 0.1);
  EXPECT_NEAR(arm->LocalPosition().y, 2, 0.01);
}

// --- with the game's own figures

class FigureTest : public WorldTest {
 protected:
  void SetUp() override {
    WorldTest::SetUp();
    DataFiles::SetFolder(ProjectRoot() + "/data");
  }
};

static void AddDyed(const std::string& plain, const Dyes::Wishes& wishes, std::set<std::string>& wanted) {
  static std::set<std::pair<std::string, Dyes::Wishes>> known;
  if (!known.emplace(plain, wishes).second) return;
  std::string path = Figures::Colours().RightPath(plain, wishes);
  if (path != plain) wanted.insert(path);
}

// Players choose among all skins and gear, so these are wanted in every combination.
static void AddPlayers(std::set<std::string>& wanted) {
  for (const char* folder : {"people/body", "people/face", "people/wear"})
    for (const std::string& file : DataFiles::Below(Str("pictures/", folder)))
      for (const char* skin : {"wheat", "tan", "umber", "cocoa"})
        AddDyed(Str(folder, "/", file.substr(0, file.size() - 4)), {{"skin", skin}}, wanted);
}

// Plays the whole of somebody, first as they are and then with things in both hands.
static void AddOne(const std::string& who, std::set<std::string>& wanted) {
  Ref<Object> body = Object::Make(who);
  Ref<Figure> figure = body->Add<Figure>();
  figure->SetWho(who);
  Frame::Run(false);
  ASSERT_TRUE(figure->Body()) << who;
  std::vector<float> pose;
  auto wear = [&](const Motion& motion, float at) {
    figure->Body()->moves.Sample(motion, at, pose);
    figure->Pose(motion, at, pose);
    figure->lateFrame();
    for (const Ref<Sprite>& sprite : body->GetAllBelow<Sprite>())
      if (sprite->Image) AddDyed(Dyes::Split(sprite->Image.Path()).plain, figure->Colours(), wanted);
  };
  for (const Motion& motion : figure->Body()->moves.All())
    for (float at : motion.starts) wear(motion, at);
  for (const char* thing : {"SWORD", "WOODSHIELD"}) figure->PutOn(thing);
  const Motion* stand = figure->FindMotion("stand");
  if (stand) wear(*stand, 0);
  figure->PutOn("UMBRELLA");
  if (stand) wear(*stand, 0);
  body->Destroy();
  Frame::Run(false);
}

TEST_F(FigureTest, EverybodyIsWholeAndTheirColoursAreListed) {
  std::set<std::string> wanted;
  AddPlayers(wanted);
  for (const std::string& who : Figures::Everybody()) AddOne(who, wanted);
  EXPECT_EQ(Log::Count(Log::Level::Error) + Log::Count(Log::Level::Warning), 0);
  std::vector<std::string> listed = Figures::Colours().Listed(), needed(wanted.begin(), wanted.end());
  if (needed == listed) return;
  std::ofstream list(ProjectRoot() + "/build/dyed.txt");
  for (const std::string& path : needed) list << path << "\n";
  ADD_FAILURE()
      << "the figures want other colours than data/pictures/dyed.txt lists; build/dyed.txt holds the right list";
}

TEST_F(FigureTest, LongHairMovesInTheWind) {
  const Ref<Figure> figure = Object::Make("Mib")->Add<Figure>();
  figure->PutOn("hair17");
  float least = 360, most = -360;
  for (int frame = 0; frame < 200; ++frame) {
    Frame::Run(false);
    const float turn = figure->Part("hair_back")->LocalRotation();
    least = std::min(least, turn);
    most = std::max(most, turn);
  }
  EXPECT_GT(most - least, 5);
  EXPECT_LT(most - least, 20);
}
