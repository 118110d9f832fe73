// PatchStream.h: the commands by which games turn the installed files of a content pack into those of another version.
#pragma once

#include <map>
#include <string>

/// The files of an installed pack: contents by path, with "/" between folders.
using PackFiles = std::map<std::string, std::string>;

/// A pack that isn't installed yet has no files.
std::string MakePatchStream(const PackFiles& installed, const PackFiles& wanted);
