// AssetBlob.h: assets that are loaded and let go together.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Task.h"

class AssetRef;

/// Who has it no longer needn't unload it.
class AssetBlob : public std::enable_shared_from_this<AssetBlob>
{
public:
    using LoadedDelegate = Callback<void(AssetBlob& blob)>;

    AssetBlob() = default;
    explicit AssetBlob(const std::vector<std::string>& paths) { AddAssets(paths); }
    AssetBlob(const AssetBlob&) = delete;
    ~AssetBlob() { Unload(); }

    /// False for one that no installed pack has, or that is here already.
    bool AddAsset(const std::string& path);
    void AddAssets(const std::vector<std::string>& paths);

    /// Loads those that aren't loaded yet, one after the other, and calls onLoadedCallback, unless all are let go meanwhile.
    Task<> LoadAndYield(bool asynchronous);
    bool Loaded() const;
    /// Lets all go and forgets them.
    void Unload();

    /// Null unless the path, in any case, was added and loaded.
    std::shared_ptr<AssetRef> GetAssetRef(std::string_view path) const;
    /// Those of the loaded assets, in the order in which they were added.
    std::vector<std::shared_ptr<AssetRef>> AssetRefArray() const;
    bool Contains(std::string_view path) const;
    std::size_t NumAssets() const { return members.size(); }
    /// Whether both have the same assets, in any order.
    bool Compare(const AssetBlob& other) const;

    LoadedDelegate onLoadedCallback;

private:
    struct Member {
        std::string path;
        std::shared_ptr<AssetRef> asset = nullptr; ///< once its load has begun
    };

    const Member* Find(std::string_view path) const;

    std::vector<Member> members;
    int unloads = 0; ///< each ends the loads that run
};
