// CrownData.h: crowns, which players wear for a while beside their names. Each is a misc card "miscCrown_7", whose first time stamp is its
// end.
//
//     for (const CrownItem& crown : GetCrowns(ProfileManager::Instance()->MiscCards()))
//         image.SetAtlasSprite(crown.GetSprite());
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/CardStore.h"

struct CrownItem {
    std::int32_t crownIndex = 0;               ///< from 0 to 63
    std::int32_t sortIndex = 0;                ///< for lists that order crowns themselves
    std::optional<ServerTime> expiryDate = {}; ///< nothing for those of other players, and for crowns that the player lacks

    std::string GetSprite() const;
    std::string GetDescription() const;
    /// How long he still has it. Empty if that isn't known, or it has ended.
    std::string GetExpiryDateAsText() const;
    /// Both, with a line between them.
    std::string GetFullText() const;

    bool operator==(const CrownItem&) const = default;
};

// Only crowns that the card definitions list, which are those with a sort index.

/// Those of another player, whose records have a bit for each, as ProfileManager::GetCrownMask makes it.
std::vector<CrownItem> GetCrowns(std::uint64_t mask);
/// Those among the cards that haven't ended, in the order of the cards.
std::vector<CrownItem> GetCrowns(const SharedCards& cards);
/// Those that none of the cards is.
std::vector<CrownItem> GetOtherCrowns(const SharedCards& cards);
