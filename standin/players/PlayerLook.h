// PlayerLook.h: what lists show of a player: boards, cartels, opponents.
#pragma once

#include <cstdint>
#include <string>

class CardCatalogue;
class JsonMembers;
struct ServerPlayer;

struct PlayerLook {
    /// The catalogue is that of CardRules.
    PlayerLook(const ServerPlayer& player, const CardCatalogue& catalogue);

    /// As records of lists have them: "League", "HeadPack", "Weapon", "Level" and "XP".
    void Write(JsonMembers& record) const;

    std::int32_t level = 0;
    std::int64_t xp = 0;      ///< in that level, as only cartels tell it of their members
    std::int64_t totalXP = 0; ///< of all his levels
    std::int32_t league = 0;
    std::int64_t headPack = 0; ///< see ProfileIconManager
    std::string weapon;        ///< by its friendly id; empty if he has none
};
