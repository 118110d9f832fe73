// ArenaPot.h: what matches in the arena cost and pay. All cash comes out of the player's reward pot.
#pragma once

#include "engine/Reflect.h"
#include "tuning/LiveTweakItem.h"

class CardRules;
struct ServerMessage;

/// What a player was promised for his next match, and what he has begun it with. Kept by his public id.
struct ArenaPromise {
    REFLECTED(ArenaPromise)

    std::int32_t pot = -1; ///< -1 if he hasn't looked for opponents
    std::int32_t energy = 0;
    float regionFactor = 1; ///< of cash
    bool paysPickups = false;
};

/// He begins a match with so much energy, which must be at least 1.
void BeginArenaMatch(ServerMessage& message, CardRules& rules, std::int32_t energy);
/// He has looked for opponents, and is shown what the pot has now: he gets no more than that for the next match.
void PromiseArenaPot(ServerMessage& message, const CardRules& rules);
/// Throws a ServerRefusal if it's full already.
void FillArenaPot(ServerMessage& message);
/// Whether there is one of that type now, such as one that makes playing cheaper.
bool IsTweakActive(const ServerMessage& message, LiveTweakItem::ItemType type);
