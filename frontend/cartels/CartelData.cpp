/*
 * Answers questions about a cartel by searching its lists from the front on each call. A member
 * that is returned lies within the list, so the pointer is good only as long as the CartelData
 * lives.
 */
#include "frontend/cartels/CartelData.h"

#include "frontend/cartels/CartelHelpers.h"
#include "player/ProfileManager.h"

const MetaCartelMember* CartelData::FindMember(const MetaID& player) const
{
    const auto found = std::ranges::find(members, player, &MetaCartelMember::profileID);
    return found == members.end() ? nullptr : &*found;
}

const MetaCartelMember* CartelData::GetPlayer() const
{
    const MetaID& player = ProfileManager::Instance()->GetAnalID();
    // Without this check an invalid id could match a member whose id is invalid, too.
    return player.Valid() ? FindMember(player) : nullptr;
}

std::int64_t CartelData::GetOnlineCount() const
{
    return std::ranges::count_if(members, &CartelHelpers::GetIsOnline);
}

SharedCard CartelData::FindCard(std::string_view friendlyID) const
{
    const auto found = std::ranges::find(cards, friendlyID, [](const SharedCard& card) { return std::string_view(card->fID); });
    return found == cards.end() ? nullptr : *found;
}

ServerTime::Span CartelData::GetMiscCardTimeSpan(std::string_view cardID) const
{
    // Starting from zero, cards that have run out don't count: of 2 hours and -1 hour the result
    // is 2 hours. Cards without time stamps are passed over, and of the others the first stamp
    // decides.
    auto longest = ServerTime::Span::zero();
    for (const SharedCard& card : cards)
        if (card->fID == cardID && !card->timeStamps.empty())
            longest = std::max(longest, card->timeStamps.front().SpanToServer());
    return longest;
}
