/*
 * Turns ids, enum values and ranks into texts for the player or names of sprites. Most texts come
 * from a key, put together from a prefix and a name, that TextManager looks up; sprite names are
 * fixed or put together the same way, and aren't checked here for existence. The functions keep no
 * state. The overloads for an owned card and for a card's definition meet in one helper, which
 * also reports the rarity.
 */
#include "ui/shell/NamesAndIcons.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/NumberText.h"
#include "player/CardAmount.h"
#include "player/CardStore.h"
#include "player/MetaProfiles.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

// The key ends with the name that reflection gives for the value, so renaming an enumerator of
// CardRarity also changes which text is found. A value without an enumerator puts its number
// there: 42 with the prefix TX_RARITY_ asks for TX_RARITY_42.
std::string GetEnumeratorText(std::string_view prefix, CardRarity rarity)
{
    const auto value = static_cast<std::int64_t>(rarity);
    const reflect::Enumerator* found = reflect::TypeOf<CardRarity>()->FindEnumerator(value);
    return TextManager::Msg(fmt::format("{}{}", prefix, found ? std::string(found->name) : ToText(value)));
}

std::string GetRarityOrTypeText(std::string_view cardType, std::string_view friendlyID, CardRarity* cardRarity)
{
    // Stays as it is for perks and squad members, whose branches don't look up a rarity.
    CardRarity rarity = CardRarity::Common;
    std::string text;
    if (cardType == CardStore::PerkCardType)
        text = TextManager::Msg("TX_FULLSCREENCARD_Type_Perk");
    else if (cardType == CardStore::SquadCardType)
        text = TextManager::Msg("TX_FULLSCREENCARD_Type_Squad");
    else {
        rarity = CardDefinitionManager::GetRarity(friendlyID, CardRarity::Common);
        text = GetRarityText(rarity);
    }
    if (cardRarity)
        *cardRarity = rarity;
    return text;
}

// The order is the mapping in both directions: "ammo" stands for value 0 and "thermal" for 5. A
// new stat has to get the same place here as its value in the enum.
constexpr std::array<std::string_view, 6> partTypes{"ammo", "grip", "barrel", "sights", "magsize", "thermal"}; ///< by WeaponStatID

} // namespace

std::string GetRarityText(CardRarity rarity)
{
    return GetEnumeratorText("TX_RARITY_", rarity);
}

std::string GetRarityAsTypeText(CardRarity rarity)
{
    return GetEnumeratorText("TX_RARITYASTYPE_", rarity);
}

std::string GetRarityText(const MetaCard* card, CardRarity* cardRarity)
{
    // Set before anything else, as a missing card and a weapon both return without reaching the
    // helper that would set it.
    if (cardRarity)
        *cardRarity = CardRarity::Common;
    if (!card)
        return "";
    const std::string type = card->Type();
    return type == CardStore::WeaponCardType ? TextManager::Msg("TX_FULLSCREENCARD_Type_Weapon")
                                             : GetRarityOrTypeText(type, card->fID, cardRarity);
}

std::string GetRarityText(const CardDefinition& definition, CardRarity* cardRarity)
{
    return GetRarityOrTypeText(definition.cardType, definition.friendlyID, cardRarity);
}

std::string GetCommodityAtlasSprite(std::string_view commodityType, const CommodityLook& look)
{
    // Compares whole ids, not beginnings, so each variant, such as the one ending in T, has to be
    // listed.
    const auto isOne = [commodityType](auto... types) { return ((commodityType == types) || ...); };
    if (isOne("commodityWpnPts", "commodityWpnPtsT"))
        return "Icon_Points_Weapon";
    if (isOne("commodityPerkPts", "commodityPerkPtsT"))
        return "Icon_Points_Perk";
    if (isOne("commodityXP", "commodityXPTotal"))
        return look.useLegacy ? "Icon_Points_XP" : "MET_Commodity_XP";
    if (isOne("commodityTrophy", "commodityTrophyT", "commodityLTrophy"))
        return look.ensureGreyscale ? "Icon_Points_Trophy" : "MET_commodityTrophy";
    if (isOne("commodityArenaHero", "commodityArenaHeroT"))
        return look.ensureGreyscale ? "Icon_Points_ArenaHeroFlat" : "Icon_Points_ArenaHero";
    if (isOne("commodityClanPoints"))
        return look.ensureGreyscale ? "Icon_Points_ClanFlat" : "Icon_Points_Clan";
    if (isOne("commodityGearPts", "commodityGearPtsT"))
        return "Icon_Points_Gear";
    // Has to come before the plain test for commodityZombKills: in a raid boss event kills are
    // shown as boss points, and in other events they fall through to the medal of the theme.
    if (isOne("commodityRBPoints") || (isOne("commodityZombKills") && look.eventType == LeaderboardEventType::RaidBoss))
        return "MET_Commodity_BossPoints";
    if (isOne("commodityZombKills")) {
        const std::string_view medal = ThemeManager::GetAtlasSprite_Medal(look.theme);
        // A theme without a medal gets the general one.
        return std::string(medal.empty() ? "MET_Commodity_Kill_Medal" : medal);
    }
    if (isOne("commoditySupercharge"))
        return "HUD_CPU_Supercharge";
    if (isOne("commodityArmorPierce"))
        return "HUD_CPU_APBullet";
    if (isOne("commodityScanner"))
        return "HUD_CPU_Scanner";
    if (isOne("commoditySlowMo"))
        return look.ensure3D ? "MET_Icon_Slow_Mo_3D" : "HUD_CPU_SlowMo";
    // Other ids are part of their sprite's name: "commodityCash" gives "MET_commodityCash".
    return fmt::format("MET_{}", commodityType);
}

