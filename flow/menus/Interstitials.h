// Interstitials.h: after which missions an advert comes.
#pragma once

#include "core/MenuModes.h"

/// By how long the player has been playing, and how many missions of that kind he has played: the server's constants decide.
bool IsInterstitialDue(MenuModes thisMode, MenuModes nextMode);
