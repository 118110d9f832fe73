// LayoutAssets.h: keeps the assets of a layout as long as there is a copy of it.
#pragma once

#include "engine/Component.h"
#include "sceneio/ContentAsset.h"

struct LayoutAssets {
    REFLECTED(LayoutAssets)

    LayoutAssets() = default;
    /// Gives them back.
    ~LayoutAssets();
    LayoutAssets(const LayoutAssets&) = delete;
    LayoutAssets& operator=(const LayoutAssets&) = delete;

    TRANSIENT std::vector<std::shared_ptr<ContentAsset>> loaded;
};

/// On the root of each copy.
class LayoutAssetsHolder final : public Component
{
    REFLECTED_OBJECT(LayoutAssetsHolder)

public:
    std::shared_ptr<const LayoutAssets> assets;
};
