#include "engine/sound/clip.h"

#include <sndfile.h>

#include <algorithm>
#include <cctype>
#include <cstring>
#include <fstream>
#include <memory>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/data/data_files.h"

namespace {
// What a file tells of itself at its ends. The library would make ready to decode it as well, which takes many times as
// long, and all sounds are looked at before the menu opens.
bool readEnds(const std::string& file, Sound::Info& clip) {
  constexpr std::streamoff kBeginning = 4096, kEnd = 65536;  // the last page begins in that
  std::ifstream in(file, std::ios::binary | std::ios::ate);
  const std::streamoff size = in.tellg();
  if (size <= 0) return false;
  auto part = [&](std::streamoff from, std::streamoff length) {
    std::string bytes(static_cast<size_t>(std::min(length, size - from)), 0);
    in.seekg(from);
    in.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    return bytes;
  };
  const std::string first = part(0, kBeginning), last = part(std::max<std::streamoff>(0, size - kEnd), kEnd);
  const size_t format = first.find("\x01vorbis"), page = last.rfind("OggS");
  if (!first.starts_with("OggS") || format == first.npos || format + 16 > first.size()) return false;
  if (page == last.npos || page + 14 > last.size()) return false;
  int32_t rate = 0;
  std::memcpy(&rate, &first[format + 12], sizeof rate);
  std::memcpy(&clip.frames, &last[page + 6], sizeof clip.frames);
  clip.channels = first[format + 11];
  clip.rate = rate;
  std::string comments = first.substr(format + 16);
  std::ranges::transform(comments, comments.begin(), [](unsigned char c) { return std::tolower(c); });
  clip.isTuned = comments.find("comment=tuned") != comments.npos;
  return rate > 0 && clip.frames > 0 && (clip.channels == 1 || clip.channels == 2);
}

const Sound::Info* findClip(std::string_view path) {
  // By file; none for those that can't be read.
  static std::unordered_map<std::string, std::unique_ptr<Sound::Info>> known;
  if (path.empty() || path.find("..") != path.npos) return nullptr;
  std::string file = DataFiles::Path("sounds/" + std::string(path) + ".ogg");
  auto [at, isNew] = known.try_emplace(file);
  if (!isNew) return at->second.get();
  Sound::Info clip{std::string(path), file};
  if (readEnds(file, clip)) at->second = std::make_unique<Sound::Info>(std::move(clip));
  return at->second.get();
}
}  // namespace

Sound Sound::Load(std::string_view path) {
  const Info* clip = findClip(path);
  if (!clip && !path.empty()) Log::Warning("There is no sound \"", path, "\"");
  return Sound(clip);
}
bool Sound::Exists(std::string_view path) { return findClip(path); }
std::string Sound::Name() const { return info_ ? info_->name : ""; }

void ValueOf<Sound>::read(Sound& sound, const Data& data, Reading& reading) {
  if (!data.Is(Data::Kind::Text)) return reading.Fail(data, "the name of a sound");
  if (!data.text.empty() && !Sound::Exists(data.text)) return reading.Fail(data, "a sound of data/sounds");
  sound = data.text.empty() ? Sound() : Sound::Load(data.text);
}

static const bool soundsAreChecked = DataFiles::AddReader("sounds/", [] {
  for (const std::string& file : DataFiles::Below("sounds"))
    if (!Sound::Exists(file.substr(0, file.rfind('.'))))
      DataFiles::Mistake("sounds/" + file, 0, "isn't a sound in OGG format");
});

// --- reading

static SNDFILE* Opened(void* file) { return static_cast<SNDFILE*>(file); }

ClipReader::ClipReader(const Sound::Info& clip, bool mono) : clip_(clip), mono_(mono || clip.channels == 1) {
  SF_INFO format{};
  file_ = sf_open(clip.file.c_str(), SFM_READ, &format);
}
ClipReader::~ClipReader() {
  if (file_) sf_close(Opened(file_));
}

void ClipReader::Seek(double seconds) {
  if (file_)
    sf_seek(Opened(file_), std::clamp<int64_t>(static_cast<int64_t>(seconds * clip_.rate), 0, clip_.frames), SEEK_SET);
}

std::vector<int16_t> ClipReader::Read(int64_t frames, bool loops) {
  size_t channels = static_cast<size_t>(clip_.channels);
  std::vector<int16_t> samples(static_cast<size_t>(frames) * channels);
  int64_t got = 0;
  while (file_ && got < frames) {
    int64_t now = sf_readf_short(Opened(file_), samples.data() + static_cast<size_t>(got) * channels, frames - got);
    got += std::max<int64_t>(now, 0);
    if (got == frames || !loops) break;
    if (sf_seek(Opened(file_), 0, SEEK_SET) != 0 || (now <= 0 && got == 0)) break;
  }
  samples.resize(static_cast<size_t>(got) * channels);
  if (!mono_ || channels == 1) return samples;
  std::vector<int16_t> mixed(static_cast<size_t>(got));
  for (size_t i = 0; i < mixed.size(); ++i) mixed[i] = static_cast<int16_t>((samples[2 * i] + samples[2 * i + 1]) / 2);
  return mixed;
}
