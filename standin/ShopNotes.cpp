/*
 * Remembers for each player, by his public id, how his last mission ended and what adverts may
 * still change about it. Note starts afresh at the end of a mission; Take and TakeRetry then use
 * up a note.
 */
#include "standin/ShopNotes.h"

#include "missions/data/MetaMissionData.h"
#include "player/MissionRequests.h"
#include "standin/MessageRegistration.h"

void AdvertNotes::Note(ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end)
{
    AdvertNotes& notes = message.records.Get<AdvertNotes>(message.player.publicID);
    notes.lastRewards.clear();
    notes.lastMission = GetId(mission);
    notes.isRetryFree = false;
    for (const auto& pack : message.rewards)
        notes.lastRewards.insert(notes.lastRewards.end(), pack.begin(), pack.end());
    notes.hasLost = !end.win;
}

bool AdvertNotes::Take(ServerMessage& message, bool AdvertNotes::* note)
{
    const auto notes = message.records.Find<AdvertNotes>(message.player.publicID);
    // The note is cleared as it is read, so a second call for it gives false.
    return notes && (*notes).*note && std::exchange(message.records.Get<AdvertNotes>(message.player.publicID).*note, false);
}

bool AdvertNotes::TakeRetry(ServerMessage& message, const MetaMissionData& mission)
{
    const auto notes = message.records.Find<AdvertNotes>(message.player.publicID);
    // The mission is compared first, so beginning another one doesn't use up the free try.
    return notes && notes->lastMission == GetId(mission) && Take(message, &AdvertNotes::isRetryFree);
}

std::string AdvertNotes::GetId(const MetaMissionData& mission)
{
    return mission.UID + ":" + mission.missionID;
}

#include "standin/ShopNotes.described.h"
