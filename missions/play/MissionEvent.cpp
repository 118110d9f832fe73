#include "missions/play/MissionEvent.h"

#include <ranges>

#include "engine/NumberText.h"

// Splits at each colon, so "wolf:3:1:1700000000" gives code wolf, level 3 and slot 1. One part too
// few or too many gives nothing, as does a number that can't be read.
std::optional<RaidBossPack> ExtractRBPack(std::string_view pack)
{
    std::vector<std::string_view> parts;
    for (const auto part : std::views::split(pack, ':'))
        parts.emplace_back(part.begin(), part.end());
    if (parts.size() != 4)
        return std::nullopt;
    const auto level = FromText<std::int32_t>(parts[1]);
    const auto slot = FromText<std::int32_t>(parts[2]);
    const auto timeFound = FromText<std::int64_t>(parts[3]);
    if (!level || !slot || !timeFound)
        return std::nullopt;
    return RaidBossPack{std::string(parts[0]), *level, *slot, *timeFound};
}
