// HierarchyChanges.h: tells who has searched the hierarchy that he may have to search again.
#pragma once

#include <cstdint>

/// Grows whenever a scene object comes to a new place in the hierarchy or is destroyed, wherever that is.
inline std::uint64_t hierarchyChanges = 0;
