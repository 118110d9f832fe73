/*
 * Keeps what the deciding shot is expected to do until it is settled. SetCriteriaFailsafe stores a
 * copy, which Land drops when the hit arrives with kills, or ApplyCriteriaFailsafe carries out if
 * it hasn't.
 */
#include "missions/play/LastShot.h"

#include <utility>

#include "missions/play/MissionCriteriaUpdate.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"

bool LastShot::IsShown()
{
    return PlayerController::finalKillShotActive || CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile);
}

void LastShot::SetCriteriaFailsafe(const MissionCriteriaUpdate& update)
{
    const auto copy = std::make_shared<MissionCriteriaUpdate>();
    copy->Initialise(update.weapon);
    copy->AddFromCriteriaUpdate(update, false);
    expected = copy;
    state = State::Flying;
    hasCompletedObjective = false;
}

void LastShot::Book()
{
    expected = nullptr;
    state = State::Booked;
}

void LastShot::ApplyCriteriaFailsafe()
{
    if (state != State::Flying)
        return;
    state = State::Astray;
    // State and pointer are changed before the call, so that anything it sets off finds the shot
    // no longer flying.
    std::exchange(expected, nullptr)->ApplyAsFailsafe();
}

bool LastShot::IsToBeCounted(const MissionCriteriaUpdate& done) const
{
    return state == State::Flying || (state == State::Astray && !done.brainsKilled.empty());
}

bool LastShot::Land(const MissionCriteriaUpdate& done)
{
    const bool isNew = state != State::Booked;
    // A booked shot is refused just once: it becomes Landed here, so the next call returns true.
    if (!isNew || (state == State::Flying && !done.brainsKilled.empty())) {
        expected = nullptr; // Or it would count again when the camera arrives.
        state = State::Landed;
    }
    return isNew;
}

bool LastShot::CompleteObjective()
{
    return !std::exchange(hasCompletedObjective, true);
}

bool LastShot::HasCameraEnded()
{
    const bool wasShown = std::exchange(isShown, IsShown());
    return wasShown && !isShown;
}
