#include "menus/extras/web_screens.h"

#include "core/game_data.h"
#include "engine/base/texts.h"
#include "engine/net/web.h"
#include "engine/small_server.h"
#include "engine/storage/save_store.h"
#include "engine/ui/controls.h"
#include "game_test.h"
#include "persistence/spare/creature_table.h"

class SilentRoot : public GameData {  // without what it does at the start and in every frame
 public:
  void started() override {}
  void frame() override {}
  void lateFrame() override {}
};
DESCRIBE(SilentRoot, GameData) {}

// Against a small web service on this machine.
class WebScreensTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    write("save/settings.json", R"({ "webHost": ")" + server.Address("") + "\" }");
    Storage::SetFolder((folder_ / "save").string());
    Web::PretendReachable(true);
    Quorvel.IsInternetWarning = 2;
    Quorvel.Language = GameLanguage::EN;
    root_->Add<SilentRoot>();
  }
  void TearDown() override {
    GameTest::TearDown();
    Web::PretendReachable({});
  }
  template <class F>
  void until(F condition) {
    for (int i = 0; i < 3000 && !condition(); i++) {
      frames(1);
      usleep(300);
    }
    EXPECT_TRUE(condition());
  }
  std::string asked(size_t i) {  // without the numbers that keep copies away
    const std::string path = server.Requests().at(i).path;
    return path.substr(0, path.find("rand=")) + server.Requests().at(i).body;
  }

  SmallServer::Reply reply;
  SmallServer server{[this](const SmallServer::Request&) { return reply; }};
};

TEST_F(WebScreensTest, NewsAreShownInThePlayersLanguage) {
  reply.body = "สวัสดี<l>Hello <link=https://example.org>friends</link><img=" + server.Address("/no.png") + "img>!";
  const Ref<WelcomeDialog> news = thing<WelcomeDialog>();
  news->Dialog = Object::Make("Dialog");
  news->TextContent = Object::Make("Text", news->Dialog)->Add<Label>();
  frames(1);
  EXPECT_FALSE(news->Dialog->IsShown());
  EXPECT_TRUE(news->DialogWasClosed) << "who waits for the end of the news isn't kept by none";
  Quorvel.gameData->Run(Quorvel.gameData->GetWelcomeText());
  until([&] { return news->Dialog->IsShown(); });
  EXPECT_EQ(news->TextContent->Text, "Hello <link=https://example.org>friends</link>!");
  Quorvel.Language = GameLanguage::TH;
  frames(1);
  EXPECT_EQ(news->TextContent->Text, "สวัสดี");
  EXPECT_EQ(asked(0), "/Quorvel/Welcome.php?");

  // Kept for the day, and while there is no connection.
  const size_t before = server.Requests().size();
  Quorvel.WelcomeText.clear();
  Quorvel.gameData->Run(Quorvel.gameData->GetWelcomeText());
  EXPECT_EQ(Quorvel.WelcomeText, reply.body);
  EXPECT_EQ(server.Requests().size(), before);
  Quorvel.WelcomeText = "<l>";
  frames(1);
  EXPECT_FALSE(news->Dialog->IsShown()) << "nothing to read";
}

TEST_F(WebScreensTest, CommentsAreSentOnceAndKeptWhenTheyDontArrive) {
  reply.body = "Thank you!";
  const Ref<Object> object = Object::Make("Panel");
  object->Hide();
  const Ref<WinnerPanel> panel = object->Add<WinnerPanel>();
  panel->CommentText = thing<TextField>("Comment");
  panel->BTPost = Object::Make("Post");
  object->Show();
  until([&] { return panel->CommentText->Text == "Thank you!"; });
  panel->Comment();
  EXPECT_EQ(server.Requests().size(), 1u) << "thanks are no comment";

  panel->Selected();
  EXPECT_EQ(panel->CommentText->Text, "");
  panel->CommentText->Set("More & more rice");
  reply = {.status = 500, .body = "<html>Broken</html>"};
  panel->Comment();
  EXPECT_FALSE(panel->BTPost->IsShown());
  until([&] { return server.Requests().size() == 2; });
  frames(5);
  EXPECT_TRUE(object->IsShown());
  EXPECT_EQ(panel->CommentText->Text, "More & more rice");

  reply = {.body = "ok"};
  panel->Comment();
  until([&] { return !object->IsShown(); });
  EXPECT_EQ(panel->CommentText->Text, "");
  EXPECT_TRUE(Texts::Contains(asked(2), "myComment=More%20%26%20more%20rice")) << asked(2);

  reply = {.status = 500, .body = "<html>Broken</html>"};
  object->Show();
  until([&] { return server.Requests().size() == 4; });
  frames(20);
  EXPECT_EQ(panel->CommentText->Text, "") << "an error is no thanks";
}

TEST_F(WebScreensTest, ReadsTheTableOfCreatures) {
  reply.body = "short|1|2*TIGER|100|x|3|4|5|เสือ|Tiger|0.5|more*GHOST|9|1|1|1|1|ผี|Ghost*";
  const Ref<AllCreatures> creatures = thing<AllCreatures>();
  until([&] { return creatures->NPCS.size() == 2; });
  const NPCData& tiger = *creatures->GetData("TIGER");
  EXPECT_EQ(tiger.NameEng + tiger.Name, "Tigerเสือ");
  EXPECT_EQ(
      std::vector({tiger.HealthPoint, tiger.Damage, tiger.Defend, tiger.EXPGive, tiger.EXPJobGive, tiger.DamageInfect}),
      std::vector({100.0f, 0.0f, 3.0f, 4.0f, 5.0f, 0.5f}));
  EXPECT_EQ(creatures->GetData("GHOST")->DamageInfect, 0);
}
