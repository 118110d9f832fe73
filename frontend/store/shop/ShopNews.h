// ShopNews.h: what is new in the shop, for its badges.
#pragma once

#include "engine/Map.h"
#include "ui/framework/element/UINotifyCounts.h"
#include "ui/shell/ShopServices.h"

/// An offer, or a pack, that comes and goes by itself.
struct ShopItem {
    std::string id;
    std::int64_t tokens = 0; ///< how often the player can pay it by tokens that nothing else takes
};
/// Those that he hasn't seen, and each purchase for which he has the tokens.
std::int64_t CountNews(const std::vector<ShopItem>& items, const Set<std::string>& seen);

/// Looks at the shop at most once a second, and only while somebody asks. A pack whose turn begins shows within a minute.
class ShopNews
{
public:
    /// Behind the tab of that page.
    static UINotifyCounts Get(StoreType store);
    static UINotifyCounts GetTotal();
    /// The player sees all that is on that page now.
    static void MarkAsSeen(StoreType store);
    /// Whether lessons let him see packs.
    static bool ArePacksKnown();

    /// Something has changed.
    static void Recount();
    /// Another number after each Recount.
    static int GetVersion();
};
