/*
 * Keeps a list of listeners for each event name and calls that list when the name is broadcast.
 * The static methods of EventManager hand everything on to one shared EventSet. Removing a
 * listener or broadcasting under a name that has no entry does nothing.
 */
#include "core/EventManager.h"

namespace Zub
{

void EventSet::AddListener(std::string_view eventID, EventDelegate listener)
{
    // The first listener of a name creates its entry here.
    eventSet[std::string(eventID)].Add(std::move(listener));
}

void EventSet::RemoveListener(std::string_view eventID, const EventDelegate& listener)
{
    const auto found = eventSet.find(eventID);
    if (found == eventSet.end())
        return;
    found->second.Remove(listener);
    // An emptied entry goes at once, which keeps the rule that each entry in the map has a
    // listener.
    if (found->second.IsEmpty())
        eventSet.erase(found);
}

void EventSet::BroadcastEvent(std::string_view eventID, Component* source, EventArguments* arguments) const
{
    const auto found = eventSet.find(eventID);
    if (found == eventSet.end())
        return;
    const auto listeners = found->second; // The call may remove the last listener, and the entry with it.
    listeners.Broadcast(eventID, source, arguments);
}

} // namespace Zub

void EventManager::AddListener(std::string_view eventID, Zub::EventSet::EventDelegate listener)
{
    eventSet->AddListener(eventID, std::move(listener));
}

void EventManager::RemoveListener(std::string_view eventID, const Zub::EventSet::EventDelegate& listener)
{
    eventSet->RemoveListener(eventID, listener);
}

void EventManager::BroadcastEvent(std::string_view eventID, Component* source, EventArguments* arguments)
{
    eventSet->BroadcastEvent(eventID, source, arguments);
}

#include "core/EventManager.described.h"
