// UITabRows.h: breaks the headers of a tab panel into rows.
#pragma once

#include <span>

#include "core/ScratchList.h"

/// Fills rows of that width as evenly as possible, and widens the headers so that each row is full, unless a single one holds them all.
/// Returns for each row the number of the header after its last one. Headers without a width stay so.
ScratchList<int> BreakTabRows(float rowWidth, std::span<float> headerWidths);
