// DataFile.h: the form in which the game server sends its data files, and in which the device keeps them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

/// By these the server and the device know whether they have the same file. Digests in 32 digits, or empty where there is no file.
struct DataFileHashes {
    std::string packed;
    std::string raw;
};

struct DataFile {
    std::string content;
    DataFileHashes hashes;
};

/// A frame of LZ4Ash.
std::string PackDataFile(std::string_view content);
/// Nothing if it is damaged.
std::optional<DataFile> UnpackDataFile(std::string_view packed);
