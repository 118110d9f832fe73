#include "levelscript/BeaconManager.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/AIBrainStatus.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioManager.h"

namespace
{

template<class Call>
void ForEachStatus(Call call)
{
    for (const Ref<AIBrain>& brain : std::vector(AIBrainManager::Instance()->BrainList()))
        if (AIBrainStatus* status = brain ? brain->BrainStatus() : nullptr)
            call(*status);
}

} // namespace

void BeaconManager::CreateBeacon_ShotFired(float delay)
{
    if (!std::exchange(allBrainsAlerted, true)) {
        StartRoutine(AlertBrains(delay));
        SendToLevel("ALERT");
    }
    if (!std::exchange(playerShotMade, true))
        SendToLevel("PLAYERSHOT");
    if (MissionInstance* mission = MissionManager::Current())
        mission->ShowFullAlert();
}

void BeaconManager::CreateBeacon_AlertTimer()
{
    allBrainsAlerted = true;
    StartRoutine(AlertBrains(0));
    SendToLevel("ALERT");
    if (MissionInstance* mission = MissionManager::Current())
        mission->PlayMissionMusic("MissionAlert");
}

Task<> BeaconManager::AlertBrains(float delay)
{
    co_await Seconds{delay};
    if (allBrainsAlerted) // The script may have called it off, or another mission has begun.
        ForEachStatus([](AIBrainStatus& status) { status.NotifyStatusChange(AIStatus::Alert, false); });
}

void BeaconManager::CreateBeacon_Message(std::string_view message)
{
    ForEachStatus([=](AIBrainStatus& status) { status.ReceiveBeaconMessage(message); });
}

void BeaconManager::SendToLevel(std::string_view message)
{
    if (ScenarioManager* scenario = ScenarioManager::Instance())
        scenario->SendLevelMessage(message, &GetSceneObject());
}

void BeaconManager::SetGlobalAlertStatus(bool alert)
{
    constexpr float noEnd = 10'000'000; // in seconds

    allBrainsAlerted = alert;
    if (MissionInstance* mission = MissionManager::Current(); mission && !alert)
        mission->SetAlertTimer(noEnd);
}

bool BeaconManager::AllBrainsAlerted()
{
    const MissionInstance* mission = MissionManager::Current();
    return allBrainsAlerted || (mission && mission->AlertTimerExpired());
}

void BeaconManager::OnMissionStart(SessionMission& /*mission*/)
{
    allBrainsAlerted = playerShotMade = false;
}

void BeaconManager::OnMissionEnd(SessionMission& /*mission*/)
{
    playerShotMade = false;
}

#include "levelscript/BeaconManager.described.h"
