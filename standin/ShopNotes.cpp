#include "standin/ShopNotes.h"

#include "missions/data/MetaMissionData.h"
#include "standin/MessageRegistration.h"

bool AdvertNotes::Take(ServerMessage& message, bool AdvertNotes::* note)
{
    const auto notes = message.records.Find<AdvertNotes>(message.player.publicID);
    return notes && (*notes).*note && std::exchange(message.records.Get<AdvertNotes>(message.player.publicID).*note, false);
}

bool AdvertNotes::TakeRetry(ServerMessage& message, const MetaMissionData& mission)
{
    const auto notes = message.records.Find<AdvertNotes>(message.player.publicID);
    return notes && notes->lastMission == GetId(mission) && Take(message, &AdvertNotes::isRetryFree);
}

std::string AdvertNotes::GetId(const MetaMissionData& mission)
{
    return mission.UID + ":" + mission.missionID;
}

#include "standin/ShopNotes.described.h"
