/*
 * Holds the player's cards by internal ID and records what was added, modified and removed since
 * the last snapshot. Cards are shared and constant: a change puts a new object in the place of the
 * old one, so whoever holds the old one still sees its old state. Lookups other than by internal
 * ID go through an index that is built when first needed and dropped by every change. Upgrades
 * that are due take effect when CheckUpgradeCards is called.
 */
#include "server/CardStore.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponPartCardDefinition.h"
#include "server/ServerClock.h"

namespace
{

// Cards returns a reference, so a type without cards needs a list that outlives the call.
const SharedCards noCards;

/// As the server does it, too, when the time of the upgrade is over.
MetaCard Upgrade(MetaCard card)
{
    // Cleared even for a card without a definition, which would otherwise be due again at every
    // check.
    card.levelUpTime.reset();
    const CardDefinition* definition = CardDefinitionManager::CardDefinition(card.fID);
    if (!definition)
        return card;
    if (const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(card.fID)) {
        ++card.value;
        const auto* next = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(part->levelUpID);
        // The value counts the steps taken since the part's own level. From level 3 with the next
        // part at level 5, the first upgrade only raises the value to 1; the second makes it 2,
        // and as 3 + 2 reaches 5 the card becomes the next part with value 0.
        if (next && part->level + card.value >= next->level) {
            card.fID = next->friendlyID;
            card.value = 0;
        }
    } else if (!definition->levelUpID.empty()) {
        card.fID = definition->levelUpID;
    }
    card.rewards.insert(card.rewards.end(), definition->levelUpReward.begin(), definition->levelUpReward.end());
    return card;
}

} // namespace

// The reference, and those that GetCards and Cards hand out from it, hold only until the cards
// next change.
const CardStore::Index& CardStore::GetIndex() const
{
    if (index)
        return *index;
    index.emplace();
    index->cards.reserve(cards.size());
    index->byFriendlyID.reserve(cards.size());
    for (const auto& [id, card] : cards) {
        index->cards.push_back(card);
        // Of several cards with the same friendly ID the first in the order of the map is kept.
        // GetFriendlyCards finds them all.
        index->byFriendlyID.try_emplace(card->fID, card);
        index->byType[card->Type()].push_back(card);
    }
    return *index;
}

SharedCard CardStore::FindCard(std::string_view friendlyID) const
{
    const auto& byFriendlyID = GetIndex().byFriendlyID;
    const auto card = byFriendlyID.find(friendlyID);
    return card == byFriendlyID.end() ? nullptr : card->second;
}

SharedCard CardStore::FindCard(const MetaID& internalID) const
{
    const SharedCard* card = cards.TryGet(internalID);
    return card ? *card : nullptr;
}

SharedCard CardStore::CardByFriendlyID(std::string_view type, std::string_view friendlyID) const
{
    SharedCard card = FindCard(friendlyID);
    return card && card->Type() == type ? card : nullptr;
}

SharedCard CardStore::Card(std::string_view type, const MetaID& internalID) const
{
    SharedCard card = FindCard(internalID);
    return card && card->Type() == type ? card : nullptr;
}

const SharedCards& CardStore::GetCards() const
{
    return GetIndex().cards;
}

const SharedCards& CardStore::Cards(std::string_view type) const
{
    const auto& byType = GetIndex().byType;
    const auto found = byType.find(std::string(type));
    return found == byType.end() ? noCards : found->second;
}

SharedCards CardStore::Cards(const std::vector<MetaID>& internalIDs) const
{
    // Follows the order of the given IDs. Unknown ones are left out, so the result can be shorter
    // than the list.
    SharedCards found;
    for (const MetaID& id : internalIDs)
        if (SharedCard card = FindCard(id))
            found.push_back(std::move(card));
    return found;
}

SharedCards CardStore::GetFriendlyCards(std::string_view friendlyID) const
{
    SharedCards found;
    std::ranges::copy_if(GetCards(), std::back_inserter(found), [&](const SharedCard& card) { return card->fID == friendlyID; });
    return found;
}

SharedCard CardStore::FindUpgradeCard(std::string_view wantFID, const SharedCards& notIn) const
{
    const std::string_view friendlyID = TrimFriendly(wantFID);
    const auto card = std::ranges::find_if(GetCards(), [&](const SharedCard& each) {
        // Cards are told apart by internal ID, so another card with the same friendly ID still
        // qualifies when one of them is excluded.
        return each->fID == friendlyID && std::ranges::find(notIn, each->iID, &MetaCard::iID) == notIn.end();
    });
    return card == GetCards().end() ? nullptr : *card;
}

void CardStore::AddCard(MetaCard newCard)
{
    const auto card = std::make_shared<const MetaCard>(std::move(newCard));
    const auto [place, isNew] = cards.try_emplace(card->iID, card);
    // try_emplace leaves an existing entry alone, so the new card has to be put there explicitly.
    place->second = card;
    (isNew ? newCards : modifiedCards).push_back(card);
    NoteUpgrade(*card);
    index.reset();
}

void CardStore::RemoveCard(const MetaID& internalID)
{
    const auto card = cards.find(internalID);
    if (card == cards.end())
        return;
    deletedCards.push_back(card->second);
    cards.erase(card);
    index.reset();
}

void CardStore::Clear()
{
    *this = CardStore();
}

// Keeps the earliest upgrade time of all cards noted, so that a check before that time needs no
// look at the cards.
void CardStore::NoteUpgrade(const MetaCard& card)
{
    if (card.ValidTimeTillUpgrade())
        nextUpgrade = std::min(nextUpgrade.value_or(*card.levelUpTime), *card.levelUpTime);
}

int CardStore::CheckUpgradeCards()
{
    if (!nextUpgrade || nextUpgrade->IsInTheFuture())
        return 0;
    // Must be forgotten before the loop: NoteUpgrade only ever moves the time forward to an
    // earlier one, and the past time would stay. The loop then finds the next one anew. If the
    // time came from a card that has since been removed, the loop may upgrade nothing and merely
    // corrects it.
    nextUpgrade.reset();
    int count = 0;
    for (auto& [id, card] : cards) {
        if (card->ValidTimeTillUpgrade() && card->levelUpTime->IsInThePast()) {
            card = std::make_shared<const MetaCard>(Upgrade(*card));
            ++count;
        }
        // Sees the upgraded card, whose time is cleared, so only upgrades still to come are noted.
        NoteUpgrade(*card);
    }
    if (count > 0)
        index.reset();
    return count;
}

void CardStore::SnapshotCards()
{
    // Copying the pointers is enough to keep the old values, since a stored card is replaced and
    // not altered.
    oldCards = GetCards();
    newCards.clear();
    modifiedCards.clear();
    deletedCards.clear();
}

SharedCards CardStore::DeltaCards() const
{
    std::unordered_map<std::string_view, std::int64_t> oldValues;
    for (const SharedCard& card : oldCards)
        oldValues[card->iID.Text()] = card->value;

    SharedCards deltas;
    for (const SharedCard& card : modifiedCards) {
        const auto oldValue = oldValues.find(card->iID.Text());
        // A card that was added after the snapshot and then modified has no old value to compare
        // with.
        if (oldValue == oldValues.end())
            continue;
        MetaCard delta = *card;
        // The copy carries the difference in place of the value: 50 at the snapshot and 80 now
        // give 30, and a loss gives a negative number.
        delta.value -= oldValue->second;
        deltas.push_back(std::make_shared<const MetaCard>(std::move(delta)));
    }
    return deltas;
}
