/*
 * Copies the files that a manifest lists from the package folder to the persistent folder, and
 * remembers in a text file for each project which version was copied. Copying neither reads nor
 * writes that version: compare it before, and write it only after the task has succeeded, or a
 * partial copy would pass for a whole one.
 */
#include "data/DataFileServices.h"

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"

namespace
{

std::filesystem::path VersionPath(std::string_view project)
{
    return Files::persistentFolder / fmt::format("{}_ccver.txt", project);
}

/// Manifests may be written on systems that separate folders otherwise.
std::filesystem::path ToPath(std::string path)
{
    std::ranges::replace(path, '\\', '/');
    return path;
}

} // namespace

Task<std::optional<std::string>> DataFileServices::ReadAllBytesAsync(std::string path)
{
    constexpr std::string_view scheme = "file://";
    try {
        co_return Files::Read(ToPath(path.starts_with(scheme) ? path.substr(scheme.size()) : path));
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Warning(error.what());
        co_return std::nullopt;
    }
}

Task<> DataFileServices::DeployFromStreamingAssets(std::string manifestPath)
{
    const auto files = FromJsonFile<std::vector<ManifestFile>>(Files::packageFolder / ToPath(manifestPath));
    for (const ManifestFile& file : files) {
        const std::filesystem::path path = ToPath(file.p);
        const std::optional<std::string> content = Files::Read(Files::packageFolder / path);
        if (!content)
            throw std::runtime_error(fmt::format("{} lists {}, which is missing", manifestPath, file.p));
        // Only the file's name is kept: p "a/b/c.json" with d "x" lands in "x/c.json", so a later
        // entry with the same name and folder replaces it.
        Files::Replace(Files::persistentFolder / ToPath(file.d) / path.filename(), *content);
        co_await NextFrame{};
    }
}

bool DataFileServices::CheckStreamingAssetsCacheContentVersion(std::string_view project, std::string_view version)
{
    // Without a file there is nothing to compare, which equals no version, not even an empty one.
    return Files::Read(VersionPath(project)) == version;
}

void DataFileServices::WriteStreamingAssetsCacheContentVersion(std::string_view project, std::string_view version)
{
    Files::Replace(VersionPath(project), version);
}

#include "data/DataFileServices.described.h"
