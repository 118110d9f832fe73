// LocalStorageManager.h: downloaded content that is kept on the device.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "core/Singletons.h"

/// Files go by the address they came from. Each version of the game keeps its own, in a folder below the storage root; what other
/// versions left is deleted when the manager is first asked for.
class LocalStorageManager : public MonoSingletonAuto<LocalStorageManager>
{
    REFLECTED_OBJECT(LocalStorageManager)

public:
    /// The name of this version's folder, to be set before that. While it is empty, nothing is out of date.
    static inline Global<std::string> cacheFolder;

    /// "https://host.com/img/a.png" is img/a.png in the folder: parts that end in ".com" are left out. No name leads out of the folder.
    static std::filesystem::path FullPath(std::string_view filename);

    /// The content with the hash that it was written with, of which 32 characters are kept. A copy with another hash is out of
    /// date and reads as nothing; the text tells why.
    std::pair<std::optional<std::string>, std::string> ReadCacheFile(std::string_view filename, std::string_view hash) const;
    /// Logs a failure and returns false.
    bool WriteCacheFile(std::string_view filename, std::string_view hash, std::string_view data) const;

    /// Deletes this version's folder together with cached layouts and skins of the UI.
    void DeleteCacheDir() const;

    void OnCreate() override;
};
