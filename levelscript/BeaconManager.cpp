#include "levelscript/BeaconManager.h"

void BeaconManager::RegisterAIBrain(AIBrain& /*brain*/) {}

void BeaconManager::DeRegisterAIBrain(AIBrain& /*brain*/) {}

void BeaconManager::CreateBeacon_ShotFired(float /*delay*/) {}

void BeaconManager::CreateBeacon_AlertTimer() {}

void BeaconManager::CreateBeacon_Message(std::string_view /*message*/) {}

void BeaconManager::SetGlobalAlertStatus(bool /*alert*/) {}

bool BeaconManager::AllBrainsAlerted()
{
    return false;
}

#include "levelscript/BeaconManager.described.h"
