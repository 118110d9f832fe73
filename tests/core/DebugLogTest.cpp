/*
 * Checks which channels of a threshold text are sent to the remote log, and that bad entries are
 * reported.
 */
#include "core/DebugLog.h"

#include "engine/World.h"

TEST(DebugLogTest, SendsTheLinesOfAChannelForPlayersBelowItsThreshold)
{
    World::Reset();
    std::string sent;
    DebugLog::remoteLog = Bind([&](LogLevel level, std::string_view message, std::string_view group) {
        sent += fmt::format("{}{} {}\n", group, message, static_cast<int>(level));
    });
    DebugLog::playerSample = 0.25f;
    LogCapture log;
    // The sample 0.25 is below 0.26 but not below 0.25, so net sends and ui doesn't. The entry
    // without fields, the threshold x, the second net and the empty end give the four errors.
    DebugLog::SetChannelThresholds("net:NET:0.26|all|ui:UI:0.25|shop:SHOP:x|net:AGAIN:0|");
    EXPECT_EQ(log.Count(LogLevel::Error), 4);

    DebugLog::ChLog("net", "a");
    DebugLog::ChError("net", "b");
    DebugLog::ChWarning("ui", "c");
    DebugLog::ChLog("all", "d");
    EXPECT_EQ(sent, "[NET]a 0\n[NET]b 2\n");
    EXPECT_TRUE(log.Has("<ChLog>b", LogLevel::Error));
    EXPECT_TRUE(log.Has("<ChLog>c", LogLevel::Warning));
    EXPECT_TRUE(log.Has("<ChLog>d"));
}
