/*
 * Keeps a table of named events, each with a switch and a handler, and calls the handler only if
 * both are set. Clear fills in the known names, and has to run before SetHandler can take effect.
 */
#include "ui/hud/HUDEvents.h"

void HUDEvents::Clear()
{
    for (const char* event : {"OnZoom", "OnAimAtTarget", "OnSlowMo", "OnArmourPierce", "OnThermal", "OnScanner", "OnSupercharge",
                              "OnContinue", "OnNearTarget", "OnBot1", "OnDirArrow", "OnHipFire"})
        events[event] = {.isKnown = true};
}

void HUDEvents::SetHandler(std::string_view event, Callback<void()> handler)
{
    if (Entry* entry = events.TryGet(event); entry && entry->isKnown)
        entry->handler = std::move(handler);
}

void HUDEvents::Enable(std::string_view event, bool enable)
{
    // An unknown name gets an entry too, but SetHandler still refuses it, so Process returns false
    // for it.
    events[std::string(event)].isEnabled = enable;
}

bool HUDEvents::IsEnabled(std::string_view event) const
{
    const Entry* entry = events.TryGet(event);
    return entry && entry->isEnabled;
}

bool HUDEvents::Process(std::string_view event) const
{
    const Entry* entry = events.TryGet(event);
    if (!entry || !entry->isEnabled || !entry->handler)
        return false;
    const auto handler = entry->handler; // It may clear them.
    handler();
    return true;
}
