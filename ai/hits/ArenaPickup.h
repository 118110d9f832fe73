// ArenaPickup.h: shows what a pickup of the arena brings.
#pragma once

#include <vector>

#include "engine/Component.h"

class DestroyDelayed;
class TimelineController;

struct ArenaPickupData {
    REFLECTED(ArenaPickupData)

    std::string code; ///< a letter: see AIAction_ArenaPickup
    Ref<SceneObject> childObject;
};

class ArenaPickup final : public Component
{
    REFLECTED_OBJECT(ArenaPickup)

public:
    std::vector<ArenaPickupData> pickupData;
    Ref<DestroyDelayed> dd; ///< on an inactive object; it lets the pickup go once it was collected

    /// Hides all others.
    void SetPickupType(char type);
    /// What it shows plays its range "Pickup", and then it goes. Nothing happens if that has no timeline.
    void Collected();

private:
    Ref<TimelineController> timeline; ///< of what shows
};
