/*
 * Sets the scale once, at the start: at 1920 by 1080 it is 0.78 of the way from maxFov to minFov.
 */
#include "ui/framework/panels/GridRatioFix.h"

#include "engine/Transform.h"
#include "engine/graphics/Screen.h"

void GridRatioFix::WhenStarted()
{
    const float wideness = std::clamp(float(Screen::width) / float(Screen::height) - 1, 0.f, 1.f);
    GetTransform().SetLocalScale(Vector3::one * std::lerp(maxFov, minFov, wideness));
}

#include "ui/framework/panels/GridRatioFix.described.h"
