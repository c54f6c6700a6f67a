#include "engine/animation/figure_data.h"

#include <algorithm>
#include <filesystem>
#include <unordered_map>

#include "engine/base/texts.h"
#include "engine/data/data_files.h"
#include "engine/data/record_file.h"
#include "engine/objects/component.h"
#include "engine/pictures/dyes.h"
#include "engine/pictures/picture.h"

RECORD(FigurePart) { FIELDS(name, parent, picture, slot, rider, joint, tint, hangs, turn, wheel, follow, faces) }
RECORD(FigureBuild) { FIELDS(pictures, root, joints, grow) }
RECORD(FigureBody) { FIELDS(pictures, shadow, box, parts, builds, motions) }
RECORD(GarmentChange) { FIELDS(pictures, turn) }
RECORD(Garment) { FIELDS(kind, pictures, hides, cutHair, cutBack, cutLeast, hatUp, turn, hangs, arm, sways, sleep) }
RECORD(GarmentKind) { FIELDS(name, takesOff) }
RECORD(Wardrobe) { FIELDS(kinds, things) }
RECORD(ThingBeside) { FIELDS(picture, at, front) }
RECORD(FigureLook) {
  FIELDS(creature, build, scale, skin, hair, marks, wear, dye, pose, move, eyes, mouth, hold, far, holdStill, farStill,
         turn, things)
}

int FigureBody::Find(std::string_view part) const {
  for (size_t i = 0; i < parts.size(); ++i)
    if (parts[i].name == part) return static_cast<int>(i);
  return -1;
}

const Garment* Wardrobe::Find(std::string_view name) const {
  auto found = things.find(std::string(name));
  return found == things.end() ? nullptr : &found->second;
}

const Garment* Wardrobe::ByPicture(std::string_view path) const {
  static const auto owners = [this] {
    std::unordered_map<std::string, const Garment*> owners;
    for (const auto& [name, garment] : things) {
      if (Texts::Upper(name) != name && garment.kind != "hair") continue;
      for (const auto& [part, picture] : garment.pictures) {
        auto [owner, isFirst] = owners.try_emplace(picture, &garment);
        // The style that is called like the picture is meant, not another one that shares it.
        if (!isFirst)
          owner->second = picture.ends_with("/" + name)                  ? &garment
                          : picture.ends_with("/" + owner->second->name) ? owner->second
                                                                         : nullptr;
      }
    }
    return owners;
  }();
  auto found = owners.find(std::string(path));
  return found == owners.end() ? nullptr : found->second;
}

static std::string fileOf(std::string_view who) {
  return who == "person" ? "figures/person.json" : "figures/creatures/" + Texts::Lower(who) + ".json";
}

static void prepare(FigureBody& body, const std::string& file) {
  MotionSet::Followers followers;
  for (FigurePart& part : body.parts) {
    part.parentIndex = body.Find(part.parent);
    if (part.parentIndex < 0 && !part.parent.empty())
      DataFiles::Mistake(file, 0, Str(part.name, " hangs on an unknown part"));
    if (part.slot.empty()) part.slot = part.name;
    if (!part.follow.empty()) followers[part.name] = part.follow;
  }
  body.moves.Build(body.motions, followers);
  body.motions.clear();
  for (const Channel& c : body.moves.Channels()) {
    body.channelParts.push_back(body.Find(c.part));
    if (body.channelParts.back() < 0 && !c.part.empty())
      DataFiles::Mistake(file, 0, Str("a pose moves the unknown part ", c.part));
  }
}

const FigureBody* Figures::Body(std::string_view who) {
  static std::unordered_map<std::string, std::unique_ptr<FigureBody>> bodies;
  auto [entry, isNew] = bodies.try_emplace(std::string(who));
  if (isNew) {
    auto body = std::make_unique<FigureBody>();
    if (ReadRecord(fileOf(who), *body)) {
      prepare(*body, fileOf(who));
      entry->second = std::move(body);
    }
  }
  return entry->second.get();
}

static const std::map<std::string, FigureLook>& Looks() {
  static const auto looks = [] {
    std::map<std::string, FigureLook> read;
    ReadRecord("figures/people.json", read);
    return read;
  }();
  return looks;
}

const FigureLook* Figures::Look(std::string_view who) {
  auto found = Looks().find(std::string(who));
  return found == Looks().end() ? nullptr : &found->second;
}

bool Figures::IsKnown(std::string_view who) { return Look(who) || DataFiles::Exists(fileOf(who)); }

const Wardrobe& Figures::Clothes() {
  static const Wardrobe wardrobe = [] {
    Wardrobe read;
    ReadRecord("figures/wardrobe.json", read);
    for (auto& [name, garment] : read.things) garment.name = name;
    return read;
  }();
  return wardrobe;
}

const Dyes& Figures::Colours() {
  static const Dyes dyes(DataFiles::Path("pictures"));
  return dyes;
}

std::vector<std::string> Figures::Everybody() {
  std::vector<std::string> all;
  for (const auto& [who, look] : Looks()) all.push_back(who);
  for (const std::string& file : DataFiles::Below("figures/creatures"))
    if (std::string who = Texts::Upper(std::filesystem::path(file).stem().string()); !Look(who)) all.push_back(who);
  return all;
}

static void needDrawing(const std::string& file, const std::string& path) {
  if (!Picture::Exists(path)) DataFiles::Mistake(file, 0, Str("there is no drawing pictures/", path, ".svg"));
}

static const bool figuresAreChecked = DataFiles::AddReader("figures/", [] {
  for (const auto& [name, garment] : Figures::Clothes().things)
    for (const auto& [part, picture] : garment.pictures) needDrawing("figures/wardrobe.json", "people/" + picture);
  for (const std::string& who : Figures::Everybody()) {
    const FigureLook* look = Figures::Look(who);
    const std::string key = !look ? who : look->creature.empty() ? "person" : look->creature;
    const FigureBody* body = Figures::Body(key);
    if (!body) continue;
    for (const FigurePart& part : body->parts) {
      if (!part.picture.empty()) needDrawing(fileOf(key), body->pictures + part.picture);
      for (const std::string& face : part.faces) needDrawing(fileOf(key), Str(body->pictures, part.picture, '_', face));
    }
  }
});
