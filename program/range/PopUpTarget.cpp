/*
 * Runs a target through an endless round of lying, rising and falling, and counts a hit only while
 * it stands. The flag standing links the two sides: the routine sets it, and a hit clears it,
 * which also ends the wait of the routine early.
 */
#include "program/range/PopUpTarget.h"

#include "cards/MissionWords.h"
#include "core/EventManager.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "timeline/TimelineController.h"

void PopUpTarget::CountAsEnemy(MissionInstance& mission) const
{
    using Criteria = MissionCriteria;
    constexpr std::array states{Criteria::criteriaState_kills, Criteria::criteriaState_headshots, Criteria::criteriaState_rifle,
                                Criteria::criteriaState_enemyKills, Criteria::criteriaState_plyKilledEnemies};

    // The kill and the head shot are recorded before the criteria are tested, and the look ahead
    // comes before the entries are added. One kill makes five entries, one for each state, with
    // the same target.
    ++mission.numKills;
    mission.RecordHeadShot(MissionWords::rifleMissionType);
    std::vector<MissionCriteria::Entry> entries;
    for (const std::string_view state : states)
        entries.push_back(
            {.state = state, .instanceID = GetSceneObject().GetName(), .classID = std::string(Criteria::criteriaClass_enemy)});
    mission.TestCriteriaLookAhead(entries); // It may be the last shot.
    mission.AddToCriteria(entries);
}

void PopUpTarget::WhenEnabled()
{
    StartRoutine(StandUpAndFall());
}

Task<> PopUpTarget::StandUpAndFall()
{
    const Ref<TimelineController> timeline = &GetSceneObject().RequireComponent<TimelineController>();
    // Enabling starts the round anew, so a flag left over from the last time must not let a lying
    // target be hit.
    standing = false;
    co_await NextFrame{}; // The timeline must have begun.
    timeline->SetToEndOfRange("Fall");
    for (;;) {
        co_await Seconds{secondsDown};
        standing = true;
        timeline->PlayRange("Rise");
        // The frame is awaited before its delta is added. With frames of 0.5 seconds and secondsUp
        // = 4, it stands for 8 frames unless a hit clears the flag.
        for (float time = 0; standing && time < secondsUp; time += Time::delta)
            co_await NextFrame{};
        standing = false;
        timeline->PlayRange("Fall");
    }
}

bool PopUpTarget::Hit(const Ray& /*line*/)
{
    // Reads and clears the flag in one step, so a second shot at the falling target counts for
    // nothing.
    if (!std::exchange(standing, false))
        return false;
    EventManager::BroadcastEvent("Range_TargetHit", this);
    if (MissionInstance* mission = MissionManager::Current(); mission && mission->missionStarted)
        CountAsEnemy(*mission);
    return true;
}

#include "program/range/PopUpTarget.described.h"
