#pragma once
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <sndfile.hh>
#include <vector>

#include "effects.h"

// From a text to its OGG file.

// Gives an OGG file's pages a fixed serial number, in place of one by chance, and their sums again.
inline void settle(const fs::path& path) {
  std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
  string data(std::istreambuf_iterator<char>(file), {});
  for (size_t page = 0; page + 27 <= data.size();) {
    size_t pieces = uint8_t(data[page + 26]), size = 27 + pieces;
    for (size_t i = 0; i < pieces; i++) size += uint8_t(data[page + 27 + i]);
    data.replace(page + 14, 4, "game");
    data.replace(page + 22, 4, 4, '\0');
    uint32_t sum = 0;
    for (size_t i = page; i < page + size; i++) {
      sum ^= uint32_t(uint8_t(data[i])) << 24;
      for (int bit = 0; bit < 8; bit++) sum = sum << 1 ^ (sum >> 31 ? 0x04c11db7 : 0);
    }
    for (int i = 0; i < 4; i++) data[page + 22 + size_t(i)] = char(sum >> 8 * i);
    page += size;
  }
  file.seekp(0);
  file.write(data.data(), std::streamsize(data.size()));
}

inline void save(const fs::path& path, const std::vector<Sound>& sides, const char* comment = nullptr) {
  {
    int count = int(sides.size());
    SndfileHandle file(path.string(), SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, count, int(rate));
    double quality = sides.size() > 1 ? .3 : .2;  // effects have little to lose
    file.command(SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    if (comment) file.setString(SF_STR_COMMENT, comment);
    Sound block;
    for (size_t i = 0; i < sides[0].size(); i++) {
      for (auto& side : sides) block.push_back(side[i]);
      if (block.size() < 4096 && i + 1 < sides[0].size()) continue;
      file.write(block.data(), sf_count_t(block.size()));
      block.clear();
    }
  }
  settle(path);
}

inline void render(const fs::path& path) {
  fs::path out = fs::absolute(path).parent_path().parent_path() / "../../data/sounds";
  string name = path.stem().string();
  if (path.parent_path().filename() == "tunes") {
    Tune tune(path);
    if (!tune.aside) out /= "BGM";
    fs::create_directories(out);
    return save(out / (name + ".ogg"), render_tune(tune));
  }
  fs::create_directories(out);
  auto sounds = render_effect(path);
  for (size_t i = 0; i < sounds.size(); i++)
    save(out / (name + (sounds.size() > 1 ? "-" + std::to_string(i + 1) : "") + ".ogg"), {sounds[i]},
         is_tuned(path) ? "tuned" : nullptr);
}
