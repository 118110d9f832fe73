#include "analytics/ZubAmplitude.h"

#include "analytics/ConsentGate.h"

void ZubAmplitude::SetUserId(const std::string& id)
{
    if (const auto receiver = *client)
        ConsentGate::Send([receiver, id] { receiver->SetUserId(id); });
}

void ZubAmplitude::LogEvent(std::string_view name, EventTable parameters)
{
    if (const auto receiver = *client)
        ConsentGate::Send([receiver, event = std::string(name), told = std::move(parameters)] { receiver->LogEvent(event, told); });
}

void ZubAmplitude::SetUserProperties(EventTable properties)
{
    if (const auto receiver = *client)
        ConsentGate::Send([receiver, told = std::move(properties)] { receiver->SetUserProperties(told); });
}
