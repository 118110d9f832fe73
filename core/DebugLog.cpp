/*
 * Keeps a table of channels, filled from a text by SetChannelThresholds, and sends log lines by
 * it. Each line goes to the console, and before that to the remote log if its channel is in the
 * table and the player's sample is below the threshold. Channels must therefore be set before the
 * lines that are to go there.
 */
#include "core/DebugLog.h"

#include <ranges>

#include "engine/Map.h"
#include "engine/NumberText.h"

namespace
{

struct Channel {
    float threshold;
    std::string group;
};

Global<Map<std::string, Channel>> remoteChannels;

void AddChannel(std::string_view description)
{
    std::vector<std::string_view> parts;
    for (const auto part : std::views::split(description, ':'))
        parts.emplace_back(part.begin(), part.end());
    // Further parts are ignored: "ui:UI:1:x" counts as "ui:UI:1".
    if (parts.size() < 3)
        throw std::invalid_argument("a name, a short name and a threshold are expected");
    const std::optional<float> threshold = FromText<float>(parts[2]);
    if (!threshold)
        throw std::invalid_argument(fmt::format("{} is no number", parts[2]));
    // insert leaves an existing entry untouched, so the first description of a channel wins.
    if (!remoteChannels->insert({std::string(parts[0]), {*threshold, fmt::format("[{}]", parts[1])}}).second)
        throw std::invalid_argument(fmt::format("{} is known already", parts[0]));
}

void Write(LogLevel level, void (*writeToConsole)(std::string_view line), std::string_view channel, std::string_view message)
{
    if (DebugLog::TestChannelThreshold(channel))
        DebugLog::remoteLog(level, message, remoteChannels->find(channel)->second.group);
    writeToConsole(fmt::format("{}{}", DebugLog::channelLogPrefix, message));
}

} // namespace

void DebugLog::SetChannelThresholds(std::string_view channels)
{
    Log::Info(fmt::format("[BT] Log channels : {}", channels.empty() ? "null" : channels));
    for (const auto description : std::views::split(channels, '|')) {
        // Caught for each description, so a bad one is logged and skipped while the others still
        // take effect.
        try {
            AddChannel({description.begin(), description.end()});
        } catch (const std::invalid_argument& problem) {
            Log::Error(fmt::format("Format error in log channel spec {} {}", channels, problem.what()));
        }
    }
}

bool DebugLog::TestChannelThreshold(std::string_view channel)
{
    const auto found = remoteChannels->find(channel);
    // The comparison is strict: a sample of 0.25 fails a threshold of 0.25. A sample left at its
    // initial 0 passes every positive threshold.
    return found != remoteChannels->end() && playerSample < found->second.threshold;
}

void DebugLog::ChLog(std::string_view channel, std::string_view message)
{
    Write(LogLevel::Info, &Log::Info, channel, message);
}

void DebugLog::ChWarning(std::string_view channel, std::string_view message)
{
    Write(LogLevel::Warning, &Log::Warning, channel, message);
}

void DebugLog::ChError(std::string_view channel, std::string_view message)
{
    Write(LogLevel::Error, &Log::Error, channel, message);
}
