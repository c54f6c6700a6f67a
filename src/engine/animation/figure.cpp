#include "engine/animation/figure.h"

#include <algorithm>

#include "engine/animation/figure_data.h"
#include "engine/drawing/camera.h"
#include "engine/time/clock.h"

DESCRIBE(Figure, Component) {
  FIELDS(Who, HasShadow, Face, Eyes, Mouth, Hair, Worn)
  METHODS(SetWho, PutOn)
  ORDER(50)  // after what decides of the look in a late frame
}

void Figure::created() { setUp(); }

void Figure::SetWho(std::string who) {
  if (who == Who && body_) return;
  Who = std::move(who);
  for (const Ref<Object>& thing : things_)
    if (thing) thing->Destroy();
  things_.clear();
  if (shadow_) shadow_->Destroy();
  shadow_ = {};
  setUp();
}

// Another person in the same body keeps the parts, and what the template has hung on them.
void Figure::setUp() {
  const FigureBody* before = body_;
  look_ = Figures::Look(Who);
  bool isPerson = look_ && look_->creature.empty();
  body_ = Figures::Body(isPerson ? "person" : look_ ? look_->creature : Who);
  auto build = look_ && body_ ? body_->builds.find(look_->build) : std::map<std::string, FigureBuild>::const_iterator();
  build_ = look_ && body_ && build != body_->builds.end() ? &build->second : nullptr;
  values_.clear();
  motion_ = nullptr;
  key_ = nullptr;
  if (body_ != before) {
    if (frame_) frame_->Destroy();
    frame_ = {};
    limbs_.clear();
  }
  if (!body_) return;
  limbs_.resize(body_->parts.size());
  if (!frame_) frame_ = piece("Frame", object());
  for (size_t i = 0; i < limbs_.size(); ++i)
    if (limbs_[i].object) limbs_[i].object->SetLocalPosition(joint(i));
  object().Need<SortingGroup>();
  // A first pose, so that a figure without an animator stands properly too.
  if (const Motion* stand = FindMotion("stand") ? FindMotion("stand") : FindMotion("idle")) {
    std::vector<float> values;
    body_->moves.Sample(*stand, 0, values);
    Pose(*stand, 0, values);
  }
  dress();
}

// A child of that name, which a copy of a living figure has already, or a new one. All parts are seen by the cameras
// that see the figure.
Ref<Object> Figure::piece(const std::string& name, const Ref<Object>& parent) {
  Ref<Object> made = parent->Child(name);
  if (!made || made->IsDoomed()) made = Object::Make(name, parent);
  if (made) made->SetLayer(object().Layer());
  return made;
}

Vec2 Figure::joint(size_t part) const {
  Vec2 at = body_->parts[part].joint;
  if (build_)
    if (auto own = build_->joints.find(body_->parts[part].name); own != build_->joints.end()) at = own->second;
  return {at.x * kDrawnUnit, -at.y * kDrawnUnit};
}

// Parts have places of their own in the drawing order, with room for several pictures.
int Figure::orderOf(size_t part) const { return static_cast<int>(body_->parts.size() - part) * kLayers; }

Ref<Object> Figure::limbObject(size_t part) {
  Limb& limb = limbs_[part];
  if (limb.object) return limb.object;
  const FigurePart& plan = body_->parts[part];
  Ref<Object> parent = plan.parentIndex < 0 ? frame_ : limbObject(static_cast<size_t>(plan.parentIndex));
  if (!parent) return {};
  if (Ref<Object> prepared = object().Child(plan.name)) prepared->SetParentLocally(parent);
  limb.object = piece(plan.name, parent);
  if (!limb.object) return {};
  limb.object->SetLocalPosition(joint(part));
  limb.object->SetLocalRotation(limb.turn);
  limb.sprites = limb.object->GetAll<Sprite>();
  if (!plan.rider.empty())
    limb.object->Need<SortingGroup>()->Order = orderOf(part);  // whoever sits there is drawn there
  return limb.object;
}

Ref<Object> Figure::Part(std::string_view name) {
  int part = body_ ? body_->Find(name) : -1;
  return part < 0 ? nullptr : limbObject(static_cast<size_t>(part));
}

std::string Figure::RiderPose() const {
  if (body_)
    for (const FigurePart& part : body_->parts)
      if (!part.rider.empty()) return part.rider;
  return "";
}

Box Figure::Bounds() const {
  if (!body_) return {object().Position().xy(), {}};
  const auto& [left, top, right, bottom] = body_->box;
  Vec2 a = object().ToWorld({left * kDrawnUnit, -bottom * kDrawnUnit}),
       b = object().ToWorld({right * kDrawnUnit, -top * kDrawnUnit});
  return {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::abs(b.x - a.x), std::abs(b.y - a.y)}};
}

// What no camera sees needs no poses.
bool Figure::IsNearView() const {
  constexpr float kMargin = 1.5f;  // for things held, and because the camera may still move in this frame
  Box bounds = Bounds();
  bounds.min -= Vec2{kMargin, kMargin};
  bounds.size += Vec2{2 * kMargin, 2 * kMargin};
  const std::vector<Component*>& cameras = ClassOf<Camera>().Live();
  return cameras.empty() || std::ranges::any_of(cameras, [&](const Component* c) {
           const Camera& camera = static_cast<const Camera&>(*c);
           const std::vector<int>& layers = camera.OnlyLayers;
           bool looks = layers.empty() || std::ranges::find(layers, object().Layer()) != layers.end();
           return looks && camera.View(object().Depth()).Overlaps(bounds);
         });
}

