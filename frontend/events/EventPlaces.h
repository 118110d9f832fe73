// EventPlaces.h: see EventPlaces.cpp. Links and columns register themselves.
#pragma once

/// From now on the strip at the top does, wherever it has a counter for them.
void CountRaidPointsInStrip();
