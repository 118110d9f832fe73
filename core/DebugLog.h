// DebugLog.h: log lines by channel. Those of some channels also go to the remote log, for a part of the players.
#pragma once

#include <string_view>

#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "engine/Log.h"

class DebugLog
{
public:
    /// Begins every line on the console. The remote log passes over such lines, which it got already.
    static constexpr std::string_view channelLogPrefix = "<ChLog>";

    /// What the remote log supplies: where lines go, and the player's own number, by which they are picked.
    static inline Hook<void(LogLevel level, std::string_view message, std::string_view group)> remoteLog{
        [](LogLevel, std::string_view, std::string_view) {}};
    static inline Global<float> playerSample = 0;

    /// "network:NET:0.25|ui:UI:1" sends the channel "network" to the group "[NET]" for players with a sample below 0.25. Channels that
    /// are known already stay as they are.
    static void SetChannelThresholds(std::string_view channels);
    static bool TestChannelThreshold(std::string_view channel);

    static void ChLog(std::string_view channel, std::string_view message);
    static void ChWarning(std::string_view channel, std::string_view message);
    static void ChError(std::string_view channel, std::string_view message);
};
