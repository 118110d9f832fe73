// HUDEvents.h: what the player does for the first time, such as "OnZoom": a lesson may wait for it.
#pragma once

#include <string_view>

#include "engine/Callback.h"
#include "engine/Map.h"

class HUDEvents
{
public:
    /// As a mission begins and ends: nobody waits for anything. Until the first time there are no events.
    void Clear();
    /// Nothing if there is no such event.
    void SetHandler(std::string_view event, Callback<void()> handler);
    void Enable(std::string_view event, bool enable);
    bool IsEnabled(std::string_view event) const;
    /// Whether anybody waits for it; he is told.
    bool Process(std::string_view event) const;

private:
    struct Entry {
        Callback<void()> handler;
        bool isEnabled = false;
        bool isKnown = false;
    };
    Map<std::string, Entry> events;
};
