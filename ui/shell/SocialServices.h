// SocialServices.h: what the game asks of other players and cartels, and what these hear of it. Whoever has an answer says so.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "player/PlayerCartel.h"

class MetaID;

/// Until then a callback has the answer that holds without them, and nobody listens to the events.
struct SocialServices {
    /// By the id under which analytics know that player.
    static inline Global<Callback<void(const MetaID& player)>> openProfile;
    static inline Global<Callback<PlayerCartel()>> playerCartel{Bind(+[] { return PlayerCartel(); })};
    static inline Global<Event<void()>> playerCartelChanged;
    /// The social fold-out covers the screen now, so that whatever else does that closes.
    static inline Global<Event<void()>> socialOpened;
    /// Whether it's open.
    static inline Global<Callback<bool()>> isSocialOpen{Bind(+[] { return false; })};
};
