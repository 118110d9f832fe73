/*
 * Publishes content packs as numbered folders, each with the packs themselves and the patches that
 * lead to them. Update compares a list of the sources with the one in memory, then, under the lock
 * of the folder, with the one on disk, and builds packs only if both differ. PublishChanges
 * decides whether they deserve a new version, and Publish writes it aside and renames it when
 * complete. The getters share a mutex with Update, so they wait while it works.
 */
#include "standin/packs/PublishedPacks.h"

#include <set>

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/NumberText.h"
#include "server/BundleVersion.h"
#include "standin/FolderLock.h"

namespace
{

constexpr const char* platform = "linux"; ///< of all games that can reach this server
// With the new one, so two older versions remain to make patches from.
constexpr std::size_t keptVersions = 3;

void Write(const std::filesystem::path& folder, const ContentPacks& packs)
{
    for (const auto& [pack, files] : packs)
        for (const auto& [path, content] : files)
            Files::ReplaceInCache(folder / pack / path, content);
}

// The reverse of Write: the first level of folders names the pack, the rest is the path in it. A
// file that can't be read throws instead of being left out.
ContentPacks Read(const std::filesystem::path& folder)
{
    ContentPacks packs;
    for (const auto& pack : std::filesystem::directory_iterator(folder))
        for (const auto& file : std::filesystem::recursive_directory_iterator(pack))
            if (file.is_regular_file())
                packs[pack.path().filename()][file.path().lexically_relative(pack).generic_string()] = Files::Read(file).value();
    return packs;
}

/// All of which the packs are made: each file with its size and the moment of its last change, and the program. Empty if there are none.
std::string ListSources(const std::filesystem::path& content)
{
    const std::filesystem::path packs = content / "packs.json";
    if (!std::filesystem::exists(packs))
        return "";
    std::string list;
    // With an error code a file that isn't there gives fixed values instead of an exception. So
    // names.json may be absent, and its arrival changes the list.
    const auto add = [&](const std::filesystem::path& file, const std::string& name) {
        std::error_code missing;
        list += fmt::format("{} {} {}\n", name, std::filesystem::file_size(file, missing),
                            std::filesystem::last_write_time(file, missing).time_since_epoch().count());
    };
    // Another build of the program may make other packs of the same content.
    add("/proc/self/exe", "program");
    add(packs, "packs");
    add(content / "names.json", "names");
    // Packs can share folders, and directories are listed in no certain order. The set names each
    // file once and keeps the text the same from run to run.
    std::set<std::filesystem::path> files;
    for (auto& [pack, folders] : FromJsonFile<Map<std::string, std::vector<std::string>>>(packs))
        for (const std::string& folder : folders)
            for (const char* place : {"", "built"}) // See Assets::FindInPackage.
                if (const std::filesystem::path source = content / place / folder; std::filesystem::exists(source))
                    for (const auto& file : std::filesystem::recursive_directory_iterator(source))
                        if (file.is_regular_file())
                            files.insert(file.path());
    for (const std::filesystem::path& file : files)
        add(file, file.lexically_relative(content).generic_string());
    return list;
}

/// The numbers of the versions in the folder.
std::set<int> ListVersions(const std::filesystem::path& folder)
{
    // Names that aren't numbers, such as "sources" and "unfinished", are passed over. Sorted as
    // numbers, 10 comes after 9.
    std::set<int> versions;
    for (const auto& version : std::filesystem::directory_iterator(folder))
        if (const auto number = FromText<std::int32_t>(version.path().filename().string()))
            versions.insert(*number);
    return versions;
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
    // Taken before the packs are built: a file that changes meanwhile makes the next list differ,
    // and the next call notices.
    std::string sources = ListSources(content);
    if (sources == published)
        return; // A busy machine takes several seconds for the rest, and a game doesn't wait that long.
    std::filesystem::create_directories(folder);
    const FolderLock folderLock(folder); // Two that begin at once would publish the same version.
    const std::filesystem::path sourcesFile = folder / "sources";
    if (Files::Read(sourcesFile) != sources) {
        PublishChanges();
        // Written after publishing, so that a failure there leaves the old list and the next call
        // tries again. It is also written if the packs turned out the same, which spares building
        // them once more.
        Files::ReplaceInCache(sourcesFile, sources);
    }

    std::set<int> versions = ListVersions(folder);
    if (versions.empty())
        return;
    newest = *versions.rbegin();
    versions.erase(newest);
    // From no version at all there always is a way, but by a whole pack.
    versionMap = {fmt::format("{}|00000:{:06}", GetBundleVersionCode(), newest)};
    // With the versions 5, 6 and 7 the entries end in "00000:000007", "000005:000007" and
    // "000006:000007".
    for (const int version : versions)
        versionMap.push_back(fmt::format("{}|{:06}:{:06}", GetBundleVersionCode(), version, newest));
    published = std::move(sources);
}

// Needs the folder lock that Update holds, as it removes versions and picks the next number.
void PublishedPacks::PublishChanges() const
{
    const ContentPacks packs = PackBuilder::MakePacks(content, platform);
    std::map<int, ContentPacks> versions;
    for (const int number : ListVersions(folder))
        versions[number] = Read(folder / std::to_string(number) / "packs");
    if (packs.empty() || (!versions.empty() && versions.rbegin()->second == packs))
        return;
    // Makes room for the new one, on disk and in the map alike, so no patch begins at a removed
    // version. Of 4, 5 and 6 the 4 goes, and the new one is 7.
    for (; versions.size() >= keptVersions; versions.erase(versions.begin()))
        std::filesystem::remove_all(folder / std::to_string(versions.begin()->first));
    Publish(versions.empty() ? 1 : versions.rbegin()->first + 1, packs, versions);
}

void PublishedPacks::Publish(int version, const ContentPacks& packs, const std::map<int, ContentPacks>& versions) const
{
    // What an interrupted run has left is cleared first. As the name is no number, ListVersions
    // never takes it for a version.
    const std::filesystem::path unfinished = folder / "unfinished";
    std::filesystem::remove_all(unfinished);
    Write(unfinished / "packs", packs);
    const PackBuilder builder(unfinished / "patches", platform);
    builder.WriteAddresses(version, packs);
    for (const auto& [pack, files] : packs) {
        // From version 0, with no files, each pack can be had whole. A pack that an older version
        // lacked has only this way.
        builder.WritePatch(pack, 0, version, {}, files);
        for (const auto& [oldVersion, oldPacks] : versions)
            if (const auto installed = oldPacks.find(pack); installed != oldPacks.end())
                builder.WritePatch(pack, oldVersion, version, installed->second, files);
    }
    // Comes last, so a version has its number only when all its files are written.
    std::filesystem::rename(unfinished, folder / std::to_string(version));
}

std::vector<std::string> PublishedPacks::GetVersionMap() const
{
    const std::lock_guard lock(mutex);
    return versionMap;
}

std::filesystem::path PublishedPacks::GetRoot() const
{
    const std::lock_guard lock(mutex);
    // While nothing is published this names version 0, which is never made, as numbers begin at 1.
    return folder / std::to_string(newest) / "patches";
}
