// LastShot.h: the shot that decides a mission. What it is going to do is known before it hits, so that the kill camera can follow it.
#pragma once

#include <memory>
#include <optional>

#include "missions/play/criteria/MissionObjectives.h"

class MissionCriteriaUpdate;

/// Each mission has one. Who fires it, films it and counts it asks here, so that all its victims die, and count once.
class LastShot
{
public:
    enum class State {
        None,
        Flying, ///< what it is going to do is kept, in case it goes astray
        Booked, ///< the mission counts that already
        Landed, ///< it has done it
        Astray, ///< it hadn't when the camera arrived, which has killed the others
    };

    LastShot() = default;
    /// It is foreseen.
    explicit LastShot(const MissionObjectives::States& completes) : completes(completes) {}

    std::optional<MissionObjectives::States> completes; ///< nothing in matches, and before it is foreseen

    /// Whether the kill camera follows a shot now.
    static bool IsShown();

    State GetState() const { return state; }
    /// It is about to be fired, or flies and is about to hit.
    void SetCriteriaFailsafe(const MissionCriteriaUpdate& expected);
    /// Null unless it is flying.
    const std::shared_ptr<const MissionCriteriaUpdate>& GetCriteriaFailsafe() const { return expected; }
    void Book();
    /// The camera is where it hits, or has ended: does what it hasn't done yet.
    void ApplyCriteriaFailsafe();
    /// Whether the mission must still hear of what the shell has done, now that it is over.
    bool IsToBeCounted(const MissionCriteriaUpdate& done) const;
    /// The mission hears of it. False if it counts all of that already.
    bool Land(const MissionCriteriaUpdate& done);

    /// It completes one objective of the level's script, however many tell it. False if one has.
    bool CompleteObjective();
    /// Once in each frame. Whether the kill camera has ended since the last one.
    bool HasCameraEnded();

private:
    State state = State::None;
    std::shared_ptr<const MissionCriteriaUpdate> expected;
    bool hasCompletedObjective = false;
    bool isShown = false;
};
