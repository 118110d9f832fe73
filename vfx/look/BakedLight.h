// BakedLight.h: brings the light into a level that was worked out beforehand.
#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "sceneio/scenes/SceneRoot.h"

class Renderer;
class Texture;

/// The light maps of a level, which its renderers name by their places in the list.
class LightMaps final : public Component
{
    REFLECTED_OBJECT(LightMaps)

public:
    void WhenEnabled() override;
    void WhenDisabled() override;

    std::vector<Ref<Texture>> maps;
};

/// Remembers which part of which light map the renderers below it show, which scenes lose when they are put together.
class LightMapIndexer final : public Component, public ISceneRoot
{
    REFLECTED_OBJECT(LightMapIndexer)

public:
    struct LightMapRendererData {
        REFLECTED(LightMapRendererData)

        Ref<Renderer> r;
        int idx = -1;
        Vector4 tilingOffset;
    };

    /// Before the scene is stored. Copies of templates have their own light maps.
    CALLABLE void OnWillSaveScene();
    void OnSceneLoaded() override;

    std::vector<LightMapRendererData> lightMapData;
};

/// Brings the light probes of its scene, and takes them away with it.
class LightProbeHelper final : public Component
{
    REFLECTED_OBJECT(LightProbeHelper)

public:
    void WhenCreated() override { Assign(); }
    void WhenDestroyed() override;
    /// Nothing happens if the asset is something else.
    CALLABLE void Assign();

    Ref<Object> probeAsset;
    std::string probeAssetPath; ///< only kept
};

/// Marks the place of a figure where its light is measured.
class LightProbeAnchor final : public Component
{
    REFLECTED_OBJECT(LightProbeAnchor)
};
