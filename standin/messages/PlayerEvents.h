// PlayerEvents.h: how others hear of what players do. A static variable, in any file of the stand-in:
//
//     const PlayerEventRegistration upgrades(PlayerEvent::CardUpgraded, [](ServerMessage& message) { ... });
#pragma once

struct ServerMessage;

enum class PlayerEvent {
    CameIn, ///< his game asks for all that he has
    CardUpgraded
};

class PlayerEventRegistration
{
public:
    /// Called before the reply. It may change the player.
    using Handler = void (*)(ServerMessage& message);

    PlayerEventRegistration(PlayerEvent event, Handler handler);
    static void TellAll(PlayerEvent event, ServerMessage& message);
};
