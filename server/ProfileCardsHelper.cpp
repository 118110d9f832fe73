/*
 * Copies the player's id and card list from ProfileManager, then answers lookups from that copy.
 * FetchProfileCards has to run first, and again to see a later list; until then the lookups find
 * nothing.
 */
#include "server/ProfileCardsHelper.h"

#include "cards/CardDefinitionManager.h"
#include "server/ProfileManager.h"

namespace
{

// A linear search for the first card whose given field equals the value. It dereferences each
// element, so the list must hold no null.
template<class Value>
SharedCard FindBy(Value MetaCard::* field, const auto& value, const SharedCards& cards)
{
    const auto card = std::ranges::find_if(cards, [&](const SharedCard& each) { return (*each).*field == value; });
    return card == cards.end() ? nullptr : *card;
}

} // namespace

void ProfileCardsHelper::FetchProfileCards()
{
    const ProfileManager& player = *ProfileManager::Instance();
    profileUID = player.GetUID();
    profileCards = player.GetCards();
}

SharedCard ProfileCardsHelper::GetCard(std::string_view name) const
{
    return FindBy(&MetaCard::fID, name, profileCards);
}

std::int64_t ProfileCardsHelper::GetCardValue(std::string_view name) const
{
    const SharedCard card = GetCard(name);
    return card ? card->value : 0;
}

SharedCards ProfileCardsHelper::GetCardsOfType(std::string_view type) const
{
    SharedCards found;
    std::ranges::copy_if(profileCards, std::back_inserter(found), [&](const SharedCard& card) { return card->Type() == type; });
    return found;
}

SharedCards ProfileCardsHelper::ExtractAssignedIIDs(const SharedCard& card, const SharedCards& cards, bool includeEmpty)
{
    SharedCards assigned;
    if (!card)
        return assigned;
    for (const MetaID& id : card->assignedIIDs) {
        SharedCard found = FindBy(&MetaCard::iID, id, cards);
        if (found && !CardDefinitionManager::CardDefinition(found->fID))
            found = nullptr;
        // For the ids A, B and C, of which B isn't found, the result is A, null, C with
        // includeEmpty and A, C without.
        if (found || includeEmpty)
            assigned.push_back(std::move(found));
    }
    return assigned;
}
