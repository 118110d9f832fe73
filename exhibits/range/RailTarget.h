// RailTarget.h: a target that rides around.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"
#include "exhibits/range/Hittable.h"

class Curve;
class SplineFollower;

/// Hangs on a rail, which it lays itself through places of the object above it. A hit sends it off at high speed.
class RailTarget final : public Component, public Hittable
{
    REFLECTED_OBJECT(RailTarget)

public:
    std::vector<Vector3> places;
    Ref<SceneObject> tie; ///< of which the rail consists
    float speed = 2;      ///< in metres a second

    void WhenStarted() override;
    void EachFrame() override;
    bool Hit(const Ray& line) override;

private:
    void LayRail(const Curve& curve) const;

    Ref<SplineFollower> follower;
};
