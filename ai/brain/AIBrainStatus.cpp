#include "ai/brain/AIBrainStatus.h"

void AIBrainStatus::NotifyStatusChange(AIStatus /*status*/, bool /*wakeFromAsleep*/, Vector3 /*source*/, float /*radius*/,
                                       bool /*initialisation*/)
{
}

void AIBrainStatus::ReceiveBeaconMessage(std::string_view /*message*/) {}

#include "ai/brain/AIBrainStatus.described.h"
