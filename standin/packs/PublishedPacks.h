// PublishedPacks.h: the content packs that the stand-in server offers.
#pragma once

#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "standin/packs/PackBuilder.h"

class PublishedPacks
{
public:
    /// The folder is for what was published.
    PublishedPacks(std::filesystem::path content, std::filesystem::path folder);

    /// Makes the packs of the content. If they aren't those of the last time, they become a new version, which games can reach from the two
    /// before it by small patches. Content that hasn't changed since costs nothing, also if another server has published it in that folder.
    void Update();

    /// For games, from which versions there is a patch to the newest: "****|000002:000003". Empty if there are no packs.
    std::vector<std::string> GetVersionMap() const;
    /// Where the files for games are.
    std::filesystem::path GetRoot() const;

private:
    void PublishChanges() const;
    void Publish(int version, const ContentPacks& packs, const std::map<int, ContentPacks>& versions) const;

    const std::filesystem::path content;
    const std::filesystem::path folder;
    mutable std::mutex mutex;
    std::string published; ///< the sources of the newest version
    int newest = 0;
    std::vector<std::string> versionMap;
};
