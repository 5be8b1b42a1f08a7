/*
 * Keeps a table of fonts by name, each with a list of faces for regular and one for bold text.
 * Define gets each face from FindFace, which looks in the given folder and then among the system's
 * fonts, and Named looks the finished font up. The font with the empty name is made before any
 * other, so Named can fall back on it.
 */
#include "engine/text/Font.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/text/FontFace.h"

namespace engine {

namespace files = std::filesystem;

// The system's fonts by file name.
static const std::map<std::string, std::string>& SystemFonts() {
  static const auto fonts = [] {
    std::map<std::string, std::string> found;
    for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"}) {
      std::error_code failure;
      const auto options = files::directory_options::skip_permission_denied;
      // Errors go to `failure` and end the walk through this folder instead of throwing, so a
      // missing folder just gives no files.
      for (files::recursive_directory_iterator file(folder, options, failure), end; file != end;
           file.increment(failure)) {
        // The first of two files with the same name is kept, so /usr/share/fonts wins.
        found.emplace(file->path().filename(), file->path());
      }
    }
    return found;
  }();
  return fonts;
}

// None if there is no such file. Each file is read once.
static FontFace* FindFace(const std::string& file, const std::string& folder) {
  static std::map<std::string, std::unique_ptr<FontFace>> faces;
  std::string path = (files::path(folder) / file).string();
  std::error_code failure;
  if (!files::is_regular_file(path, failure)) {
    const auto found = SystemFonts().find(file);
    if (found == SystemFonts().end()) {
      LogError("text", "no such font: " + file);
      return nullptr;
    }
    path = found->second;
  }
  // A file that fails to load stays here as null and is not tried again. The map owns the faces
  // until the program ends, which keeps the bare pointers in each Font valid.
  const auto [face, is_new] = faces.try_emplace(path);
  if (is_new) face->second = FontFace::Load(path);
  return face->second.get();
}

static std::map<std::string, Font, std::less<>>& Fonts() {
  static std::map<std::string, Font, std::less<>> fonts;
  return fonts;
}

const Font& Font::Named(std::string_view name) {
  if (Fonts().empty()) Define("", {}, {});
  const auto font = Fonts().find(name);
  return font != Fonts().end() ? font->second : Fonts().at("");
}

void Font::Define(std::string name, const std::vector<std::string>& regular, const std::vector<std::string>& bold,
                  const std::string& folder) {
  if (!name.empty() && Fonts().empty()) Define("", {}, {});
  const auto load = [&folder](const std::vector<std::string>& names, const char* every_script) {
    std::vector<FontFace*> faces;
    for (const std::string& file : names) {
      if (FontFace* face = FindFace(file, folder)) faces.push_back(face);
    }
    FontFace* last = FindFace(every_script, folder);
    if (last && std::find(faces.begin(), faces.end(), last) == faces.end()) faces.push_back(last);
    return faces;
  };
  // An existing entry is changed in place, so references that Named gave out see the new files.
  Font& font = Fonts()[name];
  font._name = std::move(name);
  font._regular = load(regular, "NotoSansCJK-Regular.ttc");
  font._bold = load(bold.empty() ? regular : bold, "NotoSansCJK-Bold.ttc");
}

}  // namespace engine
