/*
 * Finds the weapon type for the armoury by going through the sessions, from the one in play to the
 * one still pending, and falls back to the defaults of MissionWeapon if no mission or no weapon
 * type is found.
 */
#include "missions/play/MissionWeapon.h"

#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionMission.h"

MissionWeapon GetCurrentMissionWeaponType()
{
    const auto* menus = MenuController::NullableInstance();
    for (const auto& session : {menus ? menus->gamePlayGameSession : nullptr, GameSessionController::ActiveSession(),
                                GameSessionController::LoadingSession(), GameSessionController::PendingSession()}) {
        if (!session)
            continue;
        for (const auto& mission : {session->AliasedMissionInstance(), session->MissionInstance(), session->ReferenceMissionInstance()})
            if (mission)
                return mission->MinimumWeaponType().empty() ? MissionWeapon()
                                                            : MissionWeapon{mission->MissionType(), mission->MinimumWeaponType()};
        // The first session that exists decides, even without a mission; later ones aren't asked.
        break;
    }
    return {};
}
