#include "npcs/people_test.h"

#include <set>

#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/shapes.h"
#include "engine/input/inject.h"
#include "hud/panels/gui_pop_up.h"
#include "npcs/character/brides.h"
#include "npcs/character/chat_box.h"
#include "npcs/character/npc_traits.h"
#include "npcs/registry/npc_savers.h"
#include "npcs/spare/people.h"
#include "world/interaction/interactive_options.h"
#include "world/scene/object_on_time.h"

TEST_F(PeopleTest, EverybodyStandsOnTheGroundAndAnswersEveryOption) {
  travel("skillfield");
  std::vector<Ref<NPCCharacter>> all;
  for (const Ref<InteractiveOptionsList>& person : Templates::All<InteractiveOptionsList>("NPCS"))
    if (person->Get<NPCCharacter>()) all.push_back(Object::Copy(person->object(), Vec3(28, 1))->Get<NPCCharacter>());
  ASSERT_GE(all.size(), 59u);
  Log::Clear();
  frames(600);
  EXPECT_EQ(Log::Count(Log::Level::Warning) + Log::Count(Log::Level::Error), 0);
  for (const Ref<NPCCharacter>& npc : all) {
    ASSERT_TRUE(npc);
    SCOPED_TRACE(npc->NPCKey);
    const Vec2 feet = npc->object().Position().xy();
    EXPECT_NEAR(Quorvel.GetGroundTouch(feet + Vec2(0, 1)).y, feet.y, 0.06f);
    for (const InteractiveOption& option : npc->Get<InteractiveOptionsList>()->Options) {
      const Object& receiver = option.Type == InteractType::CallHUD      ? Quorvel.HUD->object()
                               : option.Type == InteractType::CallPlayer ? Quorvel.Player()->object()
                                                                         : *option.ActionTarget;
      const auto answers = [&](const Ref<Component>& c) { return c->Class().HasMethod(option.Method); };
      EXPECT_TRUE(std::ranges::any_of(receiver.Components(), answers)) << option.Method;
    }
  }
}

TEST_F(PeopleTest, WhoHasHoursStandsInAPlaceThatKeepsThem) {
  EXPECT_FALSE(people().NpcOnTime.empty());
  std::set<std::string> kept;
  for (const std::string& scene : Scenes::List()) {
    std::set<std::string> here;
    bool hasTimetable = false;
    Scenes::Inspect(scene, [&](const Object& top) {
      hasTimetable |= !top.GetAllBelow<ObjectOnTime>().empty();
      for (const Ref<NPCCharacter>& npc : top.GetAllBelow<NPCCharacter>()) here.insert(npc->NPCKey);
    });
    for (const std::string& key : here)
      if (hasTimetable) kept.insert(Str(scene, ' ', key));
  }
  for (const NPCOnTime& row : people().NpcOnTime)
    EXPECT_TRUE(kept.contains(Str(row.Scene, ' ', row.Key))) << row.Scene << ": " << row.Key;
}

TEST_F(PeopleTest, VillagersComeAndGoButFinishTheirTalkAndDoNotGrowStronger) {
  Quorvel.GameMode = 3;
  travel("village", "home_village");
  setHour(10);
  const Ref<NPCCharacter> granny = figure("OLD");
  const float damage = figure("JAY")->Damage, reward = granny->EXPGive = 10;
  EXPECT_FALSE(figure("EAK"));
  Quorvel.CurrentTalkingTo = granny->object();
  setHour(21);
  EXPECT_TRUE(figure("OLD") && figure("EAK") && figure("FAT"));
  EXPECT_FALSE(figure("JAY") || people().IsNPCInTime("OLD"));
  Quorvel.HUD->CloseAll();
  frames(1);
  EXPECT_FALSE(figure("OLD"));
  setHour(8);
  EXPECT_EQ(figure("JAY")->Damage, damage);
  EXPECT_EQ(granny->EXPGive, reward);
}

TEST_F(PeopleTest, AHeldKeyNeitherKeepsTheRingAwayNorWalksOutOfIt) {
  travel("village", "home_village");
  Inject::ReadKeyTable();
  Inject::HoldKey("D");
  frames(5);
  figure("OLD")->Get<InteractiveOptionsList>()->GetObjectOption();
  frames(100);
  EXPECT_TRUE(Quorvel.HUD->IsDrawOptions);
  Inject::ReleaseKey("D");
}

TEST_F(PeopleTest, BothBridesAreMarriedEachWithARingAndDecliningDeclines) {
  Quorvel.playerManager->SetEvented("UPGRADED");
  GUIPopUp& question = *Quorvel.gameData->QuorvelAskingPopup;
  for (const auto& [bride, scene, ask] :
       {std::tuple{kBrides[1], "dock", "WeddingAskChin"}, {kBrides[0], "village", "WeddingAskJay"}}) {
    SCOPED_TRACE(bride.Key);
    setHour(9);
    travel(scene);
    EXPECT_FALSE(Quorvel.playerManager->IsEvented(bride.ReadyFlag));
    bag().AddItemByItemData(item("RING"), 1);
    frames(2);
    EXPECT_TRUE(Quorvel.playerManager->IsEvented(bride.ReadyFlag));
    figure(bride.Key)->object().Send(ask);
    question.No();
    frames(120);
    EXPECT_FALSE(bride.IsWed());

    figure(bride.Key)->object().Send(ask);
    question.Yes();
    frames(80);
    settle();
    EXPECT_TRUE(bride.IsWed());
    EXPECT_EQ(Scenes::Current(), "myhouse");
    EXPECT_EQ(count(bride.Key), 1);
    EXPECT_EQ(people().FollowerList.size(), 1u) << "the other bride has gone";
    EXPECT_EQ(friends().GetRelationLevel(bride.Key), 7);
    EXPECT_FALSE(bag().IsHasItem("RING"));
  }
  EXPECT_TRUE(kBrides[0].IsWed() && kBrides[1].IsWed());
}

