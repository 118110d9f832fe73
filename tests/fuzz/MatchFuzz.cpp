/*
 * Puts the input into all three data fields of one player's profile, beside a second, empty
 * profile, and lets the search decode them. Data that was accepted must then have finite numbers
 * and name seats that exist, or the target aborts.
 */
#include <cmath>

#include "engine/World.h"
#include "pvp/lobby/MetaPvP.h"
#include "tests/fuzz/Fuzz.h"

/// What another player's device has sent in each of its places. Whatever is taken is within its limits.
FUZZ(MatchData)
{
    MetaPvPSearch search;
    const std::string text(input);
    search.profiles = {{.data = text, .data2 = text, .data3 = text}, {}};
    search.OnAfterDeserialize();
    const MetaPvPProfile& profile = search.profiles[0];
    if (profile.clientData2) {
        const auto time = profile.MatchSyncTime();
        if (time && UnixTimeSeconds(*time) > 253'402'300'800)
            std::abort();
        // The seats run from -1 to 2, so that some lie outside the two profiles.
        for (int seat = -1; seat < 3; ++seat)
            if (const auto distance = profile.clientData2->FindScopeOver(seat, 1);
                distance && (!search.Seat(seat) || !std::isfinite(distance->x)))
                std::abort();
    }
    if (profile.clientData3)
        for (const PVPTauntEvent& taunt : profile.clientData3->GetTaunts())
            if (!search.Seat(taunt.idx))
                std::abort();
    if (profile.clientData && !std::isfinite(profile.Buffs().decoyTime))
        std::abort();
    World::Reset();
}
