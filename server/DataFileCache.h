// DataFileCache.h: the device's copies of the data files that the game server delivers.
#pragma once

#include <optional>
#include <string>
#include <string_view>

/// They lie encrypted in the persistent folder, where a file such as "Shop/Prices.JSON" is called "Shop_Prices.JSON".
class DataFileCache
{
public:
    /// The content is the packed file, a frame of LZ4Ash. Throws std::filesystem::filesystem_error if it can't be written.
    static void SaveDataFile(std::string_view name, std::string_view packed);

    /// What was saved, or nothing if there is no such copy. A damaged one is nothing, too, as far as DecryptAes can tell.
    static std::optional<std::string> LoadDataFile(std::string_view name);
};
