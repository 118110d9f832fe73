// PopUpTarget.h: a target that stands only for a while.
#pragma once

#include "engine/Component.h"
#include "program/range/Hittable.h"

class MissionInstance;

/// In a mission it is an enemy, whom each hit kills by a head shot: the name of its object is his id. Lies flat, stands up for a while, and
/// falls again: earlier if it is hit. The timeline beside it shows how, in the ranges "Rise" and "Fall".
class PopUpTarget : public Component, public Hittable
{
    REFLECTED_OBJECT(PopUpTarget)

public:
    float secondsDown = 2;
    float secondsUp = 4;

    void WhenEnabled() override;
    bool Hit(const Ray& line) override;

private:
    void CountAsEnemy(MissionInstance& mission) const;
    Task<> StandUpAndFall();

    bool standing = false;
};
