// StarBarManager.h: bars that fill with the player's stars, friends or points in an event, and bring rewards on the way.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cards/CardLayoutPackSetup.h"
#include "cards/ThemeManager.h"
#include "core/UnixTime.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "engine/Map.h"
#include "player/CardStore.h"

class IDataFileProvider;

class StarBarManager
{
public:
    /// What fills the bar.
    enum class Usage : std::int32_t {
        Unknown = 0,
        Missions = 1, ///< the stars of a region
        Friends = 2,
        KillCount = 3, ///< from here on an event of that kind
        RaidBoss = 4,
        HiddenTarget = 5,
        PointsTarget = 6,
        WeaponDuplicate = 7, ///< copies of a weapon
        MissionsMap = 8      ///< the same stars, on the map
    };
    /// Where the rewards stand on the bar: at equal distances, perhaps on several pages, or by what they need.
    enum class LayoutType : std::int32_t { Uniform = 0, PagedUniform = 1, Proportional = 2 };

    /// How the card of a reward looks that is no card.
    struct MiniCardSetup {
        std::string icon;
        std::string value;
        std::string count;
    };

    struct RegionRewardInfo {
        REFLECTED(RegionRewardInfo)

        std::int32_t region = 0; ///< the bar that it belongs to: that of a region of the campaign, or a kind of event
        std::int32_t index = 0;  ///< by which the server knows it
        std::int32_t stars = 0;  ///< how far the bar must be
        std::string cardPack;    ///< how its pack looks, without "Cardpack_"; may be empty
        std::vector<std::string> rewards;
        TRANSIENT std::optional<MiniCardSetup> customMiniCardSetup;
        TRANSIENT bool showWidgetAsLevel = false;

        /// A generic pack if there is none of that look.
        CardLayoutPackSetup GetRewardPackSetup() const;
        bool HasRewardPack() const;
    };
    using Rewards = std::vector<RegionRewardInfo>;

    /// Requests the files.
    static void LoadData(IDataFileProvider& provider);
    /// For all bars that are filled alike.
    static void StoreRewards(Usage usage, std::vector<RegionRewardInfo> items);

    /// In the order in which they are reached. Null if there is no such bar.
    static const Rewards* GetForRegion(Usage usage, std::int32_t region);
    /// Whoever shows the bar of a weapon fills it.
    static inline Global<Rewards> weaponDuplicateRewards;

    /// The player's card in which the server notes what he has collected. Null if he has collected nothing.
    static SharedCard GetCollectionCard(Usage usage);
    static bool GetHasRewardBeenCollected(Usage usage, std::int32_t regionIndex, std::int32_t rewardIndex);
    static constexpr bool GetCanCollectRewards(Usage usage) { return usage != Usage::Unknown; }

    /// The event of that kind which is on now.
    struct ActiveEvent {
        DateTime date;
        std::string trackedCommoditySprite; ///< of what players collect; empty while nobody does
    };
    static inline Hook<std::optional<ActiveEvent>(Usage usage)> findActiveEvent{[](Usage) { return std::optional<ActiveEvent>(); }};

    // ---- What is shown. Those that are empty show nothing.

    static std::string_view GetInternalName(Usage usage); ///< for analytics
    static std::string GetCommodityAtlasSprite(Usage usage, ThemeManager::Theme theme);
    static std::string_view GetBragText(Usage usage); ///< the key of the text with which a reward is told to the cartel
    static LayoutType GetLayoutType(Usage usage);
    static std::string_view GetCriteriaPrefix(Usage usage) { return usage == Usage::WeaponDuplicate ? "+" : ""; }
    static bool GetCriteriaShowBorder(Usage usage) { return usage == Usage::WeaponDuplicate; }
};
