#include "tests/support/AwaitThat.h"

#include "engine/InBackground.h"
#include "engine/World.h"
#include "engine/web/WebRequest.h"

bool AwaitThat(const std::function<bool()>& isSo, float secondsInFrame, std::source_location caller)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    while (!isSo()) {
        const bool lacksAnswer = WebRequest::IsAnyOpen();
        const bool lacksWork = IsWorkInBackground();
        if (std::chrono::steady_clock::now() > end) {
            ADD_FAILURE_AT(caller.file_name(), static_cast<int>(caller.line()))
                << "What this line waits for hasn't happened within two minutes"
                << (lacksAnswer ? ": an answer is missing."
                    : lacksWork ? ": work goes on in the background."
                                : ".");
            return false;
        }
        if (lacksAnswer || lacksWork)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        World::Frame(lacksAnswer || lacksWork ? 0 : secondsInFrame);
    }
    return true;
}

bool Await(const WaitHandle& handle, float secondsInFrame, std::source_location caller)
{
    return AwaitThat([&] { return !handle.KeepWaiting(); }, secondsInFrame, caller);
}

bool Await(const TaskHandle& task, float secondsInFrame, std::source_location caller)
{
    return AwaitThat([&] { return !task.IsRunning(); }, secondsInFrame, caller);
}