// --- moving

const Motion* Figure::FindMotion(std::string_view name) const {
  if (!body_) return nullptr;
  if (look_ && name == "stand") name = look_->pose;
  if (look_ && name == "walk") name = look_->move;
  return body_->moves.Find(name);
}

// Some things are laid aside in a pose, others are only there in somebody's favourite one.
bool Figure::changesClothes(const Motion* before, const Motion& now) const {
  if (!before || before->off != now.off) return true;
  if (!look_ || !look_->creature.empty()) return false;
  auto isOne = [&](const std::string& name) { return (before->name == name) != (now.name == name); };
  bool hasMore = !look_->holdStill.empty() || !look_->farStill.empty() || !look_->things.empty();
  return isOne("sleep") || (hasMore && (isOne(look_->pose) || isOne(look_->move)));
}

void Figure::Pose(const Motion& motion, float time, const std::vector<float>& values) {
  if (!body_ || !frame_) return;
  if (&motion != motion_) {
    if (changesClothes(motion_, motion)) dressed_ = false;
    motion_ = &motion;
  }
  const KeyPose* key = &motion.keys[static_cast<size_t>(motion.KeyAt(time))];
  if (key != key_) {
    key_ = key;
    express();
  }
  bool first = values_.size() != values.size();
  if (first) values_.assign(values.size(), 1e9f);
  bool wholeMoved = false;
  for (size_t c = 0; c < values.size(); ++c) {
    if (std::abs(values[c] - values_[c]) < 1e-4f) continue;
    values_[c] = values[c];
    int part = body_->channelParts[c];
    if (part < 0)
      wholeMoved = true;
    else if (body_->moves.Channels()[c].kind == Channel::Kind::Turn)
      limbs_[static_cast<size_t>(part)].pose = values[c];
  }
  if (wholeMoved) {  // the first four channels of every set
    float scale = look_ ? look_->scale : 1, share = scale * (build_ ? build_->root : 1);
    frame_->SetLocalPosition({values[0] * share, values[1] * share});
    frame_->SetScale({values[2] * scale, values[3] * scale, 1});
  }
  turnLimbs();
}

void Figure::turnLimbs() {
  // What hangs straight down comes second: it needs to know how its parents stand, and the list has them in the order
  // of drawing. Nothing hangs on something that hangs.
  for (int pass = 0; pass < 2; ++pass) {
    for (size_t i = 0; i < limbs_.size(); ++i) {
      Limb& limb = limbs_[i];
      if (limb.hangs != (pass == 1)) continue;
      float turn = limb.extra + (limb.fixed ? 0 : limb.pose);
      if (limb.hangs)
        for (int up = body_->parts[i].parentIndex; up >= 0; up = body_->parts[static_cast<size_t>(up)].parentIndex)
          turn -= limbs_[static_cast<size_t>(up)].turn;
      if (std::abs(turn - limb.turn) < 0.01f) continue;
      limb.turn = turn;
      if (limb.object) limb.object->SetLocalRotation(turn);
    }
  }
}

// Wheels roll by the way gone.
void Figure::turnWheels() {
  float at = object().Position().x, way = at - wheelAt_;
  wheelAt_ = at;
  if (way == 0 || std::abs(way) > 2) return;  // it was put elsewhere
  float size = object().WorldScale().x;
  for (size_t i = 0; i < limbs_.size(); ++i)
    if (float radius = body_->parts[i].wheel; radius > 0 && size != 0)
      limbs_[i].extra = WrapAngle(limbs_[i].extra - way / (size * radius * kDrawnUnit) * kDegrees);
  turnLimbs();
}

// Long hair moves in the wind, and flies behind whoever runs.
void Figure::sway() {
  if (std::ranges::none_of(limbs_, [](const Limb& limb) { return limb.sway != 0 && limb.object; })) return;
  constexpr float kFast = 6;  // units a second
  const float at = object().Position().x, way = std::abs(at - std::exchange(blownFrom_, at));
  if (Clock::FrameTime() > 0) blown_ = Lerp(blown_, std::min(way / Clock::FrameTime() / kFast, 1.0f), 0.1f);
  const auto now = static_cast<float>(Clock::Now());
  const float wind = std::sin(now * 2.1f) + 0.4f * std::sin(now * 5.3f) + 4 * blown_;
  for (const Limb& limb : limbs_)
    if (limb.sway != 0 && limb.object) limb.object->SetLocalRotation(limb.turn + limb.sway * wind);
}

void Figure::blink() {
  blinkIn_ -= Clock::FrameTime();
  if (blinkIn_ > 0) return;
  bool opens = blinkIn_ < -0.11f;
  if (opens) {
    // Everybody has a rhythm of their own that costs the game's chance nothing.
    float own = std::abs(std::sin(static_cast<float>(Clock::Now()) * 12.9f + object().Position().x * 78.2f));
    blinkIn_ = 1.6f + 3.2f * own;
  }
  express();
}

void Figure::lateFrame() {
  if (!body_) return;
  if (choicesChanged() || !dressed_) dress();
  if (look_) blink();
  turnWheels();
  sway();
}
