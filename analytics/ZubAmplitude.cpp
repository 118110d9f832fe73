/*
 * Passes user ids, events and properties to the analytics client, which Init creates from the
 * settings unless one is already set. Each method does nothing without a client, and otherwise
 * hands its call to ConsentGate with copies of all it needs.
 */
#include "analytics/ZubAmplitude.h"

#include "analytics/ConsentGate.h"
#include "analytics/EventPoster.h"
#include "data/Settings.h"
#include "data/ZubPluginSettings.h"
#include "engine/Log.h"
#include "server/GameServer.h"

void ZubAmplitude::Init()
{
    const std::string& key = ZubPluginSettings::Instance().amplitudeAPIKeyProd;
    if (*client || !Settings::Has("analyticsAddress") || key.empty())
        return;
    const std::string& address = Settings::Get("analyticsAddress");
    // After this the client stays null, so later events are dropped.
    if (!GameServer::IsPrivate(address)) {
        Log::Error("The setting analyticsAddress has an address without https.");
        return;
    }
    const auto poster = std::make_shared<EventPoster>(address, key);
    poster->Start();
    client = poster;
}

void ZubAmplitude::SetUserId(const std::string& id)
{
    // The function shares ownership of the client, which thus outlives a change of the global
    // until the call is made.
    if (const auto receiver = *client)
        ConsentGate::Send([receiver, id] { receiver->SetUserId(id); });
}

void ZubAmplitude::LogEvent(std::string_view name, EventTable parameters)
{
    // The name is copied because the text behind a string_view may be gone by the time the gate
    // runs the function.
    if (const auto receiver = *client)
        ConsentGate::Send([receiver, event = std::string(name), told = std::move(parameters)] { receiver->LogEvent(event, told); });
}

void ZubAmplitude::SetUserProperties(EventTable properties)
{
    if (const auto receiver = *client)
        ConsentGate::Send([receiver, told = std::move(properties)] { receiver->SetUserProperties(told); });
}

void ZubAmplitude::SetOnceUserProperties(EventTable properties)
{
    if (const auto receiver = *client)
        ConsentGate::Send([receiver, told = std::move(properties)] { receiver->SetOnceUserProperties(told); });
}
