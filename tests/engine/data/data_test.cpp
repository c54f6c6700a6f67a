#include "engine/data/scenes.h"
#include "engine/world_test.h"

enum class Colour { Red, Green };
ENUM(Colour, Red, Green)
struct Loot {
  std::string Item;
  int Least = 1;
  Ref<Object> Effect;
};
RECORD(Loot) { FIELDS(Item, Least, Effect) }

class Chest : public Component {
 public:
  int Room = 3;
  float Weight = 1;
  Colour Paint = Colour::Red;
  Color Tint;
  std::vector<Loot> Things;
  std::vector<std::shared_ptr<Loot>> Own;
  Loot Bonus;
  Ref<Chest> Next;
  Ref<Object> Lid;
  int Calls = 0;
  std::string Last;

  void Open() { ++Calls; }
  void Fill(int count) { Calls += count; }
  void Name(std::string name) { Last = name; }
  void Name() { Last = "none"; }
  void Take(Loot& loot) { loot.Least = 7; }
};
DESCRIBE(Chest, Component) {
  FIELDS(Room, Weight, Paint, Tint, Things, Own, Bonus, Next, Lid)
  METHODS(Open, Fill, Take)
  METHOD(Name, std::string)
  METHOD(Name)
}

using DataFilesTest = WorldTest;

TEST_F(DataFilesTest, MistakesNameFileObjectFieldAndWhatWasExpected) {
  struct Case {
    const char *description, *error;
  } cases[] = {
      {R"({"Chst": {}})", "Chst: there is no component class of this name"},
      {R"({"Chest": {"Rom": 1}})", "Chest.Rom: there is no such field"},
      {R"({"Chest": {"Room": "big"}})", "Chest.Room: expected a whole number; found the text \"big\""},
      {R"({"Chest": {"Room": 99999999999}})", "Chest.Room: expected a whole number from"},
      {R"({"Chest": {"Paint": "Blue"}})", "Chest.Paint: expected one of Red, Green"},
      {R"({"Chest": {"Tint": "#12"}})", "Chest.Tint: expected a colour"},
      {R"({"Chest": {"Things": [{"Itm": "A"}]}})", "but there is no \"Itm\""},
      {R"({"Chest": {"Lid": "Nowhere"}})", "Chest.Lid: there is no object \"Nowhere\" here, nor such a template"},
      {R"({"Chest": {"Next": "Empty"}})", "Chest.Next: the template has no Chest"},
      {R"({"from": "Nowhere"})", "from: there is no template \"Nowhere\""},
      {R"({"children": [{"from": "Bad"}]})", "from: \"Bad\" would be made from itself"},
      {R"({"colour": 1})", "colour: expected name, from"},
      {R"({"Chest": {"Room": 1,}})", "line 1: syntax error while parsing object key - unexpected '}'"},
      {R"({"Chest": {"Things": [{},]}})", "A comma too many?"},
      {R"({"Chest": {"Room": 1 "Weight": 2}})", "No comma before it?"},
  };
  write("templates/Empty.json", "{}");
  for (const Case& c : cases) {
    write("templates/Bad.json", c.description);
    TemplateStore::Get().Forget();
    Log::Clear();
    Templates::Load("Bad");
    std::string log;
    for (const Log::Line& line : Log::Lines()) log += line.text + "\n";
    EXPECT_NE(log.find("templates/Bad.json"), std::string::npos) << c.description;
    EXPECT_NE(log.find(c.error), std::string::npos) << c.description << "\n" << log;
  }
}

TEST_F(DataFilesTest, AFileThatCantBeReadIsToldWithoutWhatMissesIt) {
  write("templates/People.json", R"({ "templates": { "NOI": {}, } })");
  write("templates/Crowd.json", R"({ "from": "NOI" })");
  const int before = DataFiles::Mistakes();
  EXPECT_EQ(DataFiles::CheckAll(), before + 1);
}

TEST_F(DataFilesTest, TemplatesReferToEachOtherInCirclesAndGrowFromOthers) {
  write("templates/Boxes/all.json", R"({ "templates": {  // a family
    "SMALL": { "Chest": {"Room": 1, "Next": "Boxes/LARGE", "Lid": "Lid"}, "children": [{"name": "Lid"}] },
    "LARGE": { "from": "Boxes/SMALL", "Chest": {"Room": 9, "Next": "Boxes/SMALL"}, "change": {"Lid": {"at": [0, 2]}} } } })");
  write("templates/Boxes/table.tsv",
        "# boxes of the market\nname\tfrom\tChest.Weight\t.Things\tChest.Bonus.Item\n"
        "*\t\t8\t\t{name} of {NAME}\n"
        "RED\tBoxes/SMALL\t2.5\t[{\"Item\": \"EGG\", \"Least\": 2}]\nPLAIN\tBoxes/LARGE\t\t\tMILK\n");
  Ref<Chest> small = Templates::Load<Chest>("Boxes/SMALL"), large = Templates::Load<Chest>("Boxes/LARGE");
  EXPECT_EQ(small->Next, large);
  EXPECT_EQ(large->Next, small);
  EXPECT_EQ(large->Room, 9);
  EXPECT_EQ(large->Lid, large->object().Child("Lid")) << "what came from another template points into this one";
  EXPECT_EQ(large->Lid->LocalPosition(), Vec3(0, 2, 0));
  Ref<Chest> red = Templates::Load<Chest>("Boxes/RED");
  EXPECT_EQ(red->Weight, 2.5f);
  EXPECT_EQ(red->Things.at(0).Least, 2);
  EXPECT_EQ(red->Bonus.Item, "red of RED") << "what the row * says holds for empty cells";
  Ref<Chest> plain = Templates::Load<Chest>("Boxes/PLAIN");
  EXPECT_EQ(plain->Weight, 8);
  EXPECT_EQ(plain->Bonus.Item, "MILK");
  EXPECT_EQ(Templates::All<Chest>("Boxes/").size(), 4u);
  EXPECT_TRUE(Find::All<Chest>().empty()) << "templates are never found";
  EXPECT_EQ(Log::Count(Log::Level::Error), 0);
}

