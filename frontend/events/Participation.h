// Participation.h: whether the player may take part in an event.
#pragma once

#include "frontend/events/EventItem.h"

enum class Participation {
    Full,
    WithoutScoring, ///< he came into his cartel after the event had begun
    Blocked,        ///< he has too little experience for events
    NoCartel,       ///< it's for cartels, and he is in none
    JoinedTooLate   ///< the same as WithoutScoring, where such members can't even play
};
/// By what is known of his cartel. How far the event is changes nothing.
Participation GetParticipation(const EventItem& event);
/// Whether he can play.
constexpr bool CanPlay(Participation participation)
{
    return participation == Participation::Full || participation == Participation::WithoutScoring;
}
