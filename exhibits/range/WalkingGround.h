// WalkingGround.h: tells the figures of a scene where they can walk.
#pragma once

#include "engine/Component.h"

class WalkingGround final : public Component
{
    REFLECTED_OBJECT(WalkingGround)

public:
    std::string graph; ///< a file of the package, which the build makes from the scene

    void WhenCreated() override;
    void WhenDestroyed() override;
};
