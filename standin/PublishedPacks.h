// PublishedPacks.h: the content packs that the stand-in server offers.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

class PublishedPacks
{
public:
    /// Makes the packs of the content. If they aren't those of the last time, as the folder tells, they become a new version, which games
    /// can reach from the two before it by small patches.
    PublishedPacks(const std::filesystem::path& content, std::filesystem::path folder);

    /// For games, from which versions there is a patch to the newest: "****|000002:000003". Empty if there are no packs.
    const std::vector<std::string>& GetVersionMap() const { return versionMap; }
    /// Where the files for games are.
    std::filesystem::path GetRoot() const { return folder / "patches"; }

private:
    const std::filesystem::path folder;
    std::vector<std::string> versionMap;
};
