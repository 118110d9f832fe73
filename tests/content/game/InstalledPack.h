// InstalledPack.h: a pack of small templates and scenes, installed and bound.
#pragma once

#include "content/AssetManager.h"
#include "standin/packs/PackBuilder.h"
#include "tests/support/TemporaryFolder.h"

/// Installs all packs that a content folder lists, and binds some of them.
inline void InstallPacks(const std::filesystem::path& content, const std::vector<std::string>& bound)
{
    const std::string platform = AssetManager::ResolveContentPlatform();
    for (const auto& [pack, files] : PackBuilder::MakePacks(content, platform))
        for (const auto& [path, file] : files)
            Files::ReplaceInCache(Files::persistentFolder / "StreamingAssets" / platform / pack / path, file);
    AssetManager::Instance()->BindContent(bound, false);
}

class InstalledPack
{
public:
    /// Each folder becomes a bundle.
    explicit InstalledPack(std::string_view folders)
    {
        World::Reset();
        Write("packs.json", fmt::format(R"({{"base": [{}]}})", folders));
    }

    /// The object has the components, if any, and a child "Child".
    void WriteObject(const std::string& path, std::string_view name, std::string_view component = {}) const
    {
        const std::string components = component.empty() ? "" : fmt::format(R"(, "c": [{{"t": "{}", "i": 3}}])", component);
        Write(path, fmt::format(R"({{"root": true, "g": [{{"n": "{}", "i": 1{}}}, {{"n": "Child", "i": 2, "p": 1}}]}})", name, components));
    }
    void Write(const std::string& path, std::string_view text) const { Files::ReplaceInCache(content.path / path, text); }

    void Bind() const { InstallPacks(content.path, {"base"}); }

    static int References(const std::string& path)
    {
        const auto asset = AssetManager::FindAsset(path);
        return asset ? asset->AssetRefCount() : 0;
    }

private:
    const TemporaryPackageFolder package; ///< empty, so that all comes from the pack
    const TemporaryFolder content;
    const TemporaryPersistentFolder folder;
};
