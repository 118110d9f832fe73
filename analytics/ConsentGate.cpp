/*
 * Runs calls at once, or parks them in a list until the gate opens.
 */
#include "analytics/ConsentGate.h"

#include "engine/Log.h"

void ConsentGate::Send(std::function<void()> send)
{
    if (isOpen)
        send();
    else if (waiting->size() < mostWaiting)
        waiting->push_back(std::move(send));
}

void ConsentGate::Open()
{
    isOpen = true;
    // Emptied first, so a call that queues anew can't disturb the loop.
    for (const auto& send : std::exchange(*waiting, {})) {
        try {
            send();
        } catch (const std::exception&) {
            Log::Exception("ConsentGate"); // The others still go out.
        }
    }
}
