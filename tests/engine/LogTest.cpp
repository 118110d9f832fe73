/*
 * Checks what the log writes for repeated messages, caught exceptions and crashes. The helpers
 * fail in known places, and the tests look for their function names and lines in the output. The
 * first test reads stderr and depends on the time passed to World::Frame, the second collects
 * lines with LogCapture, and the third lets a child process die.
 */
#include "engine/Log.h"

#include <csignal>

#include "engine/World.h"

namespace
{

// The anchor for the expected lines: the tests add 4, 8 and 12 to it for the three statements that
// fail below. Adding or removing a line in between means changing those numbers.
constexpr int firstLine = __LINE__;
Task<> UseDeadReference()
{
    // Puts the failure after a resumption, so the place has to be found in a coroutine that a
    // frame continues.
    co_await NextFrame{};
    Ref<SceneObject>()->SetActive(true);
}
void ReadBeyondTheEnd()
{
    std::vector<int>().at(1) = 0;
}
void Crash()
{
    __builtin_trap();
}

} // namespace

TEST(LogTest, WhatRepeatsInEachFrameIsWrittenOnceASecond)
{
    World::Reset();
    testing::internal::CaptureStderr();
    for (int i = 0; i < 3; ++i) { // Until nothing is left that other tests have repeated.
        World::Frame(2);
        Log::Info("Begin.");
    }
    testing::internal::GetCapturedStderr();
    testing::internal::CaptureStderr();
    for (int frame = 0; frame < 22; ++frame) {
        World::Frame(frame == 0 ? 2 : 0.1f);
        Log::Warning("No target.");
        if (frame == 5)
            Log::Info("A shot.");
    }
    // Of the 22 warnings one is written at once, 9 and then 10 are summed up, and the last two are
    // still held back.
    const std::string written = testing::internal::GetCapturedStderr();
    EXPECT_EQ(written, "Warning: No target.\n"
                       "A shot.\n"
                       "(9 times) Warning: No target.\n"
                       "(10 times) Warning: No target.\n");
}

TEST(LogTest, ExceptionsNameThePlaceWhereTheyWereThrown)
{
    World::Reset();
    LogCapture log;
    const TaskHandle failed = World::StartTask(UseDeadReference());
    World::Frame(0);
    // Drops what the failing task may have logged, so that the two entries below stand at 0 and 1.
    log.lines.clear();
    const auto logError = [](const auto& function) {
        try {
            function();
        } catch (...) {
            // Gets no exception as argument, so it has to be called while the handler is running.
            Log::Exception("A test");
        }
    };
    logError(&ReadBeyondTheEnd);
    // Thrown again from here, the exception must still name the line in the task.
    logError([&] { std::rethrow_exception(failed.GetError()); });
    ASSERT_EQ(log.Count(LogLevel::Error), 2);
    const auto place = [](std::string_view function, int line) {
        return fmt::format("\n    at (anonymous namespace)::{}() (tests/engine/LogTest.cpp:{})", function, firstLine + line);
    };
    EXPECT_TRUE(log.lines[0].second.find(place("ReadBeyondTheEnd", 8)) != std::string::npos) << log.lines[0].second;
    EXPECT_TRUE(log.lines[1].second.find(place("UseDeadReference", 4)) != std::string::npos) << log.lines[1].second;
}

TEST(LogTest, CrashesNameTheirPlaceToo)
{
    EXPECT_EXIT(Crash(), testing::KilledBySignal(SIGILL),
                fmt::format("crashed: [^\n]*\n    at [^\n]*Crash \\(tests/engine/LogTest.cpp:{}\\)\n    at ", firstLine + 12));
}
