/*
 * Stores packed data files encrypted, and reads them back, all in one flat folder. Saving, loading
 * and the test for existence turn a name into a file name in the same way, so they meet at the
 * same file.
 */
#include "server/DataFileCache.h"

#include "core/StringHelper.h"
#include "data/ProjectKeys.h"
#include "engine/Files.h"

namespace
{

std::string GetFileName(std::string_view name)
{
    std::string fileName(name);
    // Without slashes no subfolders are needed. "a/b" and "a_b" therefore share one file.
    std::ranges::replace(fileName, '/', '_');
    return fileName;
}

/// Names come from the server, and the player's identity lies in the same folder. Some devices don't tell large letters from small ones.
bool IsTaken(std::string_view fileName)
{
    const std::string name = StringHelper::ToLower(fileName);
    constexpr std::string_view files[] = {"suind.json", "cache", "storageroot", "keychain"};
    return name.empty() || name.starts_with('.') || name.find('\0') != name.npos || std::ranges::find(files, name) != std::end(files) ||
           name.starts_with("tav_") || name.starts_with("preferences.json") || name.ends_with("_ccver.txt");
}

} // namespace

DataFileCache::DataFileCache() : folder(Files::persistentFolder), key(ProjectKeys::DataFiles()) {}

void DataFileCache::SaveDataFile(std::string_view name, std::string_view packed) const
{
    const std::string fileName = GetFileName(name);
    // Tests the file name and not the name as given: "TAV/x" becomes "TAV_x", which is refused
    // only in that form.
    if (IsTaken(fileName))
        throw std::invalid_argument(fmt::format("No data file may be called \"{}\".", name));
    Files::ReplaceInCache(folder / fileName, EncryptAes(packed, key));
}

std::optional<std::string> DataFileCache::LoadDataFile(std::string_view name) const
{
    const std::optional<std::string> copy = Files::Read(folder / GetFileName(name));
    return copy ? DecryptAes(*copy, key) : std::nullopt;
}

bool DataFileCache::DataFileExists(std::string_view name) const
{
    // With an error code the call doesn't throw; a file that can't be examined counts as absent.
    std::error_code unreadable;
    return std::filesystem::exists(folder / GetFileName(name), unreadable);
}

void DataFileCache::Flush() const
{
    Files::Flush(folder);
}
