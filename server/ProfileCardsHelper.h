// ProfileCardsHelper.h: the player's cards as they were when a screen was filled.
#pragma once

#include "server/CardStore.h"

class ProfileCardsHelper
{
public:
    void FetchProfileCards();

    const MetaID& ProfileUID() const { return profileUID; } ///< whose they are
    const SharedCards& Cards() const { return profileCards; }
    /// The first of that friendly id, or null.
    SharedCard GetCard(std::string_view name) const;
    std::int64_t GetCardValue(std::string_view name) const;
    SharedCards GetCardsOfType(std::string_view type) const;

    /// The cards that belong to this one, such as a character's gear, as far as they are in the list and have a definition. With
    /// includeEmpty there is a null for each of the others, so that all keep their places. The card may be null.
    static SharedCards ExtractAssignedIIDs(const SharedCard& card, const SharedCards& cards, bool includeEmpty);

private:
    MetaID profileUID;
    SharedCards profileCards;
};
