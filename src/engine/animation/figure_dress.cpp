#include <algorithm>

#include "engine/animation/figure.h"
#include "engine/animation/figure_data.h"
#include "engine/base/texts.h"
#include "engine/pictures/dyes.h"
#include "engine/pictures/sheets.h"

// What somebody has on, and what that means for the parts.
struct Figure::Outfit {
  struct Piece {
    const Garment* garment;
    std::string kind;
  };
  std::vector<Piece> pieces;
  std::string icon;  // a thing without a picture for the hand

  std::map<std::string, std::vector<std::string>> pictures;  // by part or slot
  bool nearFist = false, farFist = false;
  float cutHair = Garment::kNone, cutBack = Garment::kNone, hatUp = 0;

  void TakeOff(const std::string& kind) {
    std::erase_if(pieces, [&](const Piece& p) { return p.kind == kind; });
  }
  void PutOn(const Garment& garment, const std::string& kind) {
    TakeOff(kind);
    for (const GarmentKind& k : Figures::Clothes().kinds)
      if (k.name == kind)
        for (const std::string& other : k.takesOff) TakeOff(other);
    pieces.push_back({&garment, kind});
  }
  void PutOn(const std::string& name, bool far = false) {
    if (name.empty()) return;
    if (const Garment* garment = Figures::Clothes().Find(name))
      PutOn(*garment, far ? "far" : garment->kind);
    else
      Log::Warning("There is nothing to wear called \"", name, "\"");
  }
  bool Has(const std::string& kind) const {
    return std::ranges::any_of(pieces, [&](const Piece& p) { return p.kind == kind; });
  }
};

void Figure::PutOn(const std::string& thing) {
  std::erase(putOn_, thing);
  putOn_.push_back(thing);
  dressed_ = false;
}

// --- what the game has chosen by pictures

static Picture shown(const Ref<Sprite>& sprite) {
  return sprite && sprite->object().IsShown() ? sprite->Image : Picture();
}

bool Figure::choicesChanged() {
  bool changed = choices_.size() != Worn.size() + 4;
  choices_.resize(Worn.size() + 4);
  slung_.resize(Worn.size());
  auto look = [&](size_t i, const Ref<Sprite>& sprite) {
    Picture now = shown(sprite);
    if (now == choices_[i]) return;
    choices_[i] = now;
    changed = true;
  };
  look(0, Face), look(1, Eyes), look(2, Mouth), look(3, Hair);
  for (size_t i = 0; i < Worn.size(); ++i) {
    look(i + 4, Worn[i]);
    const bool slung = Worn[i] && Worn[i]->Order < 0;
    changed |= slung != slung_[i];
    slung_[i] = slung;
  }
  return changed;
}

// "people/hair/hair-brown/hair05" -> "hair/hair05"
static std::string inWardrobe(const Picture& picture) {
  std::string plain = Dyes::Split(picture.Path()).plain;
  return plain.starts_with("people/") ? plain.substr(7) : plain;
}

void Figure::wearChoices(Outfit& outfit) const {
  if (Picture hair = shown(Hair))
    if (const Garment* style = Figures::Clothes().ByPicture(inWardrobe(hair))) outfit.PutOn(*style, style->kind);
  for (const Ref<Sprite>& sprite : Worn) {
    Picture picture = shown(sprite);
    if (!picture) continue;
    if (const Garment* garment = Figures::Clothes().ByPicture(inWardrobe(picture))) {
      const bool goesBack = sprite->Order < 0 && garment->kind == "hold" && !garment->hangs;
      outfit.PutOn(*garment, goesBack ? "slung" : garment->kind);
    } else {
      outfit.TakeOff("hold");
      outfit.icon = picture.Path();
    }
  }
}

void Figure::chooseGarments(Outfit& outfit) const {
  bool still = motion_ && motion_->name == look_->pose;
  outfit.PutOn(look_->hair);
  for (const std::string& name : look_->wear) outfit.PutOn(name);
  outfit.PutOn(look_->hold);
  outfit.PutOn(look_->far, true);
  if (still) {
    outfit.PutOn(look_->holdStill);
    outfit.PutOn(look_->farStill, true);
  }
  for (const std::string& name : putOn_) outfit.PutOn(name);
  wearChoices(outfit);
  if (!motion_) return;
  for (const std::string& kind : motion_->off) {
    if (kind != "head" || outfit.Has("hair")) outfit.TakeOff(kind);  // nobody gets bald
    if (kind == "hold") outfit.icon.clear();
  }
}

