// LayerTable.h: which layers' bodies touch each other.
#pragma once

/// Holds for the whole game. Rays don't ask for it.
void ApplyLayerTable();
