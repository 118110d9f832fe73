// PopUpTarget.h: a target that stands only for a while.
#pragma once

#include "engine/Component.h"
#include "exhibits/range/Hittable.h"

/// Lies flat, stands up for a while, and falls again: earlier if it is hit. The timeline beside it shows how, in the ranges "Rise" and
/// "Fall".
class PopUpTarget : public Component, public Hittable
{
    REFLECTED_OBJECT(PopUpTarget)

public:
    float secondsDown = 2;
    float secondsUp = 4;

    void WhenEnabled() override;
    bool Hit(const Ray& line) override;

private:
    Task<> StandUpAndFall();

    bool standing = false;
};
