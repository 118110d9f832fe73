/*
 * Chooses the lights for one camera's picture, writes them into its CameraBlock and then answers
 * for each renderer which of them reach it. Begin has to come first, since it fills suns, sun and
 * lights, which DrawShadows and GetLight read. DrawShadows settles hasShadows, so a GetLight
 * before it would still go by the previous picture. The place of a light in lights is also its
 * index in block.lights and its bit in ObjectLight::sources, so the list must keep its order until
 * the last GetLight.
 */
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
    // Suns are left out here because Begin takes them from suns instead.
    if (light.type != LightType::Point && light.type != LightType::Spot)
        return false;
    const Vector3 place = light.GetTransform().GetPosition();
    // A lamp's sphere is dropped once it lies wholly behind one plane: with a range of 5, a lamp 4
    // behind a plane stays and one 6 behind goes. The test for a positive range also keeps
    // Describe from dividing by zero.
    return light.range > 0 && light.intensity > 0 &&
           std::ranges::all_of(planes, [&](const Plane& plane) { return plane.GetDistance(place) > -light.range; });
}

/// The part of the view that its light fills, as strong as it is.
float GetImportance(const Light& light, Vector3 eye)
{
    const float distance = Distance(eye, light.GetTransform().GetPosition());
    // With a range of 10 seen from 40 away, size is 0.25 and the light counts for a sixteenth of
    // its strength. An eye within the range gets 1, which also avoids dividing by a distance of
    // zero.
    const float size = distance > light.range ? light.range / distance : 1;
    return light.intensity * std::max({light.color.r, light.color.g, light.color.b}) * size * size;
}

CameraBlock::PlacedLight Describe(const Light& light, Vector3 eye)
{
    constexpr float farAway = 1e5f; // A lamp there, which reaches any distance, shines like a sun.
    if (light.type == LightType::Directional)
        return {ToVector(eye - light.GetTransform().GetForward() * farAway, 0), ToVector(light.color * light.intensity), {0, 0, 0, -2}};
    CameraBlock::PlacedLight described{ToVector(light.GetTransform().GetPosition(), 1 / (light.range * light.range)),
                                       ToVector(light.color * light.intensity),
                                       {0, 0, 0, -2}}; // A point's light has no edge.
    // spotAngle is the whole opening in degrees, so 60 gives the cosine of 30, about 0.87.
    if (light.type == LightType::Spot)
        described.aim = ToVector(light.GetTransform().GetForward(), std::cos(light.spotAngle / 2 * DegreesToRadians));
    return described;
}

} // namespace

void Lighting::Begin(const Camera& camera, CameraBlock& block)
{
    ChooseSuns(camera.cullingMask);
    if (sun) {
        block.sunDirection = ToVector(sun->GetTransform().GetForward(), 0);
        block.sunColor = ToVector(sun->color * sun->intensity);
    }
    lights.clear();
    // A sun can stand in suns once for each of its layers, so the count keeps it from being listed
    // twice.
    for (const Light* other : suns)
        if (other && other != sun && std::ranges::count(lights, other) == 0 && lights.size() < CameraBlock::maximumLights)
            lights.push_back(other);
    const std::ptrdiff_t sunCount = std::ssize(lights);
    const std::array<Plane, 6> planes = camera.GetPlanes();
    std::ranges::copy_if(Light::GetEnabled(), std::back_inserter(lights), [&](const Light* light) { return IsSeen(*light, planes); });
    // Suns are already capped at the maximum, so this never lies before sunCount. Only the lamps
    // behind them are sorted, and only as many as there is room for; a strong lamp can't push out
    // a sun.
    const auto few = lights.begin() + std::min<std::ptrdiff_t>(std::ssize(lights), CameraBlock::maximumLights);
    const Vector3 eye = camera.GetTransform().GetPosition();
    std::partial_sort(lights.begin() + sunCount, few, lights.end(),
                      [&](const Light* a, const Light* b) { return GetImportance(*a, eye) > GetImportance(*b, eye); });
    lights.erase(few, lights.end());
    std::ranges::transform(lights, block.lights.begin(), [&](const Light* light) { return Describe(*light, eye); });
}

void Lighting::ChooseSuns(int layers)
{
    // With layers 5, binary 101, only layers 0 and 2 are asked for their sun; the rest become
    // null.
    for (std::size_t layer = 0; layer < suns.size(); ++layer)
        suns[layer] = layers >> layer & 1 ? Light::GetSun(1 << layer) : nullptr;
    sun = nullptr;
    std::ptrdiff_t most = 0;
    // Only a higher count replaces the choice, so on a tie the sun of the lower layer wins: A, A,
    // B, B gives A. Null counts as 0 and is never chosen.
    for (const Light* candidate : suns)
        if (const std::ptrdiff_t count = candidate ? std::ranges::count(suns, candidate) : 0; count > most) {
            most = count;
            sun = candidate;
        }
}

void Lighting::DrawShadows(const Camera& camera, float reach, CameraBlock& block)
{
    const float distance = std::min({reach, camera.farClip, *RenderSettings::shadowDistance});
    hasShadows = sun && sun->shadows != Light::ShadowType::None && distance > camera.nearClip;
    if (hasShadows)
        ShadowMap::Draw(camera, *sun, distance, block);
}

ObjectLight Lighting::GetLight(Renderer& renderer) const
{
    ObjectLight light{.ambient = ToVector(*RenderSettings::ambientColor)};
    light.ambient.w = 0;
    const int layer = 1 << renderer.GetSceneObject().GetLayer();
    const Light* ownSun = suns[renderer.GetSceneObject().GetLayer()];
    // Without the test of sun, two null pointers would match and set the bit.
    if (sun && ownSun == sun)
        light.sources |= CameraBlock::sunBit;
    if (renderer.receiveShadows && hasShadows)
        light.sources |= CameraBlock::shadowBit;
    // Bounds are only asked for if there are lights to compare them with.
    const Bounds bounds = lights.empty() ? Bounds{} : renderer.GetBounds();
    for (std::size_t i = 0; i < lights.size(); ++i) {
        const Vector3 place = lights[i]->GetTransform().GetPosition();
        if (lights[i]->type == LightType::Directional)
            light.sources |= (lights[i] == ownSun) << i;
        else if (lights[i]->cullingMask & layer && Distance(bounds.GetClosestPoint(place), place) < lights[i]->range)
            light.sources |= 1 << i;
    }

    const std::vector<Ref<Texture>>& maps = RenderSettings::lightMaps;
    // The sign is tested before the cast, which would turn -1 into a huge index. An index without
    // a map falls through to the probes.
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
