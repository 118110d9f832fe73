// SeatLook.h: how the player in a seat is shown, in the lobby and in the level.
#pragma once

#include <string>
#include <vector>

struct MetaPvPProfile;
struct PlayerInfo;

/// For his board.
PlayerInfo GetPlayerInfo(const MetaPvPProfile& profile);
/// That which his game has named, or the first rifle if this content lacks it.
std::string GetWeaponID(const MetaPvPProfile& profile);
/// Empty if it has none, or one that this content lacks.
std::string GetWeaponSkinID(const MetaPvPProfile& profile);
/// Of the parts that his game has named, those that this content has. What a whole figure lacks then is of the first squad member.
std::vector<std::string> GetSkinParts(const MetaPvPProfile& profile);
