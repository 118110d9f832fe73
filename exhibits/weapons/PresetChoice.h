// PresetChoice.h: tries the weapon on the stand with other values than the player's.
#pragma once

#include "engine/Component.h"

class WeaponStand;
struct WeaponStats;

/// The up and down arrow keys leaf through WeaponPresets, whose first one leaves the weapon as the player has it. K keeps what the weapon
/// has now under its own name, and Backspace deletes what is chosen.
class PresetChoice final : public Component
{
    REFLECTED_OBJECT(PresetChoice)

public:
    Ref<WeaponStand> stand;

    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

    int GetPreset() const { return preset; }

private:
    void ObeyKeys();
    void Choose(int index);
    void Draw();

    int preset = 0;
    std::string weapon; ///< that has the stats
    std::shared_ptr<const WeaponStats> stats;
    std::string text; ///< of the stats
};
