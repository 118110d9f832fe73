/*
 * Gives back a layout's loaded assets when their last owner goes, and keeps LayoutAssetsHolder out
 * of documents.
 */
#include "sceneio/layouts/LayoutAssets.h"

#include "engine/World.h"
#include "sceneio/SceneSerialization.h"

LayoutAssets::~LayoutAssets()
{
    if (World::IsResetting())
        return; // Who loaded them is gone.
    for (const std::shared_ptr<ContentAsset>& asset : loaded)
        asset->UnloadAsset();
}

static const ExcludeComponent excluded(*reflect::TypeOf<LayoutAssetsHolder>());

#include "sceneio/layouts/LayoutAssets.described.h"