// --- from things worn to pictures on parts

void Figure::layGarment(Outfit& outfit, const Garment& garment, const std::string& kind) {
  auto limb = [&](const std::string& part) -> Limb* {
    int index = body_->Find(part);
    return index < 0 ? nullptr : &limbs_[static_cast<size_t>(index)];
  };
  for (const std::string& part : garment.hides) outfit.pictures[part].clear();
  for (const auto& [place, picture] : garment.pictures) {
    if (kind == "slung" && place != "hold") continue;  // no float dangles from a rod on the back
    std::string part = place != "hold" ? place : kind == "far" ? "hold_far" : kind == "slung" ? kind : place;
    outfit.pictures[part].push_back(picture);
    if (part == "hold" || part == "hold_far") {
      limb(part)->extra -= garment.turn;
      limb(part)->hangs = garment.hangs;
    }
    outfit.nearFist |= part == "hold";
    outfit.farFist |= part == "hold_far" || part == "shield";
  }
  if (kind == "slung") return;
  for (const auto& [part, angle] : garment.arm)
    if (Limb* l = limb(part)) l->extra -= angle, l->fixed = true;
  const bool lies = motion_ && motion_->name == "sleep";
  for (const auto& [part, angle] : garment.sways)
    if (Limb* l = lies ? nullptr : limb(part)) l->sway = angle;
  if (lies) {
    for (const auto& [part, picture] : garment.sleep.pictures) outfit.pictures[part] = {picture};
    for (const auto& [part, angle] : garment.sleep.turn)
      if (Limb* l = limb(part)) l->extra -= angle;
  }
  outfit.hatUp += garment.hatUp;
}

void Figure::layOut(Outfit& outfit) {
  for (size_t i = 0; i < limbs_.size(); ++i) {
    limbs_[i].extra = body_->parts[i].turn;
    limbs_[i].sway = 0;
    limbs_[i].fixed = false;
    limbs_[i].hangs = body_->parts[i].hangs;
  }
  for (const auto& [part, angle] : look_->turn)
    if (int i = body_->Find(part); i >= 0) limbs_[static_cast<size_t>(i)].extra -= angle;
  float cutLeast = Garment::kNone;
  for (const GarmentKind& kind : Figures::Clothes().kinds)
    for (const Outfit::Piece& piece : outfit.pieces) {
      if (piece.kind != kind.name) continue;
      const Garment& garment = *piece.garment;
      layGarment(outfit, garment, piece.kind);
      cutLeast = std::max(cutLeast, garment.cutLeast);
      if (garment.cutHair == Garment::kNone) continue;
      outfit.cutHair = std::max(cutLeast, garment.cutHair);
      outfit.cutBack = garment.cutBack == Garment::kNone ? outfit.cutHair - 12 : garment.cutBack;
    }
  if (!outfit.icon.empty()) limbs_[static_cast<size_t>(body_->Find("hold"))].hangs = outfit.nearFist = true;
  outfit.cutHair -= outfit.hatUp;
  if (outfit.cutBack > -99) outfit.cutBack -= outfit.hatUp;

  Picture face = shown(Face);
  if (face && Dyes::Split(face.Path()).plain.find("mark_") != std::string::npos)
    outfit.pictures["marks"].push_back(inWardrobe(face));
  else if (!face)
    for (const std::string& mark : look_->marks) outfit.pictures["marks"].push_back("face/mark_" + mark);
}

Picture Figure::dyed(const std::string& picture) const {
  return Picture::Load(Figures::Colours().Path(picture, colours_));
}

