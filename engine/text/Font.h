#pragma once

namespace engine {

class FontFace;

// A typeface by name: a regular and a bold file, and further files asked for the letters that these lack.
// Texts name their font; the theme defines which there are.
class Font {
 public:
  // The font of that name. An empty or unknown name gives the standard one, which has all our scripts.
  static const Font& Named(std::string_view name);
  // Adds a font, or changes it for texts laid out from now on. Files are found by their bare name, in
  // `folder` and then among the system's fonts; one that is nowhere is logged and left out.
  static void Define(std::string name, const std::vector<std::string>& regular, const std::vector<std::string>& bold,
                     const std::string& folder = "");

  const std::string& Name() const { return _name; }
  // The files in the order in which they are asked for a letter.
  const std::vector<FontFace*>& Faces(bool bold) const { return bold && !_bold.empty() ? _bold : _regular; }

 private:
  std::string _name;
  std::vector<FontFace*> _regular, _bold;
};

}  // namespace engine
