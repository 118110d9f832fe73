#include "engine/Log.h"

#include "engine/World.h"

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
    const std::string written = testing::internal::GetCapturedStderr();
    EXPECT_EQ(written, "Warning: No target.\n"
                       "A shot.\n"
                       "(9 times) Warning: No target.\n"
                       "(10 times) Warning: No target.\n");
}
