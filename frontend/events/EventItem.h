// EventItem.h: an event, in which players compete for a few days.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "cards/LeaderboardCategory.h"
#include "cards/LeaderboardEventType.h"
#include "cards/ThemeManager.h"
#include "server/ServerTime.h"

class LeaderboardEntries;
struct MatchDefinition;

/// It never changes. Others hold it as a LiveEvent, also after the next boot has brought new ones.
struct EventItem {
    REFLECTED(EventItem)

    KNOWN_AS("LeaderboardManager+EventItem+ActiveState")
    enum class ActiveState : std::int32_t { Unknown = 0, Future = 1, Preview = 2, Live = 3, Finished = 4, Past = 5 };
    /// An ActiveState in more detail: VIPs may begin earlier.
    KNOWN_AS("LeaderboardManager+EventItem+ActiveStateExt")
    enum class ActiveStateExt : std::int32_t {
        Unknown = 0,
        Future = 1,
        Preview_ToVIP = 2,
        Preview_ToAll = 3,
        Live = 4,
        Live_VIPOnly = 5,  ///< to its end
        Live_AccessIn = 6, ///< for others it begins soon
        Finished = 7,      ///< its results still show
        Past = 8
    };

    // ---- What it is

    KEY("Code") std::string code;       ///< also of its leaderboard
    KEY("Type") std::string fullTypeID; ///< such as "ZombieRaidBoss"
    TRANSIENT LeaderboardEventType type = LeaderboardEventType::Unknown;
    TRANSIENT ThemeManager::Theme theme = ThemeManager::Theme::Unknown;
    TRANSIENT LeaderboardCategory cat = LeaderboardCategory::Unknown;
    KEY("Showcase") bool showcase = false; ///< one of arena or matches that stands on its own, and needs no cartel
    std::int32_t pinIndex = 0;             ///< its place on the map: 0, -1 and so on

    // ---- When it is

    TRANSIENT ServerTime date; ///< when it begins; before that it's announced
    KEY("PreviewDays") std::int32_t previewDays = 0;
    KEY("Days") std::int32_t durationDays = 0;
    KEY("Hours") std::int32_t durationHours = 0;                           ///< on top of the days
    KEY("hoursShowcaseVIPOnly") std::int32_t durationHoursShowcaseVIP = 0; ///< for so many, at first, only VIPs may play

    // ---- How it's played

    KEY("FID") std::string commodityFID; ///< the points that it counts
    KEY("FIDStarBar") std::string commodityStarBarFID;
    KEY("ClanHop") bool clanHop = false; ///< also for who has joined his cartel since it began
    bool limitedPlay = false;            ///< only so many times in a while
    bool noSlowMo = false;
    bool vipOnlyLeaderboard = false;
    std::string pointBoosterGear;               ///< the higher the level of this card, the more points
    std::string hiddenTargetID;                 ///< what is hidden in its missions
    std::vector<std::string> missions;          ///< these
    bool payUnlockRB = false;                   ///< bosses that the player hasn't found can be bought
    std::vector<std::string> bosses;            ///< codes of raid bosses
    std::vector<float> bossChances;             ///< three pairs, see GetRaidBossChances_Campaign
    std::string matchOverride;                  ///< the match that is played, in place of the scheduled one
    KEY("RewardTable") std::string rewardTable; ///< its name

    // ---- How it's shown

    std::string localTextID; ///< its texts have keys such as "TX_LBEVENT_Market_Name"
    std::string backgroundImage;
    std::string commodityImage; ///< the sprite of its points, if its theme's isn't the right one
    std::string sidePanelImage;
    std::vector<std::string> difficultyImages;
    std::vector<std::string> toastSetup;           ///< of its panel on the map: "bg:3A5F2B", "fg:FFFFFF", "icon:Event"
    std::vector<std::string> cartelViewUIOverride; ///< "none", or points, text key and sprite

    /// Null if it wasn't made from the server's list.
    TRANSIENT std::shared_ptr<LeaderboardEntries> leaderboard;

    // ---- When. GetPhase tells how far it is

    ServerTime::Span GetDuration() const { return std::chrono::days(durationDays) + std::chrono::hours(durationHours); }
    ServerTime GetEnd() const { return ServerTime(date.Time() + GetDuration()); }

    // ---- Types as a set: the bit of each type is that of its number

    static constexpr std::int64_t GetTypeAsBitMask(LeaderboardEventType type) { return std::int64_t(1) << static_cast<int>(type); }
    bool GetHasTypeInBitMask(std::int64_t bitMask) const { return bitMask & GetTypeAsBitMask(type); }

    // ---- Raid bosses. Both are 0 if it names no chances

    bool GetHasBossChances() const { return bossChances.size() == 6; }
    std::pair<float, float> GetRaidBossChances_Campaign() const { return GetRaidBossChances(0); }
    std::pair<float, float> GetRaidBossChances_Arena() const { return GetRaidBossChances(2); }
    std::pair<float, float> GetRaidBossChances_PvP() const { return GetRaidBossChances(4); }

    // ---- What is played

    /// The schedule that its matches come from, see MatchScheduleManager. Empty if it has none.
    std::string_view GetMatchContext() const;
    /// That which is on now, or which it has in place of the schedule's. Null if there is none.
    std::shared_ptr<const MatchDefinition> GetMatchDefinition() const;
    /// The one that it has in place of the schedule's. Null if there is none, or if it's of another kind.
    template<class Match>
    std::shared_ptr<const Match> GetMatchOverride() const
    {
        return std::dynamic_pointer_cast<const Match>(FindMatchOverride());
    }
    /// In which it is played, if it has missions of its own. Each once.
    std::vector<std::string> Regions() const;

    // ---- Texts, in the player's language, and sprites

    std::string GetResolvedName() const { return GetText("Name"); }
    std::string GetResolvedInfo() const { return GetText("Info"); }
    std::string GetResolvedType() const;
    std::string GetResolvedLockedPrompt() const { return GetText("Locked"); }
    /// Empty if there is no more to say.
    std::string GetResolvedLockedPrompt2() const;
    std::string GetResolvedTrackedCommodity() const { return GetText("TrackedCommodity"); }
    std::string GetResolvedTrackedCommodityTip() const { return GetText("TrackedCommodityTip"); }
    /// While its mission loads.
    std::string GetLoadingInfo() const;
    struct Rules {
        std::string title;
        std::string body;
    };
    Rules GetRules() const;
    /// With "_Title" or "_Body" it's that of a text.
    std::string GetRulesKey() const;
    std::string GetTrackedCommodityAtlasSprite(bool forOverkillUI) const;
    /// As the rows of boards want it: see XUIPanelLeaderboardEntryItem::Place.
    std::string GetBoardCommodity() const;
    /// For analytics: "_solo", "_clan_lp".
    std::string GetCategoryName() const;

private:
    std::pair<float, float> GetRaidBossChances(std::size_t first) const;
    std::shared_ptr<const MatchDefinition> FindMatchOverride() const;
    std::string GetText(std::string_view what) const;
};
using LiveEvent = std::shared_ptr<const EventItem>;
