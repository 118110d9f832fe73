// CardLayoutPackSetup.h: how dialogs open a pack of cards before the player.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/Reflect.h"

namespace CardLayout
{

/// The packs that there are pictures of. The sprites have these names.
enum class PackType : std::int32_t {
    Cardpack_Agent = 0,
    Cardpack_Clan = 1,
    Cardpack_Crystal = 2,
    Cardpack_Generic = 3,
    Cardpack_League1 = 4,
    Cardpack_League2 = 5,
    Cardpack_League3 = 6,
    Cardpack_Medal = 7,
    Cardpack_Perk = 8,
    Cardpack_PvPEpic = 9,
    Cardpack_PvPGiant = 10,
    Cardpack_PvPGold = 11,
    Cardpack_PvPSilver = 12,
    Cardpack_Samurian = 13,
    Cardpack_Supply = 14,
    Cardpack_Level_Up_Silver = 15,
    Cardpack_Level_Up_Gold = 16
};

enum class Rarity : std::int32_t { Regular = 0, Premium = 1 };

} // namespace CardLayout

struct CardLayoutPackSetup {
    CardLayout::PackType packType = CardLayout::PackType::Cardpack_Generic;
    CardLayout::Rarity packRarity = CardLayout::Rarity::Regular;
    bool mergeDuplicates = false;  ///< equal cards are shown as one
    bool fastTrackEnabled = false; ///< the player may skip the show

    std::string_view GetSprite() const { return GetSpriteForPackType(packType); }
    static std::string_view GetSpriteForPackType(CardLayout::PackType packType);
    /// That of a generic pack for names that no sprite has, but none for an empty one.
    static std::string_view GetSpriteForPackType(std::string_view packTypeAsString);
};
