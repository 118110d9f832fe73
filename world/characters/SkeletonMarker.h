// SkeletonMarker.h: marks a place on a model that menus show.
#pragma once

#include "engine/Component.h"

class SkeletonMarker final : public Component
{
    REFLECTED_OBJECT(SkeletonMarker)

public:
    enum class MarkerType : std::int32_t { Prefab = 0, Material = 1 };

    MarkerType type = MarkerType::Prefab;
    Ref<Transform> cameraPosition; ///< from which the model is looked at; may be null
};
