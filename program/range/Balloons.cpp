/*
 * Lets a balloon rise from where it starts and destroys its object at the top or at a hit, while a
 * dispenser sends up copies of its originals in turn, without end.
 */
#include "program/range/Balloons.h"

#include "engine/Tween.h"
#include "engine/World.h"

void Balloon::WhenStarted()
{
    const Vector3 start = GetTransform().GetPosition();
    Tween::Start<Vector3>(GetSceneObject(), {.from = start,
                                             .to = start + Vector3::up * height,
                                             .duration = secondsToRise,
                                             .step = Bind<&Transform::SetPosition>(&GetTransform()),
                                             .done = Bind<&Balloon::End>(this)});
}

void Balloon::End()
{
    World::Destroy(&GetSceneObject());
}

bool Balloon::Hit()
{
    End();
    return true;
}

void Dispenser::WhenStarted()
{
    StartRoutine(Dispense());
}

Task<> Dispenser::Dispense()
{
    for (std::size_t next = 0;; ++next) {
        // With three originals, round 4 takes index 4 % 3 = 1. The test for empty also keeps the
        // remainder from dividing by zero.
        if (!originals.empty())
            World::Instantiate(*originals[next % originals.size()], GetTransform().GetPosition(), Quaternion::identity);
        co_await Seconds{secondsBetween}; // In every round: a task that never waits would hang the program.
    }
}

#include "program/range/Balloons.described.h"
