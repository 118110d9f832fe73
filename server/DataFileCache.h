// DataFileCache.h: the device's copies of the data files that the game server delivers.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "data/Cipher.h"

/// They lie encrypted in the persistent folder, where a file such as "Shop/Prices.JSON" is called "Shop_Prices.JSON". A cache made on
/// the main thread can also be used beside it.
class DataFileCache
{
public:
    DataFileCache();

    /// The content is the packed file: see DataFile.h. Throws std::filesystem::filesystem_error if it can't be written, and
    /// std::invalid_argument for a name that would replace what else the game keeps in the folder.
    void SaveDataFile(std::string_view name, std::string_view packed) const;

    /// What was saved, or nothing if there is no such copy. A damaged one is nothing, too, as far as DecryptAes can tell.
    std::optional<std::string> LoadDataFile(std::string_view name) const;

    bool DataFileExists(std::string_view name) const;

    /// Waits until all copies are on the disk.
    void Flush() const;

private:
    std::filesystem::path folder;
    CipherKey key;
};
