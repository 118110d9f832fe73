// UISetMaterialUIScale.h: tells a shader how large the interface is.
#pragma once

#include "engine/Component.h"

/// Gives what is beside it UIManager's definition scalar as "_UIScale". For scene data, which call one of these by name.
class UISetMaterialUIScale final : public Component
{
    REFLECTED_OBJECT(UISetMaterialUIScale)

public:
    /// A UIBorder with an atlasOverrideMaterial.
    CALLABLE void SetMaterialScale();
    /// Any renderer.
    CALLABLE void SetMaterialAlternate();
    /// Any UIBorder.
    CALLABLE void SetMaterialAlternateX();
};
