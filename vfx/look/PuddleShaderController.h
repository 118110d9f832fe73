// PuddleShaderController.h: a puddle that spreads, stays and dries up.
#pragma once

#include "engine/Component.h"

class Material;

/// All puddles with the same material look alike: it changes the one they share.
class PuddleShaderController final : public Component
{
    REFLECTED_OBJECT(PuddleShaderController)

public:
    enum class Phase { Expanding = 0, Waiting = 1, FadingOut = 2 };

    void EachFrame() override;
    /// Nothing happens before. In the end the object is destroyed.
    CALLABLE void RunController();

    Ref<Material> mat;
    float edgeMinVal = 0.9f; ///< what of the puddle's height map is still dry
    float alphaVal = 1;
    float time = 0; ///< in seconds, in this phase
    Phase phase = Phase::Expanding;

private:
    void ShowEdge();
    void ShowAlpha();

    bool isRunning = false;
};
