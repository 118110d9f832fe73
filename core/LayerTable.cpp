#include "core/LayerTable.h"

#include "core/Layers.h"
#include "engine/physics/Physics.h"

namespace
{

struct Strangers {
    Layers layer;
    std::vector<Layers> others; ///< that pass through it
};

} // namespace

void ApplyLayerTable()
{
    const std::array table{
        // Who falls isn't thrown about by his own bones, and by what he has carried.
        Strangers{Layers::PuppetCollision,
                  {Layers::CharacterCapsuleCollision, Layers::Weapon, Layers::WeaponCollision, Layers::ShieldCollision}},
        // Shots hit these zones. What a figure lets fall doesn't lie on them.
        Strangers{Layers::CharHitZone, {Layers::CharHitZone, Layers::Weapon, Layers::WeaponCollision, Layers::ShieldCollision}},
        // A civilian's shed skin lies where the alien stands.
        Strangers{Layers::PuppetCollision2, {Layers::PuppetCollision, Layers::CharacterCapsuleCollision}},
        // What is thrown or dropped touches the level and figures, but neither weapons in their hands nor its like, and sinks in water.
        // Cases touch nothing.
        Strangers{Layers::WeaponCollision, {Layers::Weapon, Layers::WeaponCollision, Layers::Water}},
    };
    for (const Strangers& each : table)
        for (const Layers other : each.others)
            Physics::SetLayersCollide(static_cast<int>(each.layer), static_cast<int>(other), false);
    constexpr int layerCount = 32;
    for (int layer = 0; layer < layerCount; ++layer) // Only shots look for these.
        Physics::SetLayersCollide(static_cast<int>(Layers::CharHitZone), layer, false);
}
