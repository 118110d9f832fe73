// LocalStorageManager.h: downloaded content that is kept on the device.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "core/Singletons.h"

class Texture2D;

/// Files go by the address they came from, in folders below the storage root. Each version of the game has its own; when the manager is
/// first asked for, it deletes all but the cache folder.
class LocalStorageManager : public MonoSingletonAuto<LocalStorageManager>
{
    REFLECTED_OBJECT(LocalStorageManager)

public:
    /// The names of this version's folders, to be set before that. While the first is empty, nothing is out of date.
    static inline Global<std::string> cacheFolder;
    static inline Global<std::string> temporaryFolder;

    /// "https://host.com/img/a.png" is img/a.png in the folder: parts that end in ".com" are left out. No name leads out of the folder.
    static std::filesystem::path FullPath(std::string_view filename, std::string_view folder);

    bool FileExists(std::string_view filename, std::string_view folder) const;
    /// Nothing if there is no such file, as Files::Read.
    std::optional<std::string> ReadFile(std::string_view filename, std::string_view folder) const;
    /// A new texture, or null if there is no such file. Throws std::runtime_error if it holds no picture.
    Texture2D* ReadTexture(std::string_view filename, std::string_view folder) const;
    /// Replaces the file as Files::Replace. Throws std::invalid_argument if nothing of the name is left for it.
    void WriteFile(std::string_view filename, std::string_view folder, std::string_view content) const;

    /// The content with the hash that it was written with, of which 32 characters are kept. A copy with another hash is out of
    /// date and reads as nothing; the text tells why.
    std::pair<std::optional<std::string>, std::string> ReadCacheFile(std::string_view filename, std::string_view hash) const;
    /// Logs a failure and returns false.
    bool WriteCacheFile(std::string_view filename, std::string_view hash, std::string_view data) const;

    /// Deletes this version's folder together with cached layouts and skins of the UI.
    void DeleteCacheDir() const;

    void OnCreate() override;
};
