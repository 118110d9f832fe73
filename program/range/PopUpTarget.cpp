#include "program/range/PopUpTarget.h"

#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/Tween.h"

void PopUpTarget::WhenStarted()
{
    SetAngle(angle);
    StartRoutine(StandUpAndFall());
}

Task<> PopUpTarget::StandUpAndFall()
{
    for (;;) {
        co_await Seconds{secondsDown};
        standing = true;
        Tip(0);
        for (float time = 0; standing && time < secondsUp; time += Time::delta)
            co_await NextFrame{};
        standing = false;
        Tip(90);
    }
}

void PopUpTarget::Tip(float degrees)
{
    Tween::Start<float>(
        GetSceneObject(),
        {.from = angle, .to = degrees, .duration = 0.4f, .ease = Ease::OutBack, .step = Bind<&PopUpTarget::SetAngle>(this)});
}

void PopUpTarget::SetAngle(float degrees)
{
    angle = degrees;
    GetTransform().SetLocalRotation(Quaternion::Euler(angle, 0, 0));
}

bool PopUpTarget::Hit()
{
    return std::exchange(standing, false);
}

#include "program/range/PopUpTarget.described.h"
