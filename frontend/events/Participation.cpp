/*
 * The player's level of access, the kind of event and his cartel are checked in turn, and the
 * first check that applies decides. Only the last ones need cartel data.
 */
#include "frontend/events/Participation.h"

#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/events/LeaderboardManager.h"
#include "tuning/MetaConsts.h"

Participation GetParticipation(const EventItem& event)
{
    if (LeaderboardManager::GetPlayerEventVisibility() != LeaderboardManager::EventVisibility::Playable)
        return Participation::Blocked;
    if (event.cat == LeaderboardCategory::Personal || event.showcase)
        return Participation::Full;
    if (!CartelHelpers::GetIsPlayerCartelValid())
        return Participation::NoCartel;
    const auto& member = CartelDataManager::Instance()->GetCachedPlayerCartelMember();
    // A member who isn't known yet counts as in time. Joining at the very moment of the start is
    // already too late.
    if (event.clanHop || !member || member->joined < event.date)
        return Participation::Full;
    const bool isOpen =
        MetaConstsManager::metaConsts->leaderboardsEvent_ModCartelReq190122 && event.type != LeaderboardEventType::ClanChest;
    return isOpen ? Participation::WithoutScoring : Participation::JoinedTooLate;
}