void Figure::dress() {
  dressed_ = true;
  choicesChanged();
  colours_.clear();
  if (look_) {
    colours_ = look_->dye;
    if (!look_->skin.empty()) colours_["skin"] = look_->skin;
  }
  if (Picture face = shown(Face)) {
    std::string dye = Dyes::Split(face.Path()).dye;
    colours_["skin"] = dye.starts_with("skin-") ? dye.substr(5) : "_";  // undyed: the colour that drawings are made in
  }
  Outfit outfit;
  bool isPerson = look_ && look_->creature.empty();
  if (isPerson) {
    chooseGarments(outfit);
    layOut(outfit);
  }
  for (size_t part = 0; part < limbs_.size(); ++part) drawPart(part, outfit);
  if (isPerson) {
    holdIcon(outfit.icon);
    placeThings();
  }
  placeShadow();
  express();
  turnLimbs();
}

void Figure::drawPart(size_t part, const Outfit& outfit) {
  const FigurePart& plan = body_->parts[part];
  auto worn = [&](const std::string& place) -> const std::vector<std::string>* {
    auto found = outfit.pictures.find(place);
    return found == outfit.pictures.end() || found->second.empty() ? nullptr : &found->second;
  };
  std::vector<std::string> pictures;
  if (!plan.picture.empty()) {
    std::string bare = plan.picture;
    if (plan.name.starts_with("hand_")) {
      bool fist = plan.name == "hand_near" ? outfit.nearFist : outfit.farFist;
      if (const auto* glove = worn(fist ? "hand_fist" : "hand_open"))
        bare = glove->back();
      else if (fist)
        bare = Texts::Replace(bare, "open", "fist");
    }
    pictures.push_back(bare);
  }
  if (const auto* both = worn(plan.slot)) pictures.insert(pictures.end(), both->begin(), both->end());
  if (const auto* own = plan.slot == plan.name ? nullptr : worn(plan.name))
    pictures.insert(pictures.end(), own->begin(), own->end());
  showPictures(part, pictures, outfit);
}

void Figure::showPictures(size_t part, const std::vector<std::string>& pictures, const Outfit& outfit) {
  const FigurePart& plan = body_->parts[part];
  Limb& limb = limbs_[part];
  bool isFace = plan.name == "eyes" || plan.name == "mouth";
  size_t count = isFace ? 1 : pictures.size();
  if (count == 0 && !limb.object) return;
  Ref<Object> object = limbObject(part);
  if (!object) return;
  while (limb.sprites.size() < count) limb.sprites.push_back(object->Add<Sprite>());
  int order = orderOf(part);
  for (size_t i = 0; i < limb.sprites.size(); ++i) {
    if (!limb.sprites[i]) continue;
    Sprite& sprite = *limb.sprites[i];
    sprite.Shade = plan.tint;
    sprite.Order = order + static_cast<int>(std::min<size_t>(i, kLayers - 1));
    sprite.Size = {};
    sprite.CutTop = 0;
    if (isFace) continue;
    if (i >= pictures.size()) {
      sprite.Image = {};
      continue;
    }
    std::string own = build_ ? build_->pictures + pictures[i] : "";
    bool isDrawn = build_ && Picture::Exists(own);  // for this build, or else stretched to it
    sprite.Image = dyed(isDrawn ? own : body_->pictures + pictures[i]);
    if (build_ && !isDrawn)
      if (auto grow = build_->grow.find(plan.slot); grow != build_->grow.end())
        sprite.Size = Vec2{sprite.Image.Size().x * grow->second.x, sprite.Image.Size().y * grow->second.y} * kDrawnUnit;
    float cut = plan.name == "hair" ? outfit.cutHair : plan.name == "hair_back" ? outfit.cutBack : Garment::kNone;
    if (float height = sprite.Image.Size().y; cut > Garment::kNone / 2 && height > 0)
      sprite.CutTop = std::clamp((cut + height - sprite.Image.Pivot().y) / height, 0.0f, 1.0f);
  }
  if (Ref<Object> glow = object->Child("Glow")) {  // shines in the shape of what is on this part
    if (Ref<Sprite> shape = glow->Get<Sprite>(); shape && count == 0) {
      shape->Image = {};
    } else if (shape && limb.sprites[count - 1]) {
      shape->Image = limb.sprites[count - 1]->Image;
      shape->Size = limb.sprites[count - 1]->Size;
      shape->Order = order + kLayers - 1;
    }
  }
  if (plan.name == "hat") object->SetLocalPosition(joint(part) + Vec2{0, outfit.hatUp * kDrawnUnit});
}