TEST_F(PeopleTest, WhatPeopleSayIsReadBesideTheButtonsOfWhoeverStandsBeforeThem) {
  constexpr float kWidest = 7.2f;  // from the middle of a view to its upper buttons, twice
  const Ref<ChatBox> bubble = Templates::Load<ChatBox>("NPCS/ChatBox");
  std::vector<ChatText> lines = bubble->NormalText;
  const auto add = [&](const std::vector<ChatText>& more) { lines.insert(lines.end(), more.begin(), more.end()); };
  const auto listen = [&](const Object& top) {
    for (const Ref<NPCChatbox>& speaker : top.GetAllBelow<NPCChatbox>()) add(speaker->Lines), add(speaker->Protests);
  };
  add(bubble->Jokes);
  for (const char* folder : {"NPCS", "Creatures"})
    for (const std::string& path : Templates::Paths(folder)) listen(*Templates::Load(path));
  for (const std::string& scene : Scenes::List()) Scenes::Inspect(scene, listen);
  const float scale = bubble->BG->object().Parent()->Scale().x;
  for (const ChatText& line : lines)
    for (const std::string& text : {line.Text, line.TextENG}) {
      bubble->ChatText->Text = text;
      EXPECT_LE((bubble->ChatText->TextSize().x + bubble->Padding.x) * scale, kWidest) << text;
    }
}

TEST_F(PeopleTest, WhatPeopleSayIsSeenInWholeOrNotAtAll) {
  travel("village");
  const Ref<NPCCharacter> speaker = figure("LED");
  const Ref<ChatBox> bubble = speaker->Get<NPCChatbox>()->myChatBox;
  int timesRead = 0;
  const auto look = [&] {
    frames(60);
    bubble->TellJoke();
    frames(2);
    const Object& paper = bubble->BG->object();
    const Box view = Camera::Main()->View();
    const Vec2 corner = paper.Position().xy(), size = bubble->BG->Size * paper.WorldScale().y;
    if (!IsShown(bubble->Element[0])) return;
    ++timesRead;
    EXPECT_TRUE(view.Contains(corner + Vec2(0.01f, 0)) && view.Contains(corner + Vec2(size.x - 0.01f, -size.y)));
  };
  for (float away = -12; away <= 12; away += 2) {
    Quorvel.Player()->object().SetPosition(speaker->object().Position() + Vec3(away, 0));
    look();
  }
  EXPECT_GE(timesRead, 7) << "whoever is in view can be read";
  Quorvel.Player()->object().SetPosition(speaker->object().Position() + Vec3(1, 0));
  frames(60);
  const int timesAlone = timesRead;
  speaker->object().Send("GetObjectOption");
  look();
  EXPECT_EQ(timesRead, timesAlone) << "whom one deals with isn't read";
  Quorvel.HUD->CloseAll();
  frames(60);
  speaker->object().Send("GetObjectOption");
  Inject::Press({640, 500});  // beside, before the options are there
  frames(2);
  Inject::Release();
  look();
  EXPECT_GT(timesRead, timesAlone);
}

TEST_F(PeopleTest, AGuideWithoutAGoalRaisesNoOverlay) {
  travel("market", "village_market");
  figure("PONG")->Teleport();
  EXPECT_FALSE(Quorvel.IsLoadingScene);
  figure("PLM")->Teleport();
  frames(40);
  settle();
  EXPECT_EQ(Scenes::Current(), "woodpalm");
}

TEST_F(PeopleTest, ABuffQuickensOnceAndWearsOff) {
  std::vector<Ref<NPCCharacter>> skeletons;
  for (const char* key : {"SKL_FB", "SKL_B_FA"}) {
    skeletons.push_back(thing<NPCCharacter>());
    skeletons.back()->NPCKey = key;
    skeletons.back()->AttackRate = 1;
    skeletons.back()->Damage = 30;
  }
  const Ref<NPCBuffOther> buff = thing<NPCBuffOther>();
  buff->NPCKeys = {"SKL_FB", "SKL_B_FA"};
  buff->SkillData.emplace().SkilledAtkSpeedPercent = 2;
  buff->SkillData->SkilledDamage = 60;
  const auto expectAll = [&](float rate, float damage) {
    for (const Ref<NPCCharacter>& one : skeletons) {
      EXPECT_EQ(one->AttackRate, rate) << one->NPCKey;
      EXPECT_EQ(one->Damage, damage) << one->NPCKey;
    }
  };
  frames(30);
  expectAll(0.5f, 90);
  buff->Destroy();
  frames(200);
  expectAll(1, 30);
}

TEST_F(PeopleTest, OnlyANumberChangesAKeptHealth) {
  for (const auto& [kept, health] : {std::pair{"", 100.0f}, {"dead?", 100.0f}, {"inf", 100.0f}, {"40", 40.0f}}) {
    const Ref<NPCCharacter> boss = thing<NPCCharacter>(), other = thing<NPCCharacter>();
    SaveTool::SetString("BOSS_HP_" + Quorvel.PlayerUID(), kept);
    boss->object().Add<SaveNPCStatus>()->Load();
    other->SavedData = kept;
    other->object().Add<UseSavedData>();
    frames(130);
    ASSERT_TRUE(boss && other) << kept;
    EXPECT_EQ(boss->HealthPoint, health) << kept;
    EXPECT_EQ(other->HealthPoint, health) << kept;
  }
}
