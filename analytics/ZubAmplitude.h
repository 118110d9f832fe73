// ZubAmplitude.h: the way to the analytics service. Until there is a client, and the player has agreed, nothing leaves.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/GlobalState.h"
#include "engine/Json.h"

/// What an event or a batch of properties tells: names and values, in the order in which they came.
using EventTable = JsonMembers;

/// What knows how to speak with the service. Tests have one that keeps all: tests/support/AnalyticsRecorder.h.
class AnalyticsClient
{
public:
    virtual ~AnalyticsClient() = default;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void LogEvent(const std::string& name, const EventTable& parameters) = 0;
    virtual void SetUserProperties(const EventTable& properties) = 0;
    /// Only those that the user hasn't got yet.
    virtual void SetOnceUserProperties(const EventTable& properties) = 0;
};

class ZubAmplitude
{
public:
    /// With the setting "analyticsAddress" and the service's key, which ZubPluginSettings have, an EventPoster becomes the client, unless
    /// there is one.
    static void Init();

    static void SetUserId(const std::string& id);
    static void LogEvent(std::string_view name, EventTable parameters = {});
    static void SetUserProperties(EventTable properties);
    static void SetOnceUserProperties(EventTable properties);

    /// Null for none.
    static inline Global<std::shared_ptr<AnalyticsClient>> client;
};
