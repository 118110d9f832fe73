/*
 * Makes lists of CrownItem from a bit mask or from the player's cards, and the texts and sprite
 * names that show them. The mask and the crowns that are lacking go through ListCrowns, which
 * walks the numbers from 0 to 63; cards are walked in their own order, and only these bring an
 * expiry date. On both ways the sort index of the card definition decides in the end: a crown
 * without a definition is in no list.
 */
#include "cards/CrownData.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "engine/NumberText.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"

namespace
{

constexpr std::string_view prefix = "miscCrown_";
// One for each bit of the mask. With more, the shift in GetCrowns would reach the width of the
// mask, which is undefined.
constexpr std::int32_t crownCount = 64;

/// 0 if there is no such crown.
std::int32_t GetSortIndex(std::string_view friendlyID)
{
    const auto* definition = CardDefinitionManager::CardDefinition<MiscCardDefinition>(friendlyID);
    return definition ? definition->sortIndex : 0;
}

std::string GetFriendlyID(std::int32_t crown)
{
    return fmt::format("{}{}", prefix, crown);
}

/// All for which the function is true.
template<class Test>
std::vector<CrownItem> ListCrowns(Test isWanted)
{
    std::vector<CrownItem> crowns;
    for (std::int32_t crown = 0; crown < crownCount; ++crown)
        if (isWanted(crown))
            if (const std::int32_t sortIndex = GetSortIndex(GetFriendlyID(crown)); sortIndex != 0)
                crowns.push_back({.crownIndex = crown, .sortIndex = sortIndex});
    return crowns;
}

} // namespace

std::string CrownItem::GetSprite() const
{
    return fmt::format("MET_Icon_Crown_{}", crownIndex);
}

std::string CrownItem::GetDescription() const
{
    return UIPalette::Expand(TextManager::Msg(fmt::format("TX_PLAYERCROWN_{}_ToolTip", crownIndex)));
}

std::string CrownItem::GetExpiryDateAsText() const
{
    if (!expiryDate || !expiryDate->IsInTheFuture())
        return "";
    // Rounded up, so that a last fraction of a millisecond doesn't turn into 0.
    const std::string left = FormatTimeLong(std::chrono::ceil<std::chrono::milliseconds>(expiryDate->SpanToServer()));
    return UIPalette::Expand(TextManager::Msg("TX_PLAYERCROWN_ExpiresIn", {{"<VALUE>", left}}));
}

std::string CrownItem::GetFullText() const
{
    const std::string end = GetExpiryDateAsText();
    return end.empty() ? GetDescription() : GetDescription() + "\n\n" + end;
}

std::vector<CrownItem> GetCrowns(std::uint64_t mask)
{
    // The shift binds tighter than the "&": a mask of 5 gives the crowns 0 and 2.
    return ListCrowns([mask](std::int32_t crown) { return (mask >> crown & 1) != 0; });
}

std::vector<CrownItem> GetCrowns(const SharedCards& cards)
{
    std::vector<CrownItem> crowns;
    for (const SharedCard& card : cards) {
        // The order matters: timeStamps[0] may only be read once the list is known not to be
        // empty. A card without a time stamp is left out like one that has ended.
        if (!card->fID.starts_with(prefix) || card->timeStamps.empty() || !card->timeStamps[0].IsInTheFuture())
            continue;
        const auto crown = FromText<std::int32_t>(std::string_view(card->fID).substr(prefix.size()));
        const std::int32_t sortIndex = GetSortIndex(card->fID);
        if (crown && *crown >= 0 && *crown < crownCount && sortIndex != 0)
            crowns.push_back({.crownIndex = *crown, .sortIndex = sortIndex, .expiryDate = card->timeStamps[0]});
    }
    return crowns;
}

std::vector<CrownItem> GetOtherCrowns(const SharedCards& cards)
{
    return ListCrowns([&](std::int32_t crown) {
        // The end plays no part here: a crown that has ended, but whose card is still among these,
        // is in neither list.
        return std::ranges::none_of(cards, [id = GetFriendlyID(crown)](const SharedCard& card) { return card->fID == id; });
    });
}
