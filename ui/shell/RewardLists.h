// RewardLists.h: what the server rewards the player with, as screens list it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "server/Reply.h"

struct MetaCard;

/// From the last of all replies with rewards, whoever has asked for it. A task has those of its own: see Reply and Obtain.
RewardTable GetVeryRawRewardsTable(bool flattenToSingleChest);
/// Those of all chests.
std::vector<std::string> GetVeryRawRewardsList(const RewardTable& table);
/// All in one chest; empty if there are none.
RewardTable InOneChest(const RewardTable& table);

/// Whether the player should see that he gets the card. The server's constants leave some out; those that begin with one of the texts are
/// shown nevertheless, unless the constants insist.
bool ShouldShowCard(std::string_view friendlyID, const std::vector<std::string>& additionalFilterIn = {});
bool ShouldShowCard(const MetaCard* card, const std::vector<std::string>& additionalFilterIn = {});

// ---- What they hold. Packs of cards are rewards, too, whose amounts depend on chance.

/// For a ModalDialog_ToolTip.
struct RewardLines {
    std::vector<std::string> texts;
    std::vector<std::string> sprites; ///< of each text
};
/// A line for each commodity, and for the cards of each pack.
RewardLines BuildForRewards(const std::vector<std::string>& rewardList);

struct ExtractedRewards {
    struct Range {
        std::int64_t min = 0;
        std::int64_t max = 0;

        bool operator==(const Range&) const = default;
    };
    Map<std::string, Range> commodities; ///< by type, such as "commodityCash"
    std::int64_t cardCount = 0;          ///< that he gets in any case
    std::string cardPack;                ///< of the last pack; empty if there is none
};
ExtractedRewards ExtractRewards(const std::vector<std::string>& rewardList);
