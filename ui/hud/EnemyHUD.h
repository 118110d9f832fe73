// EnemyHUD.h: what the HUD shows beside an enemy: his mark, who he is, and his health.
#pragma once

#include "engine/Component.h"
#include "flow/sessions/MissionCriteria.h"
#include "flow/sessions/MissionOrder.h"

struct Color;

class EnemyHUD final : public Component
{
    REFLECTED_OBJECT(EnemyHUD)

public:
    static constexpr int frameOrder = MissionOrder::hudMarkers;

    static Color TagColorFromTagType(TagType type);

    void SetTagged(bool tagged, TagType type);
    void ShowIDText(std::string_view text);
    /// For a moment, as after a hit.
    void ForceHealthShow();
};
