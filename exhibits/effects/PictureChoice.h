// PictureChoice.h: shows what post-processing makes of a scene.
#pragma once

#include "engine/Component.h"

/// On a camera. The keys 1 to 5 show its picture plain, with bloom, with depth of field, as its heat, and blurred.
class PictureChoice final : public Component
{
    REFLECTED_OBJECT(PictureChoice)

public:
    void EachFrame() override;
};
