#include "standin/PublishedPacks.h"

#include "engine/Files.h"
#include "engine/NumberText.h"
#include "standin/PackBuilder.h"

namespace
{

constexpr const char* platform = "linux"; ///< of all games that can reach this server
constexpr std::size_t keptVersions = 3;

void Write(const std::filesystem::path& folder, const ContentPacks& packs)
{
    for (const auto& [pack, files] : packs)
        for (const auto& [path, content] : files)
            Files::ReplaceInCache(folder / pack / path, content);
}

ContentPacks Read(const std::filesystem::path& folder)
{
    ContentPacks packs;
    for (const auto& pack : std::filesystem::directory_iterator(folder))
        for (const auto& file : std::filesystem::recursive_directory_iterator(pack))
            if (file.is_regular_file())
                packs[pack.path().filename()][file.path().lexically_relative(pack).generic_string()] = Files::Read(file).value();
    return packs;
}

} // namespace

PublishedPacks::PublishedPacks(const std::filesystem::path& content, std::filesystem::path path) : folder(std::move(path))
{
    const ContentPacks packs = PackBuilder::MakePacks(content, platform);
    if (packs.empty())
        return;
    const std::filesystem::path versionFolder = folder / "versions"; // What was in each, for the patches of later ones.
    std::filesystem::create_directories(versionFolder);
    std::map<int, ContentPacks> versions;
    for (const auto& version : std::filesystem::directory_iterator(versionFolder))
        if (const auto number = FromText<std::int32_t>(version.path().filename().string()))
            versions[*number] = Read(version);

    if (versions.empty() || versions.rbegin()->second != packs) {
        const int newest = versions.empty() ? 1 : versions.rbegin()->first + 1;
        for (; versions.size() >= keptVersions; versions.erase(versions.begin()))
            std::filesystem::remove_all(versionFolder / std::to_string(versions.begin()->first));
        std::filesystem::remove_all(GetRoot());
        const PackBuilder builder(GetRoot(), platform);
        builder.WriteAddresses(newest, packs);
        for (const auto& [pack, files] : packs) {
            builder.WritePatch(pack, 0, newest, {}, files);
            for (const auto& [version, old] : versions)
                if (const auto installed = old.find(pack); installed != old.end())
                    builder.WritePatch(pack, version, newest, installed->second, files);
        }
        // Should this end halfway, the next start publishes the same version again.
        const std::filesystem::path unfinished = folder / "unfinished";
        std::filesystem::remove_all(unfinished);
        Write(unfinished, packs);
        std::filesystem::rename(unfinished, versionFolder / std::to_string(newest));
        versions[newest] = packs;
    }
    const int newest = versions.rbegin()->first;
    versions.erase(newest);
    versions[0]; // From which there always is a patch.
    for (const auto& [version, old] : versions)
        versionMap.push_back(fmt::format("****|{:06}:{:06}", version, newest));
}
