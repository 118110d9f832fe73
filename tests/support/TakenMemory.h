// TakenMemory.h: counts the memory that the main thread takes, to hold what should take none, or give all back.
#pragma once

#include <cstddef>
#include <cstdint>

/// Not where sanitizers do the allocating: there all counts are 0.
extern const bool isMemoryCounted;

/// How often it has asked for memory so far.
std::size_t CountAllocations();
/// How many pieces of what it has asked for are still in use, by whichever thread. Each open wait has some: tasks, timers and listeners.
std::int64_t CountHeldPieces();
