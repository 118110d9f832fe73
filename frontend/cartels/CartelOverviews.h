// CartelOverviews.h: the cartels that the server found last, when the player looked for some.
#pragma once

#include <vector>

#include "player/MetaCartel.h"

/// In the server's order. Empty if he hasn't looked yet.
const std::vector<MetaCartel>& GetCartelOverviews();
/// Null if it's not among them.
const MetaCartel* FindCartelOverview(const MetaID& cartel);