std::string FormatCommodityAsText(std::string_view commodity, bool includeIcon)
{
    const auto amount = CardAmount::Read(commodity);
    if (!amount)
        return "";
    const std::string number = FormatNumber(amount->count);
    // With the icon, "commodityCash:1250" becomes "<?MET_commodityCash> 1,250", where the tag
    // names the sprite.
    return includeIcon ? fmt::format("<?MET_{}> {}", amount->friendlyID, number) : number;
}

float GetEffectCollectUpdateDelay(std::string_view commodity)
{
    return commodity == "commodityCash" || commodity == "commodityHard" || commodity == "commodityXP" ? 100 : 0;
}

std::string_view GetWeaponTypeSprite(std::string_view type)
{
    if (type == "pistol")
        return "Icon_Points_Pistol";
    if (type == "rifle")
        return "Icon_Points_Rifle";
    return type == "shotgun" ? "Icon_Points_Shotgun" : "Icon_Points_Weapon";
}

std::string GetWeaponTypeSpriteOutline(std::string_view type)
{
    return fmt::format("MET_Icon_Weapon_{}_Line", type);
}

std::string GetWeaponPartSprite(std::string_view part)
{
    return fmt::format("MET_Icon_WeaponPart_{}", part);
}

std::string GetWeaponPartSpriteXL(std::string_view part)
{
    return fmt::format("XL_WeaponPart_{}", part);
}

std::string_view GetStatIDAsPartType(WeaponStatID statID)
{
    // As an unsigned number, a negative value becomes huge, so the one comparison below rejects
    // both ends.
    const auto index = static_cast<std::size_t>(statID);
    return index < partTypes.size() ? partTypes[index] : "";
}

WeaponStatID GetStatIDFromPartType(std::string_view partType)
{
    const auto found = std::ranges::find(partTypes, partType);
    // The distance from the start is the enum's value: "barrel" is at 2. An unknown type gives
    // None.
    return found == partTypes.end() ? WeaponStatID::None : static_cast<WeaponStatID>(found - partTypes.begin());
}

std::string GetRankName(std::int32_t rankIndex, std::int32_t maxRank)
{
    // With a maxRank of 10, rank 10 reads RANKNAME_MAX and rank 9 RANKNAME_9. With -1, rank 10
    // reads RANKNAME_10.
    return TextManager::Msg(maxRank != -1 && rankIndex == maxRank ? "RANKNAME_MAX" : fmt::format("RANKNAME_{}", rankIndex));
}

std::string GetCartelRankAsText(MetaCartelRank rank)
{
    // Unknown is caught before the lookup so that its own name can't get into the key. It and
    // values without an enumerator both read as "New".
    const auto* found =
        rank == MetaCartelRank::Unknown ? nullptr : reflect::TypeOf<MetaCartelRank>()->FindEnumerator(static_cast<std::int64_t>(rank));
    return TextManager::Msg(fmt::format("TX_CARTEL_Stature_{}", found ? found->name : "New"));
}

std::string_view GetCartelRankAsSprite(MetaCartelRank rank)
{
    switch (rank) {
    case MetaCartelRank::Leader:
        return "Icon_Clan_Leader";
    case MetaCartelRank::CoLeader:
        return "Icon_Clan_CoLeader";
    case MetaCartelRank::Elder:
        return "Icon_Clan_Elder";
    case MetaCartelRank::Member:
        return "Icon_Clan_Member";
    case MetaCartelRank::Banished:
        return "Icon_Clan_Banished";
    default:
        return "";
    }
}

std::string_view GetCartelAccessibilityAsManagedText(MetaCartelAccess accessibility)
{
    // Any value but InviteOnly reads as open to anyone.
    return accessibility == MetaCartelAccess::InviteOnly ? "TX_CARTEL_Type_InviteOnly" : "TX_CARTEL_Type_AnyoneCanJoin";
}

LeagueLevel DecomposeLeagueIndex(std::int64_t index)
{
    constexpr std::int64_t levels = 3, lastLeague = 8;
    if (index <= 0)
        return {};
    // Taking off 1 first makes the groups of three start at 1: index 5 gives 4 / 3 + 1 = league 2
    // and level 4 % 3 = 1. Index 21 is the last with a level, league 7 and level 2; from 22 on it
    // is league 8 without one.
    const std::int64_t league = (index - 1) / levels + 1;
    return league < lastLeague ? LeagueLevel{league, (index - 1) % levels} : LeagueLevel{lastLeague};
}

LeagueIcons GetLeagueIconsFromIndex(std::int64_t index)
{
    const auto [league, level] = DecomposeLeagueIndex(index);
    // The sprites count levels the other way round, so level 0 gets LVL3 and level 2 gets LVL1.
    // Index 4 gives "LeagueLarge_2" with "LeagueLarge_LVL3", and index 0 gives "LeagueLarge_0"
    // with no level.
    return {fmt::format("LeagueLarge_{}", league), level < 0 ? "" : fmt::format("LeagueLarge_LVL{}", 3 - level)};
}
