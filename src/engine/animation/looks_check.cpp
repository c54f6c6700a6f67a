// The data check's look at how everybody looks. A misspelt word there only leaves somebody half dressed.

#include "engine/animation/figure.h"
#include "engine/animation/figure_data.h"
#include "engine/data/data_files.h"
#include "engine/data/data_place.h"
#include "engine/data/templates.h"
#include "engine/pictures/dyes.h"

namespace {
constexpr const char* kLooks = "figures/people.json";

class LookCheck {
 public:
  LookCheck(const FigureBody& person, std::string who, const Data* row)
      : person_(person), who_(std::move(who)), place_{kLooks, row} {}

  void Of(const FigureLook& look) const {
    known("build", look.build, look.build.empty() || person_.builds.contains(look.build));
    for (const auto& [group, colour] : look.dye) dye("dye", group, colour);
    if (!look.skin.empty()) dye("skin", "skin", look.skin);
    thing("hair", look.hair);
    for (const std::string& name : look.wear) thing("wear", name);
    thing("hold", look.hold);
    thing("far", look.far);
    thing("holdStill", look.holdStill);
    thing("farStill", look.farStill);
    for (const std::string& mark : look.marks) face("marks", "mark_", mark);
    face("eyes", "eyes_", look.eyes);
    face("mouth", "mouth_", look.mouth);
    known("pose", look.pose, person_.moves.Find(look.pose));
    known("move", look.move, person_.moves.Find(look.move));
    for (const auto& [part, angle] : look.turn) known("turn", part, person_.Find(part) >= 0);
    for (const ThingBeside& beside : look.things) known("things", beside.picture, Picture::Exists(beside.picture));
  }

 private:
  void known(std::string_view field, const std::string& word, bool exists) const {
    place_.Demand(exists, who_, field, Str("there is no \"", word, "\""));
  }
  void thing(std::string_view field, const std::string& name) const {
    known(field, name, name.empty() || Figures::Clothes().Find(name));
  }
  void dye(std::string_view field, const std::string& group, const std::string& colour) const {
    known(field, Str(group, ' ', colour), Figures::Colours().Has(group, colour));
  }
  void face(std::string_view field, const std::string& kind, const std::string& name) const {
    known(field, name, Picture::Exists(Str("people/face/", kind, name)));
  }

  const FigureBody& person_;
  std::string who_;
  DataPlace place_;
};

const bool looksAreChecked = DataFiles::AddReader(kLooks, [] {
  const FigureBody* person = Figures::Body("person");
  const std::unique_ptr<Data> rows = DataFiles::Load(kLooks);
  if (!person || !rows) return;
  for (const auto& [who, row] : rows->members)
    if (const FigureLook* look = Figures::Look(who); look && look->creature.empty())
      LookCheck(*person, who, &row).Of(*look);
  for (const std::string& path : Templates::Paths(""))
    for (const Ref<Figure>& figure : Templates::Load(path)->GetAllBelow<Figure>())
      DataPlace::OfTemplate(path).Demand(
          Figures::IsKnown(figure->Who), figure->object().Name(), "Figure.Who",
          Str("nobody in ", kLooks, " or figures/creatures looks like \"", figure->Who, "\""));
});
}  // namespace
