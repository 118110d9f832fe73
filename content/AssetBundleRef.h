// AssetBundleRef.h: one bundle, and how many need it to be open.
#pragma once

#include <memory>
#include <string>

#include "content/AssetBundle.h"
#include "engine/Task.h"

struct AssetInfo;
class Object;

/// Bundles are opened from the installed packs.
class AssetBundleRef final : public std::enable_shared_from_this<AssetBundleRef>
{
public:
    /// Of the bundle in which the asset is.
    explicit AssetBundleRef(const AssetInfo& asset);

    /// Opens it unless it is open: within the call, if it may not be asynchronous and nobody else is opening it already. Each request is
    /// given back by Unload.
    void RequestBundle(bool asynchronous);
    /// The last one who gives it back closes it and destroys all that was loaded from it. True if it was open.
    bool Unload();
    /// Closes it, but leaves what was loaded from it. The next request opens it again.
    void UnloadCompressedData();
    /// Destroys what UnloadCompressedData left, if nobody needs the bundle any more.
    void DestroyUnused();
    /// True if a patch has changed its file since it was opened. It is then open in the new version.
    bool TakePatch();

    /// Whether it is open, or can't be opened.
    bool Loaded() const { return loaded; }
    bool Loading() const { return loading; }
    /// Null while it isn't open.
    const AssetBundle* Bundle() const { return assetBundle.get(); }
    /// Why it can't be opened. Empty otherwise.
    const std::string& Error() const { return error; }
    int RefCount() const { return refCount; }

    const std::string& BundleName() const { return bundleName; }
    /// With the folder of its pack. Under this name Assets knows what comes from it.
    std::string FullName() const { return bundlePackageRoot + "/" + bundleName; }
    std::string BundleFullPath() const;

private:
    Task<> Open(bool asynchronous);
    void ReleaseBundle();

    const std::string bundleName;
    const std::string bundlePackageRoot;
    int refCount = 0;
    bool loading = false;
    bool loaded = false;
    bool hasLeftAssets = false;
    std::shared_ptr<const AssetBundle> assetBundle;
    std::filesystem::file_time_type fileTime; ///< of the version that was opened last
    std::string error;
};
