// HUDHits.h: marks around the aim that point to whoever has hit the player.
#pragma once

#include <array>

#include "engine/Math.h"
#include "engine/Object.h"

class AIBrain;
class UIElementCollection_InGame;

/// A part of the HUD's screen.
class HUDHits
{
public:
    /// The elements outlive it.
    explicit HUDHits(UIElementCollection_InGame& elements) : elements(elements) {}

    /// As the screen begins: nothing is left of the last mission.
    void Begin();
    /// Once in each frame.
    void Update(bool isHUDVisible);

    /// The mark follows him, and goes with his death. Whoever has killed the player is pointed out until the result shows.
    void Show(AIBrain& attacker, bool isDeadly);

private:
    struct Hit {
        Ref<AIBrain> attacker;
        float time = 0; ///< that is left, in seconds
    };

    UIElementCollection_InGame& elements;
    std::array<Hit, 4> hits; ///< a mark for each
};
