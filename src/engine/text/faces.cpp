#include "engine/text/faces.h"

#include <ft2build.h>
#include <hb.h>

#include <array>
#include <cstdlib>
#include <filesystem>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/root.h"
#include FT_FREETYPE_H

namespace {
namespace fs = std::filesystem;

std::vector<fs::path> fontFolders() {
  std::vector<fs::path> folders;
  if (const char* setting = std::getenv("QUORVEL_FONT")) {
    fs::path path = setting;
    folders.push_back(fs::is_directory(path) ? path : path.parent_path());
  }
  folders.push_back(fs::path(ProjectRoot()) / "data/fonts");
  folders.push_back("/usr/share/fonts/truetype/tlwg");
  folders.push_back("/usr/share/fonts/truetype/ancient-scripts");
  if (const char* home = std::getenv("HOME")) {
    folders.push_back(fs::path(home) / ".local/share/fonts");
    folders.push_back(fs::path(home) / ".fonts");
  }
  for (const char* system : {"/usr/local/share/fonts", "/usr/share/fonts", "/system/fonts", "/Library/Fonts"})
    folders.push_back(system);
  return folders;
}

std::string findFile(const std::string& name) {
  std::error_code error;
  for (const fs::path& folder : fontFolders()) {
    if (fs::exists(folder / name, error)) return (folder / name).string();
    for (fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error), end;
         !error && entry != end; entry.increment(error))
      if (entry->path().filename() == name) return entry->path().string();
  }
  return "";
}

std::string usualFile() {
  const char* setting = std::getenv("QUORVEL_FONT");
  if (setting && fs::is_regular_file(setting)) return setting;
  return findFile("Laksaman-Bold.ttf");
}

void open(Face& face) {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  if (face.file.empty() || FT_New_Face(library, face.file.c_str(), 0, &face.drawing) != 0) {
    face.drawing = nullptr;
    return;
  }
  hb_blob_t* content = hb_blob_create_from_file(face.file.c_str());
  hb_face_t* shapes = hb_face_create(content, 0);
  face.shaping = hb_font_create(shapes);
  face.unitsPerSize = static_cast<float>(hb_face_get_upem(shapes));
  hb_face_destroy(shapes);
  hb_blob_destroy(content);
}

std::array<Face, Face::kCount> openAll() {
  std::array<Face, Face::kCount> faces;
  faces[Face::Usual].file = usualFile();
  faces[Face::Italic].file = findFile("Laksaman-BoldItalic.ttf");
  faces[Face::Signs].file = findFile("Symbola_hint.ttf");
  for (Face& face : faces) open(face);
  if (!faces[Face::Usual].drawing) {
    Log::Error("The font Laksaman Bold is missing: install fonts-tlwg-laksaman-ttf, or name its file in QUORVEL_FONT");
    faces[Face::Usual] = faces[Face::Signs];
  }
  if (!faces[Face::Italic].drawing) {
    faces[Face::Italic] = faces[Face::Usual];
    faces[Face::Italic].slants = true;
  }
  return faces;
}
}  // namespace

const Face& Face::Of(Kind kind) {
  static const std::array<Face, kCount> faces = openAll();
  return faces[kind];
}

bool Face::Has(char32_t character) const { return drawing && FT_Get_Char_Index(drawing, character) != 0; }
