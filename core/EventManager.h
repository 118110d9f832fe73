// EventManager.h: named events by which parts of the game reach each other that don't know each other.
#pragma once

#include "core/Singletons.h"
#include "engine/Callback.h"
#include "engine/Map.h"

/// What an event tells beyond its name.
class EventArguments
{
public:
    virtual ~EventArguments() = default;
};

namespace Zub
{

/// The listeners of named events. Names are compared exactly.
class EventSet
{
public:
    /// The source may be null, and so may the arguments.
    using EventDelegate = Callback<void(Component* source, EventArguments* arguments)>;

    /// A listener that is added twice is called twice.
    void AddListener(std::string_view eventID, EventDelegate listener);
    /// Removes the one that was added last.
    void RemoveListener(std::string_view eventID, const EventDelegate& listener);
    /// Calls the listeners in the order in which they were added. What one throws is logged, and the others are called.
    void BroadcastEvent(std::string_view eventID, Component* source = nullptr, EventArguments* arguments = nullptr) const;

private:
    Map<std::string, Event<void(Component*, EventArguments*)>> eventSet; ///< none is empty
};

} // namespace Zub

/// The events of the whole application. Screens and graphs share them.
class EventManager : public MonoSingletonAuto<EventManager>
{
    REFLECTED_OBJECT(EventManager)

public:
    static void AddListener(std::string_view eventID, Zub::EventSet::EventDelegate listener);
    static void RemoveListener(std::string_view eventID, const Zub::EventSet::EventDelegate& listener);
    static void BroadcastEvent(std::string_view eventID, Component* source = nullptr, EventArguments* arguments = nullptr);

private:
    static inline Global<Zub::EventSet> eventSet; ///< works before the singleton exists
};

/// An event that knows its name and is its own arguments.
class EventBase : public EventArguments
{
public:
    explicit EventBase(std::string eventID) : eventID(std::move(eventID)) {}

    void Broadcast() { BroadcastFrom(nullptr); }
    void BroadcastFrom(Component* source) { EventManager::BroadcastEvent(eventID, source, this); }
    void BroadcastFromTo(Component* source, const Zub::EventSet& broadcaster) { broadcaster.BroadcastEvent(eventID, source, this); }

private:
    std::string eventID;
};
