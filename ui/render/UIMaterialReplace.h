// UIMaterialReplace.h: shows what is beside it with another material.
#pragma once

#include "engine/Component.h"

class Material;
class Texture;

/// Only the texture stays.
class UIMaterialReplace final : public Component
{
    REFLECTED_OBJECT(UIMaterialReplace)

public:
    Ref<Material> replacementMaterial;

    void EachFrameLate() override;

private:
    Ref<Texture> texture;
};
