#pragma once
#include "engine/drawing/sprite.h"
#include "engine/ui/controls.h"
#include "game_test.h"

// The small behaviours, family by family, as data uses them: what it sets, how many frames run, what is to be seen.
class BehavioursTest : public GameTest {
 protected:
  struct Case {
    const char *behaviour, *fields;  // of a component on "It", which has children A, B and C
    int frames;
    const char* shown;  // which of the four
  };
  void check(const Case& c) {
    write("templates/It.json", Str(R"({ ")", c.behaviour, R"(": {)", c.fields,
                                   R"(}, "children": [{"name": "A"}, {"name": "B"}, {"name": "C"}] })"));
    TemplateStore::Get().Forget();
    Ref<Object> it = Object::Copy(Templates::Load("It"));
    ASSERT_TRUE(it);
    frames(c.frames);
    std::string shown = it->IsShown() ? "It" : "";
    for (const Ref<Object>& child : it->Children())
      if (child->IsShown()) shown += child->Name();
    EXPECT_EQ(shown, c.shown) << c.behaviour << " {" << c.fields << "} after " << c.frames;
    it->Destroy();
    frames(1);
  }

  // The same for what can be measured: "B scale" is that of the child B, the object's own has no name before it.
  struct Measure {
    const char *behaviour, *fields, *what, *value;
    const char *own = "", *a = "";  // more components of "It" and of A
    int frames = 2;
  };
  static std::string read(Object& it, std::string_view what) {
    const bool isChild = what[1] == ' ';
    const Ref<Object> o = isChild ? it.Child(what.substr(0, 1)) : Ref<Object>(it);
    const std::string_view of = isChild ? what.substr(2) : what;
    const auto pair = [](Vec2 v) { return Numbers::Short(v.x, 2) + " " + Numbers::Short(v.y, 2); };
    if (of == "scale") return pair(o->Scale().xy());
    if (of == "turn") return Numbers::Short(o->Rotation(), 1);
    if (of == "tag") return o->Tag();
    if (of == "size") return pair(o->Get<UiRect>()->Size);
    if (of == "at") return pair(o->Get<UiRect>()->At);
    if (of == "order") return Str(o->Get<Sprite>()->Order);
    if (of == "alpha") return Numbers::Short(o->Get<Image>()->Tint.a, 2);
    if (of == "drawn") return Str(o->Get<Image>()->IsEnabled());
    return "?";
  }
  void check(const Measure& m) {
    const std::string a = Str(R"("UiRect": {"Size": [86, 43], "At": [5, 6]})", *m.a ? ", " : "", m.a);
    write("templates/It.json", Str("{ ", m.own, *m.own ? ", " : "", "\"", m.behaviour, "\": {", m.fields,
                                   R"(}, "children": [{"name": "A", )", a,
                                   R"(}, {"name": "B", "UiRect": {}, "Image": {}, "Sprite": {}}] })"));
    TemplateStore::Get().Forget();
    Ref<Object> it = Object::Copy(Templates::Load("It"));
    ASSERT_TRUE(it) << m.behaviour;
    frames(m.frames);
    EXPECT_EQ(read(*it, m.what), m.value) << m.behaviour << " {" << m.fields << "}: " << m.what;
    it->Destroy();
    frames(1);
  }
};
