// NamesAndIcons.h: what things are called on all screens, and the sprites that stand for them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "cards/LeaderboardEventType.h"
#include "cards/ThemeManager.h"

enum class CardRarity : std::int32_t;
struct CardDefinition;
struct MetaCard;
enum class MetaCartelAccess : std::int32_t;
enum class MetaCartelRank : std::int32_t;
enum class WeaponStatID : std::int32_t;

// ---- Cards

std::string GetRarityText(CardRarity rarity);
/// For where a kind of card is meant, such as "Rare cards".
std::string GetRarityAsTypeText(CardRarity rarity);
/// Perks, squad members and weapons are called by their kind instead, and count as common. Empty without a card.
std::string GetRarityText(const MetaCard* card, CardRarity* cardRarity = nullptr);
/// Perks and squad members are called by their kind, and count as common. A weapon is called by its rarity.
std::string GetRarityText(const CardDefinition& definition, CardRarity* cardRarity = nullptr);

// ---- Commodities, by the friendly ids of their cards, such as "commodityCash"

struct CommodityLook {
    bool ensureGreyscale = false; ///< so that it can be coloured
    bool ensure3D = false;
    bool useLegacy = false;
    ThemeManager::Theme theme = ThemeManager::Theme::Unknown; ///< of the event to which it belongs, as the next one
    LeaderboardEventType eventType = LeaderboardEventType::Unknown;
};
std::string GetCommodityAtlasSprite(std::string_view commodityType, const CommodityLook& look = {});

/// "1,250" for "commodityCash:1250", with the icon in front if asked for. Empty for what is no amount.
std::string FormatCommodityAsText(std::string_view commodity, bool includeIcon);
/// For how many seconds a counter waits for what flies towards it.
float GetEffectCollectUpdateDelay(std::string_view commodity);

// ---- Weapons

/// By "pistol", "rifle" or "shotgun"; there is one for all others.
std::string_view GetWeaponTypeSprite(std::string_view type);
std::string GetWeaponTypeSpriteOutline(std::string_view type);
/// By types of parts, such as "barrel".
std::string GetWeaponPartSprite(std::string_view part);
std::string GetWeaponPartSpriteXL(std::string_view part);
/// The type of the part that changes the stat. Empty if none does.
std::string_view GetStatIDAsPartType(WeaponStatID statID);
WeaponStatID GetStatIDFromPartType(std::string_view partType);

// ---- Players

/// The last rank has a name of its own: -1 if none is the last.
std::string GetRankName(std::int32_t rankIndex, std::int32_t maxRank);
std::string GetCartelRankAsText(MetaCartelRank rank);
/// Empty if the rank has none.
std::string_view GetCartelRankAsSprite(MetaCartelRank rank);
/// The key of the text.
std::string_view GetCartelAccessibilityAsManagedText(MetaCartelAccess accessibility);

// Leagues have three levels each, and are numbered with them, from 1 on.

struct LeagueLevel {
    std::int64_t major = 0;  ///< the league, from 1 to 8; 0 for who is in none
    std::int64_t minor = -1; ///< the level, from 0 to 2. -1 if there is none, as in the last league
};
LeagueLevel DecomposeLeagueIndex(std::int64_t index);
struct LeagueIcons {
    std::string majorIcon;
    std::string minorIcon; ///< empty for no level
};
LeagueIcons GetLeagueIconsFromIndex(std::int64_t index);
