/*
 * Keeps the handlers registered for player events in one list and calls those that want an event,
 * in the order of registration.
 */
#include "standin/messages/PlayerEvents.h"

#include <utility>
#include <vector>

namespace
{

std::vector<std::pair<PlayerEvent, PlayerEventRegistration::Handler>>& GetHandlers()
{
    // Made at the first call, so static registrations in other files can't come too early.
    static std::vector<std::pair<PlayerEvent, PlayerEventRegistration::Handler>> handlers;
    return handlers;
}

} // namespace

PlayerEventRegistration::PlayerEventRegistration(PlayerEvent event, Handler handler)
{
    GetHandlers().emplace_back(event, handler);
}

void PlayerEventRegistration::TellAll(PlayerEvent event, ServerMessage& message)
{
    for (const auto& [wanted, handler] : GetHandlers())
        if (wanted == event)
            handler(message);
}
