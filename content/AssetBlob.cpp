/*
 * Keeps a list of paths with the references that loading them yields, so that a group of assets is
 * loaded and released as one. Paths are added first, LoadAndYield fills in the references one by
 * one, and Unload gives them back. The count of unloads tells a waiting load that its list is
 * gone.
 */
#include "content/AssetBlob.h"

#include "content/AssetManager.h"
#include "core/StringHelper.h"

bool AssetBlob::AddAsset(const std::string& path)
{
    if (path.empty() || Contains(path) || !AssetManager::AssetExists(path))
        return false;
    members.push_back({path});
    return true;
}

void AssetBlob::AddAssets(const std::vector<std::string>& paths)
{
    for (const std::string& path : paths)
        AddAsset(path);
}

Task<> AssetBlob::LoadAndYield(bool asynchronous)
{
    const int load = unloads;
    // By index, since AddAsset may grow the vector during the wait below, which would invalidate
    // iterators. Members added then are loaded, too.
    for (std::size_t i = 0; i < members.size(); ++i) {
        if (!members[i].asset)
            members[i].asset = AssetManager::LoadAsset(members[i].path, asynchronous);
        if (!members[i].asset->Loaded())
            co_await members[i].asset;
        if (load != unloads)
            co_return; // What is here now is for who has added it.
    }
    // An empty blob counts as loaded, but gets no callback.
    if (!members.empty() && Loaded() && onLoadedCallback)
        onLoadedCallback(*this);
}

bool AssetBlob::Loaded() const
{
    return std::ranges::all_of(members, [](const Member& member) { return member.asset && member.asset->Loaded(); });
}

void AssetBlob::Unload()
{
    ++unloads;
    // The list is emptied first, so that whatever UnloadAsset sets off finds the blob empty.
    for (const Member& member : std::exchange(members, {}))
        if (member.asset)
            member.asset->UnloadAsset();
}

std::shared_ptr<AssetRef> AssetBlob::GetAssetRef(std::string_view path) const
{
    const Member* member = Find(path);
    return member ? member->asset : nullptr;
}

std::vector<std::shared_ptr<AssetRef>> AssetBlob::AssetRefArray() const
{
    std::vector<std::shared_ptr<AssetRef>> assets;
    for (const Member& member : members)
        if (member.asset)
            assets.push_back(member.asset);
    return assets;
}

bool AssetBlob::Contains(std::string_view path) const
{
    return Find(path);
}

bool AssetBlob::Compare(const AssetBlob& other) const
{
    // AddAsset lets no path in twice, so with equal sizes one direction is enough: {a, b} equals
    // {B, A}.
    return members.size() == other.members.size() &&
           std::ranges::all_of(members, [&](const Member& member) { return other.Contains(member.path); });
}

const AssetBlob::Member* AssetBlob::Find(std::string_view path) const
{
    const auto found =
        std::ranges::find_if(members, [&](const Member& member) { return StringHelper::EqualsIgnoreCase(member.path, path); });
    return found == members.end() ? nullptr : &*found;
}
