#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/sprite.h"

struct FigureBody;
struct FigureBuild;
struct FigureLook;
struct Garment;
struct KeyPose;
struct Motion;

// A person or a creature, put together from parts that move. Each part is an object below this one, made when it is
// needed; a child that carries the name of a part from the start ("hold", "head") becomes that part, with all that
// hangs on it. An Animator on this object or above plays the poses.
//
// What the game decides of the look is told by pictures: Face, Eyes, Mouth, Hair and Worn are sprites that are switched
// off ("off": true), so they aren't drawn themselves. Whoever sets their pictures, as equipment slots and the chosen
// look do, changes the figure; one on a hidden object tells nothing:
//   Face   a mark of the face or the bare head, dyed in the colour of the skin: "people/face/skin-tan/mark_freckles"
//   Eyes   "people/face/eyes_calm"; Mouth "people/face/mouth_oh"; a pose with eyes or a mouth of its own goes first
//   Hair   "people/hair/hair05"
//   Worn   any picture that one garment of the wardrobe has to itself, which then is worn with all its pictures;
//          of anything else ("icons/milk") the picture is held in the hand; what is drawn behind everything (an Order
//          below 0) is carried on the back instead
class Figure : public Component {
 public:
  std::string Who = "ton";  // of data/figures/people.json, or a creature
  bool HasShadow = false;
  Ref<Sprite> Face, Eyes, Mouth, Hair;
  std::vector<Ref<Sprite>> Worn;

  void SetWho(std::string who);
  // Things of data/figures/wardrobe.json by name, beside what the sprites tell.
  void PutOn(const std::string& thing);

  Ref<Object> Part(std::string_view name);  // none when this body has no such part
  std::string RiderPose() const;            // how one sits on it; empty: nobody can

  // For the animator: the movement of that name, which for standing and walking may be this one's own way.
  const Motion* FindMotion(std::string_view name) const;
  const FigureBody* Body() const { return body_; }
  const std::map<std::string, std::string>& Colours() const { return colours_; }  // of skin, hair and own clothes
  void Pose(const Motion& motion, float time, const std::vector<float>& values);
  bool IsNearView() const;

  Box Bounds() const;  // when standing, in the world
  void created() override;
  void lateFrame() override;

 private:
  struct Limb {
    Ref<Object> object;
    std::vector<Ref<Sprite>> sprites;
    float pose = 0, extra = 0, turn = 0;  // what the pose says, what clothes add, both as it stands
    float sway = 0;                       // in the wind, to both sides
    bool hangs = false, fixed = false, hidden = false;
  };
  struct Outfit;

  void setUp();
  bool changesClothes(const Motion* before, const Motion& now) const;
  Ref<Object> piece(const std::string& name, const Ref<Object>& parent);
  Ref<Object> limbObject(size_t part);
  Vec2 joint(size_t part) const;
  static constexpr int kLayers = 8;
  int orderOf(size_t part) const;
  // --- dressing
  bool choicesChanged();
  void dress();
  void chooseGarments(Outfit& outfit) const;
  void wearChoices(Outfit& outfit) const;
  void layOut(Outfit& outfit);
  void layGarment(Outfit& outfit, const Garment& garment, const std::string& kind);
  void drawPart(size_t part, const Outfit& outfit);
  void showPictures(size_t part, const std::vector<std::string>& pictures, const Outfit& outfit);
  void holdIcon(const std::string& icon);
  void placeThings();
  void placeShadow();
  Picture dyed(const std::string& picture) const;
  // --- moving
  void express();
  void turnLimbs();
  void turnWheels();
  void sway();
  void blink();

  const FigureBody* body_ = nullptr;
  const FigureLook* look_ = nullptr;
  const FigureBuild* build_ = nullptr;
  std::map<std::string, std::string> colours_;
  std::vector<std::string> putOn_;
  std::vector<Picture> choices_;
  std::vector<bool> slung_;  // of Worn: on the back
  std::vector<Limb> limbs_;
  Ref<Object> frame_;  // all parts hang on it: it is shifted and stretched with the whole body
  std::vector<Ref<Object>> things_;
  Ref<Object> shadow_, held_;

  const Motion* motion_ = nullptr;
  const KeyPose* key_ = nullptr;
  std::vector<float> values_;
  bool dressed_ = false;
  float blinkIn_ = 2, wheelAt_ = 0, blownFrom_ = 0, blown_ = 0;
};
