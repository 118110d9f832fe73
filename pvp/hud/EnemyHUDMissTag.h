// EnemyHUDMissTag.h: shows for a moment where the shot has come from that missed the player.
#pragma once

#include "flow/sessions/MissionOrder.h"
#include "ui/framework/lookup/Widget.h"

class UIElement;
class UIRoot;

/// Stays near the middle of the screen, on the side on which he is.
class EnemyHUDMissTag final : public Widget
{
    REFLECTED_OBJECT(EnemyHUDMissTag)

public:
    static constexpr int frameOrder = MissionOrder::hudMarkers;

    Ref<UIRoot> uiRoot; ///< without a camera of its own

    /// Makes one, which goes by itself after so many seconds, or with the round. Nothing without its template.
    static void Show(Vector3 source, float seconds);

    void EachFrameLate() override;

private:
    Vector3 trackingPos;
    float lifeTime = 0;
};
