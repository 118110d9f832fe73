#include "missions/play/MissionWeapon.h"

#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionMission.h"

MissionWeapon GetCurrentMissionWeaponType()
{
    for (const auto& session :
         {GameSessionController::ActiveSession(), GameSessionController::LoadingSession(), GameSessionController::PendingSession()}) {
        if (!session)
            continue;
        for (const auto& mission : {session->AliasedMissionInstance(), session->MissionInstance(), session->ReferenceMissionInstance()})
            if (mission)
                return mission->MinimumWeaponType().empty() ? MissionWeapon()
                                                            : MissionWeapon{mission->MissionType(), mission->MinimumWeaponType()};
        break;
    }
    return {};
}
