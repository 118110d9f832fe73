/*
 * Lets frames of the game pass until a condition holds, and fails the test at the caller's line if
 * it takes too long. Both forms of Await only turn a handle into such a condition. Meanwhile a
 * sink gathers logged errors, which are shown only on failure.
 */
#include "tests/support/AwaitThat.h"

#include <fmt/ranges.h>

#include "engine/InBackground.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/web/WebRequest.h"

namespace
{

/// What goes wrong while it lives, each thing once. A test that captures the log would keep it from whoever reads why it failed.
class ErrorsMeanwhile
{
public:
    ErrorsMeanwhile()
        : sink(Log::AddSink([this](LogLevel level, std::string_view line) {
              // The set drops repetitions, and the limit keeps a flood of different errors from
              // filling the report.
              if (constexpr std::size_t most = 50; level == LogLevel::Error && lines.size() < most)
                  lines.insert(std::string(line));
          }))
    {
    }
    ~ErrorsMeanwhile() { Log::RemoveSink(sink); }
    ErrorsMeanwhile(const ErrorsMeanwhile&) = delete;

    /// Ends it, as other threads may log, too.
    std::string Describe()
    {
        // The sink must go before lines is read. The destructor then calls RemoveSink a second
        // time with the same number.
        Log::RemoveSink(sink);
        return lines.empty() ? "" : fmt::format("\nThese errors were logged meanwhile:\n{}", fmt::join(lines, "\n"));
    }

private:
    Set<std::string> lines;
    const int sink;
};

} // namespace

bool AwaitThat(const std::function<bool()>& isSo, float secondsInFrame, std::source_location caller)
{
    using Clock = std::chrono::steady_clock;
    // No frame counts for more than this, so the two minutes are at least 4800 frames, however
    // slow the machine.
    constexpr Clock::duration longestFrame = std::chrono::milliseconds(25); // A busy machine takes longer, above all with a window.

    ErrorsMeanwhile errors;
    Clock::duration waited{};
    auto frameStart = Clock::now();
    while (!isSo()) {
        // Asked before the frame, so that the message and the length of the frame rest on the same
        // state.
        const bool lacksAnswer = WebRequest::IsAnyOpen();
        const bool lacksWork = IsWorkInBackground();
        if (waited > std::chrono::minutes(2)) {
            ADD_FAILURE_AT(caller.file_name(), static_cast<int>(caller.line()))
                << "What this line waits for hasn't happened within two minutes"
                << (lacksAnswer ? ": an answer is missing."
                    : lacksWork ? ": work goes on in the background."
                                : ".")
                << errors.Describe();
            return false;
        }
        // Gives other threads time to work instead of spinning through empty frames.
        if (lacksAnswer || lacksWork)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        World::Frame(lacksAnswer || lacksWork ? 0 : secondsInFrame);
        waited += std::min(Clock::now() - frameStart, longestFrame);
        frameStart = Clock::now();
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
