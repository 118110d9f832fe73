// EasingFuncDisp.h: shows the curve of an ease to its author.
#pragma once

#include "engine/Component.h"
#include "timeline/EaseValue.h"

/// Beside a camera, it draws the curve into the lower left corner of the picture, stretched to a square.
class EasingFuncDisp final : public Component
{
    REFLECTED_OBJECT(EasingFuncDisp)

public:
    EasingFunctions::EaseType easeType = EasingFunctions::EaseType::Linear;

    void EachFrameLate() override;
};
