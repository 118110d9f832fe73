// ConsentGate.h: what the game tells others of its player waits here until he has agreed, or needn't be asked.
//
//     ConsentGate::Send([event] { client->LogEvent(event); });
#pragma once

#include <functional>
#include <vector>

#include "engine/GlobalState.h"

/// Only for the main thread.
class ConsentGate
{
public:
    /// Calls the function, now or when the gate opens, in the order in which they came. Beyond mostWaiting the latest are
    /// lost: nobody would read so many.
    static void Send(std::function<void()> send);
    static bool IsOpen() { return isOpen; }

    /// The question is over.
    static void Open();
    /// The player is asked again.
    static void Close() { isOpen = false; }

    static constexpr std::size_t mostWaiting = 10'000;

private:
    static inline Global<bool> isOpen = false;
    static inline Global<std::vector<std::function<void()>>> waiting;
};
