/*
 * Finds the probe nearest to a place among all sets of the level. Each set is kept sorted by x, so
 * a search starts at the place's own x and walks outwards both ways until x alone rules out the
 * rest.
 */
#include "engine/graphics/LightProbes.h"

#include "engine/graphics/Light.h"

void LightProbes::SetProbes(std::span<const LightProbe> newProbes)
{
    probes.assign(newProbes.begin(), newProbes.end());
    OnAfterDeserialize();
}

void LightProbes::OnAfterDeserialize()
{
    std::ranges::stable_sort(probes, {}, [](const LightProbe& probe) { return probe.position.x; });
}

const LightProbe* LightProbes::FindNearest(Vector3 place)
{
    const LightProbe* nearest = nullptr;
    float distance = std::numeric_limits<float>::max();
    // False once all that follow are further away along x alone.
    const auto look = [&](const LightProbe& probe) {
        const Vector3 way = probe.position - place;
        // If the best squared distance is 4, a probe 3 metres away along x ends the walk, as 9 is
        // already more.
        if (way.x * way.x >= distance)
            return false;
        if (Dot(way, way) < distance) {
            nearest = &probe;
            distance = Dot(way, way);
        }
        return true;
    };
    // The best distance carries over from set to set, so later walks end sooner.
    for (const LightProbes* set : *RenderSettings::lightProbes) {
        if (!set)
            continue;
        const auto middle = std::ranges::lower_bound(set->probes, place.x, {}, [](const LightProbe& probe) { return probe.position.x; });
        for (auto probe = middle; probe != set->probes.end() && look(*probe); ++probe) {
        }
        for (auto probe = middle; probe != set->probes.begin() && look(*std::prev(probe)); --probe) {
        }
    }
    return nearest;
}

#include "engine/graphics/LightProbes.described.h"
