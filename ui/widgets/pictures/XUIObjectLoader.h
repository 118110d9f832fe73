// XUIObjectLoader.h: one asset at a time for a part of a screen, such as the model or the background of a card.
#pragma once

#include <memory>
#include <string>

#include "engine/Task.h"

class AssetRef;

/// Gives the asset back when it's destroyed. What was asked for last counts.
class XUIObjectLoader final
{
public:
    using OnLoad = Callback<void(AssetRef& asset)>;

    XUIObjectLoader() = default;
    XUIObjectLoader(const XUIObjectLoader&) = delete;
    ~XUIObjectLoader() { CleanUp(); }

    /// Nothing happens if it has that path, or is loading it. The other one counts if no pack has the first, or if there is no place for
    /// it. The callback isn't called if the load fails, but perhaps within the call.
    void LoadFromPath(const std::string& path, OnLoad onLoad, const std::string& fallbackPath = {});
    /// Also of one that it is loading.
    bool HasPath(const std::string& path) const;
    bool GetIsLoading() const;
    bool GetIsLoaded() const;
    void CleanUp();

private:
    std::shared_ptr<AssetRef> asset;
    TaskHandle loading;
};
