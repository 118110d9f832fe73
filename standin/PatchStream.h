// PatchStream.h: the commands by which games turn the installed files of a content pack into those of another version.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

/// The files of an installed pack: contents by path, with "/" between folders.
using PackFiles = std::map<std::string, std::string>;

/// A pack that isn't installed yet has no files.
std::string MakePatchStream(const PackFiles& installed, const PackFiles& wanted);

/// By which games know whether a file, or a piece of a download, is whole: the CRC-32C that begins with 0 and isn't inverted.
std::uint32_t PatchChecksum(std::string_view bytes);
