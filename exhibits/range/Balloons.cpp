/*
 * A dispenser makes balloons from its templates in turn, and each balloon moves itself upwards
 * until its tween is done or a shot ends it. The clock reads the dispenser's progress in each
 * frame and fills its image by it.
 */
#include "exhibits/range/Balloons.h"

#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "ui/render/UIImage.h"

void Balloon::WhenStarted()
{
    // With the defaults it rises 12 metres in 8 seconds, 1.5 metres a second on average.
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

bool Balloon::Hit(const Ray& /*line*/)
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
        // Three templates come in the order 0, 1, 2, 0. Without one the rounds go on and make
        // nothing.
        if (!originals.empty())
            World::Instantiate(*originals[next % originals.size()], GetTransform().GetPosition(), Quaternion::identity);
        lastTime = Time::time;
        co_await Seconds{secondsBetween}; // In every round: a task that never waits would hang the program.
    }
}

float Dispenser::GetProgress() const
{
    // 0.75 seconds after the last one, with 1.5 between them, gives 0.5.
    return std::clamp(float(Time::time - lastTime) / secondsBetween, 0.f, 1.f);
}

void BalloonClock::EachFrame()
{
    if (const auto* dispenser = World::FindObject<Dispenser>())
        GetSceneObject().RequireComponent<UIImage>().SetFillAmount(dispenser->GetProgress());
}

#include "exhibits/range/Balloons.described.h"
