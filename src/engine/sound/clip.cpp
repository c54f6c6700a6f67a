#include "engine/sound/clip.h"

#include <sndfile.h>

#include <algorithm>
#include <memory>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/data/data_files.h"

static const Sound::Info* findClip(std::string_view path) {
  static std::unordered_map<std::string, std::unique_ptr<Sound::Info>>
      known;  // by file; none for those that can't be read
  if (path.empty() || path.find("..") != path.npos) return nullptr;
  std::string file = DataFiles::Path("sounds/" + std::string(path) + ".ogg");
  auto [at, isNew] = known.try_emplace(file);
  if (!isNew) return at->second.get();
  SF_INFO format{};
  SNDFILE* opened = sf_open(file.c_str(), SFM_READ, &format);
  if (!opened) return nullptr;
  const char* comment = sf_get_string(opened, SF_STR_COMMENT);
  const bool isTuned = comment && std::string_view(comment) == "tuned";
  sf_close(opened);
  if (format.frames <= 0 || format.channels < 1 || format.channels > 2) return nullptr;
  at->second = std::make_unique<Sound::Info>(
      Sound::Info{std::string(path), file, format.samplerate, format.channels, format.frames, isTuned});
  return at->second.get();
}

Sound Sound::Load(std::string_view path) {
  const Info* clip = findClip(path);
  if (!clip && !path.empty()) Log::Warning("There is no sound \"", path, "\"");
  return Sound(clip);
}
bool Sound::Exists(std::string_view path) { return findClip(path); }
std::string Sound::Name() const { return info_ ? info_->name : ""; }
float Sound::Length() const { return info_ ? static_cast<float>(info_->Length()) : 0; }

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