// A thing without a picture for the hand is held as its icon, upright on the fist.
void Figure::holdIcon(const std::string& icon) {
  if (icon.empty() && !held_) return;
  Ref<Object> hold = Part("hold");
  if (!hold) return;
  if (!held_) {
    held_ = piece("Icon", hold);
    if (!held_) return;
    held_->SetLocalPosition({-0.09f, 0.12f});
    held_->SetScale(0.6f);
    held_->Need<Sprite>()->Order = orderOf(static_cast<size_t>(body_->Find("hold")));
  }
  held_->Get<Sprite>()->Image = icon.empty() ? Picture() : Picture::Load(icon);
}

void Figure::placeShadow() {
  if (!HasShadow || shadow_ || body_->shadow <= 0) return;
  shadow_ = piece("Shadow", object());
  if (!shadow_) return;
  shadow_->SetScale(body_->shadow * (look_ ? look_->scale : 1));
  Ref<Sprite> sprite = shadow_->Need<Sprite>();
  sprite->Image = Picture::Load("people/body/shadow");
  sprite->Order = -1;
}

// What stands beside somebody at the favourite place.
void Figure::placeThings() {
  bool here = motion_ && (motion_->name == look_->pose || motion_->name == look_->move);
  if (here && things_.empty())
    for (const ThingBeside& thing : look_->things) {
      Ref<Object> made = piece(Str("Thing", things_.size()), object());
      if (!made) return;
      things_.push_back(made);
      made->SetLocalPosition(Vec2{thing.at.x, -thing.at.y} * (kDrawnUnit * look_->scale));
      made->SetScale(look_->scale);
      Ref<Sprite> sprite = made->Need<Sprite>();
      sprite->Image = dyed(thing.picture);
      sprite->Order = thing.front ? 1000 : 0;
    }
  ShowAll(things_, here);
}

// --- faces, and parts that a pose hides

void Figure::express() {
  if (!key_ || !body_) return;
  auto show = [&](std::string_view part, const std::string& picture) {
    int i = body_->Find(part);
    if (i < 0 || limbs_[static_cast<size_t>(i)].sprites.empty()) return;
    if (const Ref<Sprite>& sprite = limbs_[static_cast<size_t>(i)].sprites[0])
      sprite->Image = dyed("people/face/" + picture);
  };
  auto chosen = [](const Ref<Sprite>& sprite) {
    std::string name = shown(sprite).Name();
    return name.substr(name.find('_') + 1);
  };
  if (look_ && look_->creature.empty()) {
    std::string own = chosen(Eyes), eyes = !key_->eyes.empty() ? key_->eyes : !own.empty() ? own : look_->eyes;
    if (blinkIn_ <= 0 && eyes != "happy" && eyes != "hurt") eyes = "shut";
    show("eyes", "eyes_" + eyes);
    own = chosen(Mouth);
    show("mouth", "mouth_" + (!key_->mouth.empty() ? key_->mouth : !own.empty() ? own : look_->mouth));
  }
  for (size_t i = 0; i < limbs_.size(); ++i) {
    const FigurePart& plan = body_->parts[i];
    Limb& limb = limbs_[i];
    if (!plan.faces.empty() && !limb.sprites.empty()) {
      bool has = std::ranges::find(plan.faces, key_->face) != plan.faces.end();
      const Picture face = Picture::Load(body_->pictures + plan.picture + (has ? "_" + key_->face : ""));
      if (!limb.sprites[0]->Image || !face || !Sheets::IsOnItsWay(*face.info())) limb.sprites[0]->Image = face;
    }
    bool hides = std::ranges::find(key_->hide, plan.name) != key_->hide.end();
    if (hides != limb.hidden)
      for (const Ref<Sprite>& sprite : limb.sprites)
        if (sprite) sprite->SetEnabled(!hides);
    limb.hidden = hides;
  }
}
