#include "engine/text/rich_text.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/base/texts.h"

namespace {
constexpr char32_t kPictureCharacter = 0xFFFC;
constexpr float kMostSize = 400;
constexpr std::string_view kTags[] = {"color", "alpha", "size", "b", "i", "br", "link", "sprite"};
enum TagKind { kColor, kAlpha, kSize, kBold, kItalic, kBreak, kLink, kSprite, kTagKinds, kNoTag = kTagKinds };

struct Tag {
  TagKind kind = kNoTag;
  bool closes = false;
  std::string_view value;  // within the text that is read
  size_t length = 0;
  int link = -1;
};

bool takesValue(TagKind kind) { return kind != kBold && kind != kItalic && kind != kBreak; }

// The tag at the start of a text, or kNoTag for anything that isn't wholly one.
Tag tagAt(std::string_view text) {
  size_t end = text.substr(0, 200).find('>');
  if (end == text.npos) return {};
  Tag tag;
  std::string_view inside = text.substr(1, end - 1);
  if (inside.starts_with('/')) {
    tag.closes = true;
    inside.remove_prefix(1);
  } else if (inside == "br/" || inside == "br /") {
    inside = "br";
  }
  size_t equals = inside.find('=');
  std::string name = Texts::Lower(inside.substr(0, equals));
  if (equals != inside.npos) tag.value = inside.substr(equals + 1);
  if (tag.value.size() >= 2 && tag.value.front() == '"' && tag.value.back() == '"')
    tag.value = tag.value.substr(1, tag.value.size() - 2);
  for (int kind = 0; kind < kTagKinds; ++kind)
    if (name == kTags[kind]) tag.kind = static_cast<TagKind>(kind);
  if (tag.kind != kNoTag && !tag.closes && takesValue(tag.kind) != !tag.value.empty()) tag.kind = kNoTag;
  tag.length = end + 1;
  return tag;
}

// Follows the tags through a text. They may close in any order.
class TagReader {
 public:
  TagReader(RichText& into, float size) : into_(into), usualSize_(size) { changeLook(); }

  void Open(Tag tag) {
    if (tag.kind == kBreak) return Add(U'\n');
    if (tag.kind == kSprite) return addPicture(tag.value);
    if (tag.kind == kLink) {
      tag.link = static_cast<int>(into_.links.size());
      into_.links.emplace_back(tag.value);
    }
    open_.push_back(tag);
    changeLook();
  }
  void Close(const Tag& tag) {
    auto last = std::find_if(open_.rbegin(), open_.rend(), [&](const Tag& open) { return open.kind == tag.kind; });
    if (last == open_.rend()) return;
    open_.erase(std::next(last).base());
    changeLook();
  }
  void Add(char32_t character) {
    into_.characters.push_back(character);
    into_.lookOf.push_back(static_cast<int>(into_.looks.size()) - 1);
  }

 private:
  void addPicture(std::string_view path) {
    RichText::Look usual = into_.looks.back(), look = usual;
    look.picture = static_cast<int>(into_.pictures.size());
    into_.pictures.emplace_back(path);
    into_.looks.push_back(look);
    Add(kPictureCharacter);
    into_.looks.push_back(usual);
  }

  void changeLook() {
    RichText::Look look;
    look.size = usualSize_;
    for (const Tag& tag : open_) apply(tag, look);
    into_.looks.push_back(look);
  }
  // A misspelt colour or size leaves the text as it is.
  static void apply(const Tag& tag, RichText::Look& look) {
    if (tag.kind == kBold) look.bold = true;
    if (tag.kind == kItalic) look.italic = true;
    if (tag.kind == kLink) look.link = tag.link;
    if (tag.kind == kSize) look.size = sizeFrom(tag.value, look.size);
    if (tag.kind == kAlpha) {
      if (auto color = Color::Parse("#000000" + Texts::Replace(std::string(tag.value), "#", "")))
        look.color.a = color->a;
    }
    if (tag.kind == kColor) {
      if (auto color = Color::Parse(tag.value)) {
        look.color = *color;
        look.ownColor = true;
      }
    }
  }
  static float sizeFrom(std::string_view value, float usual) {
    bool isShare = value.ends_with('%');
    if (isShare) value.remove_suffix(1);
    float number = Numbers::FloatOr0(value);
    if (isShare) number *= usual / 100;
    return number > 0 ? std::min(number, kMostSize) : usual;
  }

  RichText& into_;
  float usualSize_;
  std::vector<Tag> open_;
};
}  // namespace

RichText RichText::Read(std::string_view text, float size, bool withTags) {
  RichText read;
  TagReader tags(read, size);
  size_t plainFrom = 0;
  auto addPlain = [&](size_t until) {
    for (char32_t c : Texts::Characters(text.substr(plainFrom, until - plainFrom)))
      if (c != U'\r') tags.Add(c);
  };
  for (size_t i = 0; withTags && (i = text.find('<', i)) != text.npos;) {
    Tag tag = tagAt(text.substr(i));
    if (tag.kind == kNoTag) {
      ++i;
      continue;
    }
    addPlain(i);
    tag.closes ? tags.Close(tag) : tags.Open(tag);
    plainFrom = i += tag.length;
  }
  addPlain(text.size());
  return read;
}
