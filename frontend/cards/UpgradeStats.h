// UpgradeStats.h: what a perk or a squad member gives, and how that changes with the next rank, as rows for screens.
//
//     for (const UpgradeStatItem& item : GatherUpgradeStats(card, {.type = UpgradeStatsType::BuffsOnly}))
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "cards/StatDisplay.h"
#include "engine/Math.h"
#include "player/CardStore.h"

struct PerkCardDefinition;

struct UpgradeStatItem {
    std::string commodityType; ///< empty if it isn't about a commodity
    std::string name;
    std::string spriteName; ///< or the file of a material, which ends in "mat"
    Color spriteColour = Color::black;
    float value = 0;
    float deltaValue = 0; ///< what the next rank adds
    DisplayType displayType = DisplayType::Integer;
    bool isReward = false; ///< for reaching the next rank
    std::string toolTip;   ///< empty for none

    static UpgradeStatItem Create(const std::string& commodityType, std::int64_t value, std::int64_t deltaValue, bool isReward);
    /// Of "commodityCash:100". Nothing for other texts.
    static std::optional<UpgradeStatItem> Create(std::string_view commodity, bool isReward);
};

/// Rewards always come, too.
enum class UpgradeStatsType : std::int32_t { All = 0, BuffsOnly = 1, DetailsOnly = 2 };

struct UpgradeStatsChoice {
    UpgradeStatsType type = UpgradeStatsType::All;
    bool maxRank = false;         ///< as it is at its highest rank
    bool showUnlockStats = false; ///< as it is when it's unlocked, without changes
};
/// In the order in which they are shown. Other kinds of cards have none.
std::vector<UpgradeStatItem> GatherUpgradeStats(const SharedCard& card, const UpgradeStatsChoice& choice = {});

/// That of its first buff, or an arrow.
std::string GetBuffIcon(const PerkCardDefinition& perk);
