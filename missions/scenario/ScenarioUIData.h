// ScenarioUIData.h: which characters of a level the menus show in front of it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/Reflect.h"

/// The lists go by the place of the menu mode in menuModes. A mode that isn't there has empty texts and no offset.
struct ScenarioUIData {
    REFLECTED(ScenarioUIData)

    std::string GetSpawnerForMode(std::string_view mode) const;
    std::string GetAIOverrideForMode(std::string_view mode) const;
    Vector3 GetOffsetForMode(std::string_view mode) const;

    /// Tells whether the camera still stands where a picture of the surroundings was taken, to the metre and degree.
    std::vector<int> EnvironmentCaptureHash() const;
    bool EnvironmentCaptureHashCheck(const std::vector<int>& hash) const { return hash == EnvironmentCaptureHash(); }

    /// Once it was read: gives every mode an entry in each list. After that it's shared, and nobody changes it.
    void Complete();

    std::string spawnID;
    std::string aiOverride;
    bool showMe = false;
    std::vector<std::string> menuModes;   ///< see MenuModes
    std::vector<std::string> spawnIDs;    ///< the spawn point of who is shown
    std::vector<std::string> aiOverrides; ///< his behaviour
    std::vector<Vector3> vOffset;         ///< how far he stands from his spawn point
    Vector3 environmentCapturePos{0, 46, 117};
    Vector3 environmentCaptureRot{20, 180, 0}; ///< in degrees
};
