// AwaitThat.h: for tests of what doesn't happen within a frame, such as whatever a server answers.
#pragma once

#include <functional>
#include <source_location>

class TaskHandle;
class WaitHandle;

/// Frames pass until it is so. After two minutes the test fails at the line of the call, and goes on; the result tells that, too. The
/// failure shows the errors that were logged meanwhile.
///
/// Each frame takes so many of the game's seconds, but none as long as an answer or work in the background is missing: on a busy machine
/// these may take any time, and the game must not take that for a time-out.
bool AwaitThat(const std::function<bool()>& isSo, float secondsInFrame = 0.01f,
               std::source_location caller = std::source_location::current());

/// Until it ends.
bool Await(const WaitHandle& handle, float secondsInFrame = 0.01f, std::source_location caller = std::source_location::current());
bool Await(const TaskHandle& task, float secondsInFrame = 0.01f, std::source_location caller = std::source_location::current());
