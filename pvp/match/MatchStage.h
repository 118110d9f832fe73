// MatchStage.h: what level and HUD show of a match. Whoever shows some of it listens:
//
//     MatchStage::roundPrepared->Add(Bind(&SpawnPlayers));
#pragma once

#include <string>

#include "engine/Callback.h"
#include "engine/GlobalState.h"

class PVPMatch;

/// How a round has ended, for the local player.
struct RoundResult {
    bool isDraw = false;
    bool isWon = false;
    bool isMatchOver = false;
    bool isBannerShown = false; ///< of who has won; the winner of the last round sees his shot in place of it
    std::string reason;         ///< the key of why: where the deciding shot has hit, or that the other one has left. Or empty
    bool isOverlapped = false;  ///< he has shot, too, and too late
};

/// In the order of a round. Nobody has to listen.
struct MatchStage {
    /// The intro begins: both players are to stand at their places of this round, with what belongs to them.
    static inline Global<Event<void(PVPMatch& match)>> roundPrepared;
    /// In each frame of intro and outro, for the camera that looks around.
    static inline Global<Event<void(PVPMatch& match)>> introUpdated;
    /// The panel that tells of the rounds comes before the first one and between the others, and goes when one begins.
    static inline Global<Event<void(PVPMatch& match, bool show)>> roundPanelShown;
    /// The other one keeps the player waiting.
    static inline Global<Event<void(PVPMatch& match, bool show)>> waitingShown;
    /// The players can play.
    static inline Global<Event<void(PVPMatch& match)>> roundStarted;
    static inline Global<Event<void(PVPMatch& match, const RoundResult& result)>> roundEnded;
    /// Enough of the banner.
    static inline Global<Event<void(PVPMatch& match)>> resultHidden;
    /// The figures of the round go.
    static inline Global<Event<void(PVPMatch& match)>> roundCleared;
    /// It's decided, and its result will be told to the server in a moment.
    static inline Global<Event<void(PVPMatch& match)>> matchEnded;

    /// Somebody has lost his connection, or has it again.
    static inline Global<Event<void(PVPMatch& match, const std::string& name, bool isConnected)>> connectionChanged;
    /// From now on everybody sees where the other one is.
    static inline Global<Event<void(PVPMatch& match)>> playersTagged;
};
