/*
 * Hands baked light to RenderSettings and takes it back when the component goes. Light maps
 * replace the whole list, while probes join those of other scenes. LightMapIndexer works on the
 * renderers instead: it notes their index and area before the scene is saved, and writes them back
 * once it is loaded.
 */
#include "vfx/look/BakedLight.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/LightProbes.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"
#include "sceneio/links/PrefabRoot.h"

void LightMaps::WhenEnabled()
{
    RenderSettings::lightMaps = maps;
}

void LightMaps::WhenDisabled()
{
    if (*RenderSettings::lightMaps == maps) // The next level may have brought its own already.
        RenderSettings::lightMaps->clear();
}

void LightMapIndexer::OnWillSaveScene()
{
    lightMapData.clear();
    for (Renderer* renderer : GetSceneObject().GetComponentsInChildren<Renderer>(true)) {
        // Renderers with the index -1 have no place in the list to remember.
        if (renderer->lightmapIndex != -1 && !renderer->GetSceneObject().GetComponentInParent<PrefabRoot>(true))
            lightMapData.push_back({renderer, renderer->lightmapIndex, renderer->lightmapScaleOffset});
    }
}

void LightMapIndexer::OnSceneLoaded()
{
    for (const auto& [renderer, index, area] : lightMapData) {
        if (!renderer)
            continue;
        renderer->lightmapIndex = index;
        renderer->lightmapScaleOffset = area;
    }
}

void LightProbeHelper::Assign()
{
    LightProbes* probes = CastTo<LightProbes>(probeAsset.Get());
    std::vector<Ref<LightProbes>>& installed = RenderSettings::lightProbes;
    // Assign runs at creation and can be called again later, so probes that are in the list
    // already aren't added twice.
    if (probes && std::find(installed.begin(), installed.end(), probes) == installed.end())
        installed.emplace_back(probes);
}

void LightProbeHelper::WhenDestroyed()
{
    std::erase(*RenderSettings::lightProbes, CastTo<LightProbes>(probeAsset.Get()));
}

#include "vfx/look/BakedLight.described.h"
