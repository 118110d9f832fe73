#include "server/DataFileCache.h"

#include "data/ProjectKeys.h"
#include "engine/Files.h"

namespace
{

std::filesystem::path FindCopy(std::string_view name)
{
    std::string fileName(name);
    std::ranges::replace(fileName, '/', '_');
    return Files::persistentFolder / fileName;
}

} // namespace

void DataFileCache::SaveDataFile(std::string_view name, std::string_view packed)
{
    Files::Replace(FindCopy(name), EncryptAes(packed, ProjectKeys::DataFiles()));
}

std::optional<std::string> DataFileCache::LoadDataFile(std::string_view name)
{
    const std::optional<std::string> copy = Files::Read(FindCopy(name));
    return copy ? DecryptAes(*copy, ProjectKeys::DataFiles()) : std::nullopt;
}
