/*
 * Sets copies of the lamp side by side along the row's own x axis.
 */
#include "exhibits/range/LampRow.h"

#include "engine/World.h"

void LampRow::WhenCreated()
{
    for (std::int32_t i = 0; i < count; ++i) {
        // Inactive until it has its place.
        SceneObject& copy = World::InstantiateInactive(*lamp, &GetTransform());
        copy.GetTransform().SetLocalPosition({static_cast<float>(i) * distance, 0, 0});
        copy.SetActive(true);
    }
}

#include "exhibits/range/LampRow.described.h"
