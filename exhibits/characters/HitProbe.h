// HitProbe.h: shows what of a figure shots would hit.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

/// Beside a DRCS. A click tells which part of a figure is there, which then flashes until its stand has let that fade.
class HitProbe final : public Component
{
    REFLECTED_OBJECT(HitProbe)

public:
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

    /// What the last click has hit, such as "Arm of guard_1". Empty for no figure.
    const std::string& GetAnswer() const { return answer; }

private:
    void Shoot(Vector2 pointer);
    void Draw();

    std::string answer;
    Vector2 place; ///< of the click, in pixels from the upper left corner
};
