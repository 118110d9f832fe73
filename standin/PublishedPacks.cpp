/*
 * Turns the content into numbered versions on disk, each a folder with the whole packs and the
 * patches that lead to them. Update compares the content with what it last saw, then the packs
 * with the newest stored version, and publishes a new version only if both differ. Older versions
 * are kept as whole packs because patches are made from them. One mutex guards the version map and
 * the newest number, which Update replaces and the getters copy.
 */
#include "standin/PublishedPacks.h"

#include "engine/Files.h"
#include "engine/NumberText.h"

namespace
{

constexpr const char* platform = "linux"; ///< of all games that can reach this server
// The newest is one of them, so there are patches from at most two older ones.
constexpr std::size_t keptVersions = 3;

void Write(const std::filesystem::path& folder, const ContentPacks& packs)
{
    for (const auto& [pack, files] : packs)
        for (const auto& [path, content] : files)
            Files::ReplaceInCache(folder / pack / path, content);
}

// The inverse of Write: the first level of folders names the packs, and the rest of each path,
// with forward slashes, names the file. Everything is held in memory, so that Update can compare
// whole packs.
ContentPacks Read(const std::filesystem::path& folder)
{
    ContentPacks packs;
    for (const auto& pack : std::filesystem::directory_iterator(folder))
        for (const auto& file : std::filesystem::recursive_directory_iterator(pack))
            if (file.is_regular_file())
                packs[pack.path().filename()][file.path().lexically_relative(pack).generic_string()] = Files::Read(file).value();
    return packs;
}

/// Each file with its size and the moment of its last change.
PublishedPacks::ListedFiles ListFiles(const std::filesystem::path& folder)
{
    PublishedPacks::ListedFiles files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file())
            files[file.path()] = {file.file_size(), file.last_write_time()};
    return files;
}

} // namespace

PublishedPacks::PublishedPacks(std::filesystem::path content, std::filesystem::path folder)
    : content(std::move(content)), folder(std::move(folder))
{
    Update();
}

void PublishedPacks::Update()
{
    const std::lock_guard lock(mutex);
    // Listed before the packs are made: a file that changes meanwhile differs from this list at
    // the next call, and is then packed again.
    ListedFiles files = ListFiles(content);
    if (files == published)
        return; // A busy machine takes several seconds for the rest, and a game doesn't wait that long.
    const ContentPacks packs = PackBuilder::MakePacks(content, platform);
    if (packs.empty())
        return;
    std::map<int, ContentPacks> versions;
    std::filesystem::create_directories(folder);
    // Folders whose names aren't numbers, such as "unfinished", are no versions.
    for (const auto& version : std::filesystem::directory_iterator(folder))
        if (const auto number = FromText<std::int32_t>(version.path().filename().string()))
            versions[*number] = Read(version.path() / "packs");
    // After a restart nothing has been listed yet, but equal packs still keep their old number.
    if (versions.empty() || versions.rbegin()->second != packs) {
        // The map is in order of numbers, so the first is the oldest. With 2, 3 and 4 stored, 2
        // goes and 5 is published with patches from 3 and 4.
        for (; versions.size() >= keptVersions; versions.erase(versions.begin()))
            std::filesystem::remove_all(folder / std::to_string(versions.begin()->first));
        const int number = versions.empty() ? 1 : versions.rbegin()->first + 1;
        // The new version joins the map only afterwards, or Publish would make a patch from it to
        // itself.
        Publish(number, packs, versions);
        versions[number] = packs;
    }

    newest = versions.rbegin()->first;
    // Only the older ones remain for the list. In the example above it becomes
    // "****|00000:000005", "****|000003:000005" and "****|000004:000005".
    versions.erase(newest);
    // From no version at all there always is a way, but by a whole pack.
    versionMap = {fmt::format("****|00000:{:06}", newest)};
    for (const auto& [version, old] : versions)
        versionMap.push_back(fmt::format("****|{:06}:{:06}", version, newest));
    // Comes last, so that after an exception the next call tries everything again.
    published = std::move(files);
}

void PublishedPacks::Publish(int version, const ContentPacks& packs, const std::map<int, ContentPacks>& versions) const
{
    // All is written under a name that Update doesn't take for a version, and gets its number by
    // the rename at the end. An interrupted run thus leaves no half version, and the next one
    // removes its remains.
    const std::filesystem::path unfinished = folder / "unfinished";
    std::filesystem::remove_all(unfinished);
    Write(unfinished / "packs", packs);
    const PackBuilder builder(unfinished / "patches", platform);
    builder.WriteAddresses(version, packs);
    for (const auto& [pack, files] : packs) {
        // Version 0 has no files, so this patch holds the whole pack.
        builder.WritePatch(pack, 0, version, {}, files);
        // A version that didn't have this pack yet gets no patch for it.
        for (const auto& [oldVersion, oldPacks] : versions)
            if (const auto installed = oldPacks.find(pack); installed != oldPacks.end())
                builder.WritePatch(pack, oldVersion, version, installed->second, files);
    }
    std::filesystem::rename(unfinished, folder / std::to_string(version));
}

std::vector<std::string> PublishedPacks::GetVersionMap() const
{
    // The copy is made under the lock, as Update may replace the list right afterwards.
    const std::lock_guard lock(mutex);
    return versionMap;
}

std::filesystem::path PublishedPacks::GetRoot() const
{
    const std::lock_guard lock(mutex);
    return folder / std::to_string(newest) / "patches";
}
