// SocialServices.h: what the game asks of other players and cartels, and what these hear of it. See Hook.h.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "player/PlayerCartel.h"

class MetaID;

struct SocialServices {
    /// By the id under which analytics know that player.
    static inline Hook<void(const MetaID& player)> openProfile{[](const MetaID&) {}};
    static inline Hook<PlayerCartel()> playerCartel{[] { return PlayerCartel(); }};
    static inline Global<Event<void()>> playerCartelChanged;
    /// The social fold-out covers the screen now, so that whatever else does that closes.
    static inline Global<Event<void()>> socialOpened;
    /// Whether it's open.
    static inline Hook<bool()> isSocialOpen{[] { return false; }};
};
