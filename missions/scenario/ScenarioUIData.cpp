/*
 * Answers what the menus show in a mode, by the mode's place in menuModes, and boils the camera's
 * pose down to whole numbers for comparison.
 */
#include "missions/scenario/ScenarioUIData.h"

#include <algorithm>

namespace
{

template<class T>
T GetForMode(const ScenarioUIData& data, const std::vector<T>& values, std::string_view mode)
{
    // An unknown mode gets the place after the last and so a default value, as does a list that is
    // too short.
    const auto place = static_cast<std::size_t>(std::ranges::find(data.menuModes, mode) - data.menuModes.begin());
    return place < data.menuModes.size() && place < values.size() ? values[place] : T();
}

} // namespace

std::string ScenarioUIData::GetSpawnerForMode(std::string_view mode) const
{
    return GetForMode(*this, spawnIDs, mode);
}

std::string ScenarioUIData::GetAIOverrideForMode(std::string_view mode) const
{
    return GetForMode(*this, aiOverrides, mode);
}

Vector3 ScenarioUIData::GetOffsetForMode(std::string_view mode) const
{
    return GetForMode(*this, vOffset, mode);
}

std::vector<int> ScenarioUIData::EnvironmentCaptureHash() const
{
    std::vector<int> hash{0};
    // The cast drops fractions, so 46.9 counts as 46. The clamp keeps huge values within the range
    // of int.
    for (const float part : {environmentCapturePos.x, environmentCapturePos.y, environmentCapturePos.z, environmentCaptureRot.x,
                             environmentCaptureRot.y, environmentCaptureRot.z})
        hash.push_back(static_cast<int>(std::clamp(part, -1e9f, 1e9f)));
    return hash;
}

void ScenarioUIData::Complete()
{
    spawnIDs.resize(menuModes.size());
    aiOverrides.resize(menuModes.size());
    if (vOffset.size() != menuModes.size()) // Nobody knows which of them is missing.
        vOffset.assign(menuModes.size(), {});
}

#include "missions/scenario/ScenarioUIData.described.h"
