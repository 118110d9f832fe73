// LocalStorageManager.h: downloaded content that is kept on the device.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/GlobalState.h"

/// Files go by the address they came from. Each version of the game keeps its own, in a folder of its name.
class LocalStorageManager
{
public:
    /// Names of folders below the storage root; the program sets them before the first use.
    static inline Global<std::string> cacheFolder;
    static inline Global<std::string> temporaryFolder;

    /// "https://host.com/img/a.png" is img/a.png in the folder: parts that end in ".com" are left out. No name leads out of the folder.
    static std::filesystem::path FullPath(std::string_view filename, std::string_view folder);

    /// Cached content with the hash that it was written with, of which 32 characters are kept. A copy with another hash is out of
    /// date and reads as nothing; the text tells why.
    static std::pair<std::optional<std::string>, std::string> ReadCacheFile(std::string_view filename, std::string_view hash);
    /// Logs a failure and returns false.
    static bool WriteCacheFile(std::string_view filename, std::string_view hash, std::string_view data);

    /// Deletes what other versions of the game have left, and all temporary files.
    static void ClearStorageRoot(std::string_view folderToKeep);
    /// Deletes the cache together with cached layouts and skins of the UI.
    static void DeleteCacheDir();
};
