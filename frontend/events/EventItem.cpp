/*
 * Works out what an event is played with and how it reads on screen, from its type, theme,
 * category and the server's fields. The match comes from the override if one is named, else from
 * the schedule of the event's context. Texts are found by keys put together from localTextID or
 * the type, some with a general text to fall back on. Nothing here changes the event, but results
 * can differ between calls, as schedules, loaded texts and constants live elsewhere.
 */
#include "frontend/events/EventItem.h"

#include "core/EnumHelper.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/OverkillRules.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

// ---- Raid bosses

std::pair<float, float> EventItem::GetRaidBossChances(std::size_t first) const
{
    if (!GetHasBossChances())
        return {};
    // The six chances lie in pairs, so first must be 0, 2 or 4. With 2 it's the elements 2 and 3.
    // The size has been checked above, so both indexes exist.
    return {bossChances[first], bossChances[first + 1]};
}

// ---- What is played

std::string_view EventItem::GetMatchContext() const
{
    switch (type) {
    case LeaderboardEventType::KillCount:
        return ThemeManager::GetMatchContext_KillCount(theme);
    case LeaderboardEventType::RaidBoss:
        return ThemeManager::GetMatchContext_RaidBoss(theme);
    case LeaderboardEventType::Arena:
        return "ArenaShowcase";
    case LeaderboardEventType::PvP:
        return PVPMatchDefinition::context1v1;
    // Types without a schedule get an empty context, with which GetMatchDefinition still asks the
    // schedule manager.
    default:
        return {};
    }
}

std::shared_ptr<const MatchDefinition> EventItem::FindMatchOverride() const
{
    if (matchOverride.empty())
        return nullptr;
    if (type == LeaderboardEventType::KillCount || type == LeaderboardEventType::RaidBoss)
        return EventMissionManager::Instance()->EventMatchDefinition(matchOverride); // It may be in no schedule.
    return MatchScheduleManager::GetMatchDefinition(GetMatchContext(), matchOverride);
}

std::shared_ptr<const MatchDefinition> EventItem::GetMatchDefinition() const
{
    // An override that can't be found gives null. It doesn't fall back to the schedule, so callers
    // have to expect null even while a scheduled match is on.
    return matchOverride.empty() ? MatchScheduleManager::ScheduledMatch(GetMatchContext()) : FindMatchOverride();
}

std::vector<std::string> EventItem::Regions() const
{
    if (type != LeaderboardEventType::KillCount && type != LeaderboardEventType::RaidBoss)
        return {};
    // Those of all such events: what is on may change while the player is in one.
    std::vector<std::string> regions;
    // The search keeps each region once, in the order in which the definitions name them. For two
    // matches in A and one in B it's A, B.
    for (const EventMissionManager::Match& match : EventMissionManager::Instance()->EventMatchDefinitions())
        if (std::ranges::find(regions, match->missionRegion) == regions.end())
            regions.push_back(match->missionRegion);
    return regions;
}

// ---- Texts and sprites

std::string EventItem::GetText(std::string_view what) const
{
    return TextManager::Msg(fmt::format("TX_LBEVENT_{}_{}", localTextID, what));
}

std::string EventItem::GetResolvedType() const
{
    const std::string own = fmt::format("TX_LBEVENT_{}_Type", localTextID);
    // The event's own text goes before that of its type, so one event can be renamed without
    // touching others.
    if (TextManager::GetHasMessage(own))
        return TextManager::Msg(own);
    switch (type) {
    case LeaderboardEventType::ClanChest:
    case LeaderboardEventType::PointsTarget:
    case LeaderboardEventType::Arena:
    case LeaderboardEventType::PvP:
        return TextManager::Msg(fmt::format("TX_LBEVENT_Type_{}", EnumHelper::EnumName(type)));
    default:
        break;
    }
    static constexpr const char* solo = "TX_MAINMENU_Panel_Event_TitleSolo";
    // The solo title is used only if it has a text. Without one a personal event gets the general
    // title.
    const bool isSolo = cat == LeaderboardCategory::Personal && TextManager::GetHasMessage(solo);
    return TextManager::Msg(isSolo ? solo : "TX_MAINMENU_Panel_Event_Title");
}

std::string EventItem::GetResolvedLockedPrompt2() const
{
    const std::string key = fmt::format("TX_LBEVENT_{}_Locked2", localTextID);
    return TextManager::GetHasMessage(key) ? TextManager::Msg(key) : "";
}

std::string EventItem::GetLoadingInfo() const
{
    return TextManager::Msg(fmt::format("TX_EVENTMISSION_{}_LoadingInfo{}",
                                        type == LeaderboardEventType::RaidBoss ? "RAIDBOSS" : "KILLCOUNT", limitedPlay ? "LP" : ""));
}

std::string EventItem::GetRulesKey() const
{
    std::string name(EnumHelper::EnumName(type));
    // Raises ASCII letters alone and so doesn't depend on the locale. With the name "RaidBoss" and
    // limited play the key becomes "TX_EVENTMISSION_RAIDBOSS_RulesLP".
    std::ranges::transform(name, name.begin(),
                           [](char letter) { return letter >= 'a' && letter <= 'z' ? char(letter - 'a' + 'A') : letter; });
    return fmt::format("TX_EVENTMISSION_{}_Rules{}", name, limitedPlay ? "LP" : "");
}

EventItem::Rules EventItem::GetRules() const
{
    const std::string key = GetRulesKey();
    const std::string damage = FormatNumberAsPercentage(MetaConstsManager::metaConsts->raidBossMinRewardDamagePcnt);
    Rules rules{.title = TextManager::Msg(key + "_Title"), .body = TextManager::Msg(key + "_Body", {{"<VALUE>", damage}})};
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const bool isFought = type == LeaderboardEventType::RaidBoss || type == LeaderboardEventType::KillCount;
    // Without a card this asks whether the event has overkill at all, not how far the player is,
    // so the rules read the same for everyone.
    if (isFought && WorkOutOverkill(*this, nullptr, consts).exists)
        rules.body += "\n\n" + TextManager::Msg("TX_EVENTMISSION_Overkill_Rules",
                                                {{"<IMG>", fmt::format("<?{}>", GetTrackedCommodityAtlasSprite(true))},
                                                 {"<VALUE>", FormatNumber(consts.zombOverKillMultiplier)},
                                                 {"<TIME>", FormatTimeLong(std::chrono::seconds(GetOverkillLength(*this, consts)))}});
    return rules;
}

std::string EventItem::GetTrackedCommodityAtlasSprite(bool forOverkillUI) const
{
    // A sprite named by the event wins over type and theme, also in the overkill display.
    if (!commodityImage.empty())
        return commodityImage;
    if (type == LeaderboardEventType::RaidBoss)
        return forOverkillUI ? "MET_Commodity_Damage" : "MET_Commodity_BossPoints";
    return GetCommodityAtlasSprite(commodityFID, {.theme = theme});
}

std::string EventItem::GetBoardCommodity() const
{
    // For these two types the board gets the name of a sprite, for others the ID of the points.
    const bool hasPicture = type == LeaderboardEventType::HiddenTarget || type == LeaderboardEventType::PointsTarget;
    return hasPicture ? GetTrackedCommodityAtlasSprite(false) : commodityFID;
}

std::string EventItem::GetCategoryName() const
{
    switch (cat) {
    case LeaderboardCategory::Personal:
        return limitedPlay ? "_solo_lp" : "_solo";
    case LeaderboardCategory::Cartel:
        return limitedPlay ? "_clan_lp" : "_clan";
    default:
        return "";
    }
}

#include "frontend/events/EventItem.described.h"
