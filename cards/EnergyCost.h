// EnergyCost.h: what a mission costs in energy, of all that it costs.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/CardAmount.h"

/// The first energy among them decides. Nothing if there is none, or if it has no amount.
std::optional<CardAmount> FindEnergyCost(const std::vector<std::string>& costs);
