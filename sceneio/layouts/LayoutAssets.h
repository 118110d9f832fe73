// LayoutAssets.h: keeps the assets of a layout as long as there is a copy of it.
#pragma once

#include "core/ContentAsset.h"
#include "engine/Component.h"

class Mesh;

struct LayoutAssets {
    REFLECTED(LayoutAssets)

    LayoutAssets() = default;
    /// Gives them back, and destroys the meshes.
    ~LayoutAssets();
    LayoutAssets(const LayoutAssets&) = delete;
    LayoutAssets& operator=(const LayoutAssets&) = delete;

    TRANSIENT std::vector<std::shared_ptr<ContentAsset>> loaded;
    TRANSIENT std::vector<Ref<Mesh>> meshes; ///< which the layout's document held itself
};

/// On the root of each copy.
class LayoutAssetsHolder final : public Component
{
    REFLECTED_OBJECT(LayoutAssetsHolder)

public:
    std::shared_ptr<const LayoutAssets> assets;
};
