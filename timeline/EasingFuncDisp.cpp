/*
 * Samples the chosen ease anew in each frame and draws it as joined red lines in front of the
 * camera.
 */
#include "timeline/EasingFuncDisp.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Lines.h"

void EasingFuncDisp::EachFrameLate()
{
    // 101 points make 100 steps, so time 100 of 100 is included.
    std::array<float, 101> values;
    for (std::size_t i = 0; i < values.size(); ++i)
        values[i] = EaseValue{easeType}.Calculate(static_cast<float>(i), values.size() - 1);
    const auto [lowest, highest] = std::ranges::minmax(values);

    const auto& camera = GetSceneObject().RequireComponent<Camera>();
    const Rect pixels = camera.GetPixelRect();
    // In a picture of 1920 by 1080, x ends at 1080 / 1920 = 0.5625 of the width.
    const float size = std::min(pixels.width, pixels.height);
    Vector3 last;
    for (std::size_t i = 0; i < values.size(); ++i) {
        const float x = static_cast<float>(i) / (values.size() - 1), y = (values[i] - lowest) / (highest - lowest);
        // Twice the near distance, so that the near plane doesn't cut the lines off.
        const Vector3 place = camera.ViewportToWorld({x * size / pixels.width, y * size / pixels.height, 2 * camera.nearClip});
        if (i > 0)
            Lines::Draw(last, place, {1, 0, 0, 1});
        last = place;
    }
}

#include "timeline/EasingFuncDisp.described.h"