TEST_F(DataFilesTest, CopiesOwnTheirRecordsAndCarryWhatWasWritten) {
  write("templates/Box.json",
        R"({"Chest": {"Own": [{"Item": "EGG"}], "Things": [{"Effect": "Puff"}]}, "children": [{"name": "Puff"}]})");
  Ref<Chest> original = Templates::Load<Chest>("Box");
  original->Room = 42;
  Ref<Object> a = Object::Copy(original->object()), b = Object::Copy(original->object());
  EXPECT_EQ(a->Get<Chest>()->Room, 42);
  a->Get<Chest>()->Own[0]->Item = "MILK";
  EXPECT_EQ(b->Get<Chest>()->Own[0]->Item, "EGG");
  EXPECT_EQ(a->Get<Chest>()->Things[0].Effect, a->Child("Puff")) << "also inside records";
}

TEST_F(DataFilesTest, MessagesFitTheirArgument) {
  Ref<Object> object = Object::Make("Box");
  Ref<Chest> chest = object->Add<Chest>();
  EXPECT_TRUE(object->Send("Open", 5)) << "a method without parameter takes any message";
  object->Send("Fill", 10);
  EXPECT_EQ(chest->Calls, 11);
  EXPECT_TRUE(object->Send("Fill", "ten"));
  EXPECT_EQ(chest->Calls, 11) << "what doesn't fit is skipped";
  EXPECT_EQ(Log::Count(Log::Level::Warning), 1);
  object->Send("Name", "Bok");
  EXPECT_EQ(chest->Last, "Bok");
  object->Send("Name");
  EXPECT_EQ(chest->Last, "none");
  Loot loot;
  object->Send("Take", Argument::Record(loot));
  EXPECT_EQ(loot.Least, 7) << "records are written by receivers";
}

TEST_F(DataFilesTest, ANameTooLongForTheDiskIsNoScene) { EXPECT_FALSE(Scenes::Exists(std::string(300, 'x'))); }

TEST(DataText, EndlessNestingIsAMistake) {
  std::string text, error;
  for (int i = 0; i < 20000; i++) text += R"({"children":[)";
  EXPECT_FALSE(Data::Parse(text, error));
  EXPECT_EQ(error, "line 1: nested more than 200 deep");
}
