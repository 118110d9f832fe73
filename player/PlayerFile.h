// PlayerFile.h: what this device keeps of each player who has played on it.
#pragma once

#include <filesystem>
#include <string_view>

/// For "offers" it is "offers_ID.json", with the current player's id.
std::filesystem::path GetPlayerFile(std::string_view name);
