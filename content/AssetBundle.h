// AssetBundle.h: an open file of a content pack, with the files of many assets.
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

class AssetBundle
{
public:
    /// The file of a bundle, from the contents of its files by path.
    static std::string Write(const std::map<std::string, std::string>& files);
    /// Throws if the file is missing or damaged.
    explicit AssetBundle(const std::filesystem::path& file);
    AssetBundle(const AssetBundle&) = delete;
    AssetBundle& operator=(const AssetBundle&) = delete;

    /// The path by which references know an asset, from its name here in any case. Empty if there is none.
    std::string FindPath(std::string_view name) const;
    /// The file of exactly that path, which is valid as long as the bundle is open.
    std::optional<std::string_view> GetFile(const std::string& path) const;
    /// Scenes are loaded by their name, and no other way.
    bool HasScenes() const { return hasScenes; }

private:
    struct File {
        std::string path;
        std::string_view content;
    };

    const std::string data;
    std::unordered_map<std::string, File> files; ///< by path in lower case
    bool hasScenes = false;
};
