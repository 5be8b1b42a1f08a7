#pragma once

#include "engine/core/Bytes.h"

namespace engine {

enum class FileAccess { Everyone, OnlyUser };  // who may read it

// None when there is no such file or it cannot be read.
std::optional<Bytes> ReadFile(const std::string& path);
// The paths of all files below a folder that end like one of these (".xml"), by their names without the ending.
std::map<std::string, std::string, std::less<>> FilesByName(const std::string& folder,
                                                            const std::vector<std::string>& endings);
// The file is either whole or as it was before, also after a crash. Missing folders are made.
// False, with a line in the log, when it cannot be written.
bool WriteFile(const std::string& path, ByteView bytes, FileAccess access = FileAccess::Everyone);

// Makes the folder that `path` lies in, and those above it.
void MakeFolderOf(const std::string& path);

// Where this user's settings and this game's own files belong. The environment can move them
// (XDG_CONFIG_HOME, XDG_DATA_HOME), which is how tests keep to themselves. They may not exist yet.
std::string ConfigFolder();
std::string PersistentFolder();
// That of the running program: the build puts there what it has packed.
std::string ProgramFolder();

}  // namespace engine
