// VIPOffer.h: when the player is offered to be a VIP without having asked for it.
#pragma once

#include "core/UnixTime.h"

enum class MenuModes;

class VIPOffer
{
public:
    /// Whether it may come on the way from one screen to the other: the first time on any way, and then when the game begins, or wherever
    /// the place insists on it, but at most once a day.
    static bool IsDue(MenuModes from, MenuModes to, bool forceModeMatches);
    /// From now on it counts as seen today.
    static void NoteSeen();
    /// Before his very first mission, as the lessons want it.
    static bool IsFirstDue();
};
