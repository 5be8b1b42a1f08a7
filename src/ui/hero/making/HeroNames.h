#pragma once

// What a hero may be called. Lengths count UTF-16 units, as the server's do.
namespace HeroNames {

// What is left of a typed name: at creation no spaces and at most 8 letters; at a renaming no quotes or commas.
std::string CleanForCreation(std::string_view typed);
std::string CleanForRenaming(std::string_view typed);

// Tells whether the name will do. If not, a message box says why.
bool CheckForCreation(const std::string& name);
bool CheckForRenaming(const std::string& name, const std::string& old_name);

}  // namespace HeroNames
