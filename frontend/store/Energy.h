// Energy.h: what the start of a mission or match costs, and how the player gets energy who lacks some. ShopServices::getEnergy and
// lookAtEnergy are answered here.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Task.h"

/// What it is spent on decides which of the server's tweaks makes it cheaper.
enum class EnergyUse { Unknown, Arena, Campaign, Event, PvP };
EnergyUse GetEnergyUse(std::string_view missionType);

/// In the campaign a start is free while such a tweak is active, elsewhere it costs one less.
std::int32_t GetAdjustedEnergyCost(std::int32_t cost, EnergyUse use);
/// How much energy the player lacks for these costs. 0 if it's free now.
std::int64_t GetMissingEnergy(std::string_view missionType, const std::vector<std::string>& costs);
/// The highest stake in a match for which that much energy is enough.
float GetAffordablePvPCost(float energy);

/// See ShopServices::getEnergy. What is no cost in energy lets the mission begin: the server has the last word.
Task<std::optional<std::int32_t>> GetEnergy(std::string missionType, std::vector<std::string> costs);
/// See ShopServices::lookAtEnergy.
void LookAtEnergy(const std::string& commodity);
