/*
 * Slows the game's global time to a stop at the last impact and lets it run again in End. Update
 * moves from Flight to Frozen, by way of Transforming if the victim changes shape first.
 */
#include "missions/play/LastShotFreeze.h"

#include "engine/Time.h"
#include "engine/Tween.h"
#include "missions/data/MissionManager.h"
#include "timeline/GameTimeManager.h"
#include "tuning/MetaConsts.h"

namespace
{

void SetSpeed(float speed)
{
    GameTimeManager::Instance()->SetTimeScale(GameTimeManager::globalTimeContextID, speed);
}

void ChangeSpeed(float from, float to, float seconds, Ease ease)
{
    SceneObject& owner = MissionManager::Instance()->GetSceneObject();
    // Only one change may run at a time, or two would set the speed in turn. It runs in real time,
    // since game time stands still at speed 0.
    Tween::Cancel(owner);
    Tween::Start<float>(owner,
                        {.from = from, .to = to, .duration = seconds, .ease = ease, .time = TweenTime::Real, .step = Bind(&SetSpeed)});
}

} // namespace

bool LastShotFreeze::Update(float timeToImpact, bool isTransforming)
{
    constexpr float recovery = 0.3f, transformation = 2;

    if (state == State::Flight && timeToImpact <= 0 && isTransforming) {
        ChangeSpeed(0, 1, recovery, Ease::OutQuad);
        secondsToTransform = transformation;
        state = State::Transforming;
        return false;
    }
    if (state == State::Transforming)
        secondsToTransform -= Time::unscaledDelta;
    if ((state == State::Flight && timeToImpact <= 0) || (state == State::Transforming && secondsToTransform < 0)) {
        ChangeSpeed(1, 0, static_cast<float>(MetaConstsManager::metaConsts->projectileCameraRampMs) / 1000, Ease::OutQuad);
        state = State::Frozen;
    }
    // Relies on the order of the states: Over counts as well, so this stays true after End.
    return state >= State::Frozen;
}

void LastShotFreeze::End()
{
    constexpr float recovery = 0.2f;

    // Starts from the current speed, as the slowdown may be only half done.
    if (state == State::Frozen)
        ChangeSpeed(GameTimeManager::Instance()->TimeScale(GameTimeManager::globalTimeContextID), 1, recovery, Ease::InQuad);
    state = State::Over;
}
