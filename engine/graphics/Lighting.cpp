#include "engine/graphics/Lighting.h"

#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/LightProbes.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/ShaderProgram.h"
#include "engine/graphics/ShadowMap.h"
#include "engine/graphics/Texture.h"

namespace
{

Vector4 ToVector(Color color)
{
    return {color.r, color.g, color.b, color.a};
}

Vector4 ToVector(Vector3 v, float w)
{
    return {v.x, v.y, v.z, w};
}

bool IsSeen(const Light& light, std::span<const Plane> planes)
{
    if (light.type != LightType::Point && light.type != LightType::Spot)
        return false;
    const Vector3 place = light.GetTransform().GetPosition();
    return light.range > 0 && light.intensity > 0 &&
           std::ranges::all_of(planes, [&](const Plane& plane) { return plane.GetDistance(place) > -light.range; });
}

CameraBlock::PlacedLight Describe(const Light& light)
{
    CameraBlock::PlacedLight described{ToVector(light.GetTransform().GetPosition(), 1 / (light.range * light.range)),
                                       ToVector(light.color * light.intensity),
                                       {0, 0, 0, -2}}; // A point's light has no edge.
    if (light.type == LightType::Spot)
        described.aim = ToVector(light.GetTransform().GetForward(), std::cos(light.spotAngle / 2 * DegreesToRadians));
    return described;
}

} // namespace

void Lighting::Begin(const Camera& camera, CameraBlock& block)
{
    sun = Light::GetSun(camera.cullingMask);
    if (sun) {
        block.sunDirection = ToVector(sun->GetTransform().GetForward(), 0);
        block.sunColor = ToVector(sun->color * sun->intensity);
    }
    lights.clear();
    const std::array<Plane, 6> planes = camera.GetPlanes();
    std::ranges::copy_if(Light::GetEnabled(), std::back_inserter(lights), [&](const Light* light) { return IsSeen(*light, planes); });
    const auto few = lights.begin() + std::min<std::ptrdiff_t>(std::ssize(lights), CameraBlock::maximumLights);
    const Vector3 eye = camera.GetTransform().GetPosition();
    std::ranges::partial_sort(lights, few, {}, [&](const Light* light) { return Distance(eye, light->GetTransform().GetPosition()); });
    lights.erase(few, lights.end());
    std::ranges::transform(lights, block.lights.begin(), [](const Light* light) { return Describe(*light); });
}

void Lighting::DrawShadows(const Camera& camera, float reach, CameraBlock& block)
{
    const float distance = std::min({reach, camera.farClip, *RenderSettings::shadowDistance});
    if (sun && sun->shadows != Light::ShadowType::None && distance > camera.nearClip)
        ShadowMap::Draw(camera, *sun, distance, block);
}

ObjectLight Lighting::GetLight(Renderer& renderer) const
{
    ObjectLight light{.ambient = ToVector(*RenderSettings::ambientColor)};
    light.ambient.w = 0;
    const int layer = 1 << renderer.GetSceneObject().GetLayer();
    if (sun && sun->cullingMask & layer)
        light.sources |= CameraBlock::sunBit;
    if (renderer.receiveShadows)
        light.sources |= CameraBlock::shadowBit;
    const Bounds bounds = lights.empty() ? Bounds{} : renderer.GetBounds();
    for (std::size_t i = 0; i < lights.size(); ++i) {
        const Vector3 place = lights[i]->GetTransform().GetPosition();
        if (lights[i]->cullingMask & layer && Distance(bounds.GetClosestPoint(place), place) < lights[i]->range)
            light.sources |= 1 << i;
    }

    const std::vector<Ref<Texture>>& maps = RenderSettings::lightMaps;
    if (renderer.lightmapIndex >= 0 && std::size_t(renderer.lightmapIndex) < maps.size() && maps[renderer.lightmapIndex]) {
        light.lightMap = maps[renderer.lightmapIndex];
        light.lightMapArea = renderer.lightmapScaleOffset;
    } else if (renderer.lightProbeUsage != Renderer::LightProbeUsage::Off && !RenderSettings::lightProbes->empty()) {
        const Transform* anchor = renderer.probeAnchor;
        if (const LightProbe* probe = LightProbes::FindNearest(anchor ? anchor->GetPosition() : renderer.GetBounds().center))
            light.ambient = {probe->color.r, probe->color.g, probe->color.b, 1};
    }
    return light;
}
