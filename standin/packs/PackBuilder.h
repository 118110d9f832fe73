// PackBuilder.h: makes content packs of folders, and the patches by which games fetch them.
#pragma once

#include <filesystem>
#include <vector>

#include "standin/packs/PatchStream.h"

enum class CompressionTypes;

/// The installed files of each pack, by its name.
using ContentPacks = std::map<std::string, PackFiles>;

class PackBuilder
{
public:
    /// One way in which patches are packed. A game asks for it by its number.
    struct Variant {
        std::int32_t id;
        CompressionTypes type; ///< None, or one that can be unpacked while it arrives
    };

    /// The file packs.json of the content lists the packs, each with its folders: {"range": ["scenes", "templates"]}. A folder becomes a
    /// bundle of its files, but for those from which the build makes others. None if there is no such list. In names.json stand the files
    /// that games know by another name. Games install the packs in a folder that has the name of their platform.
    static ContentPacks MakePacks(const std::filesystem::path& content, const std::string& platform);

    /// The root is what games know as a content address.
    PackBuilder(std::filesystem::path root, std::string platform, std::vector<Variant> variants);
    /// As content servers have them.
    PackBuilder(std::filesystem::path root, std::string platform);

    /// Writes what turns one version of a pack into another. Version 0 has no files.
    void WritePatch(const std::string& pack, int oldVersion, int newVersion, const PackFiles& installed, const PackFiles& wanted) const;
    /// Writes the list that tells for each asset of all packs in which of them it is.
    void WriteAddresses(int version, const ContentPacks& packs) const;

private:
    /// With a "/" at its end.
    std::string GetFolder(const std::string& pack, int oldVersion, int newVersion) const;

    const std::filesystem::path root;
    const std::string platform;
    const std::vector<Variant> variants;
};
