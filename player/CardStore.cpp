/*
 * Keeps the cards in a map by instance id, with an index beside it for lookups by friendly id and
 * by kind. Add, RemoveCard and CheckUpgradeCards change the map, bring the index along if there is
 * one, and the version grows. Add and RemoveCard also note what they did in the lists of changes,
 * which SnapshotCards empties and DeltaCards compares with the cards of that moment. Cards are
 * shared and constant, so a change puts a new object in the old one's place.
 */
#include "player/CardStore.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardUpgrade.h"
#include "server/ServerClock.h"

namespace
{

// Cards(type) returns a reference, so a kind without cards needs an empty list that outlives the
// call.
const SharedCards noCards;

/// From so many changes at once on, making the index anew is quicker.
constexpr std::size_t manyChanges = 100;

// try_emplace leaves an entry that is there, so the first card of a friendly id stays the one that
// is found. The key is a view into that card's text, which the pointer stored with it keeps alive.
template<class Index>
void AddTo(Index& index, const SharedCard& card)
{
    index.cards.push_back(card);
    index.byFriendlyID.try_emplace(card->fID, card);
    index.byType[card->Type()].push_back(card);
}

/// In all lists of the index. Both cards have the same friendly id, and so are of the same kind.
template<class Index>
void ReplaceIn(Index& index, const SharedCard& old, const SharedCard& card)
{
    std::ranges::replace(index.cards, old, card);
    for (auto& [type, list] : index.byType)
        std::ranges::replace(list, old, card);
    // If another card of that friendly id is the listed one, it stays. Otherwise the entry is made
    // anew, as a new value under the old key would leave a view into a card that may be gone.
    if (index.byFriendlyID.at(old->fID) == old) {
        index.byFriendlyID.erase(old->fID); // The key is a part of the card.
        index.byFriendlyID.try_emplace(card->fID, card);
    }
}

template<class Index>
void RemoveFrom(Index& index, const SharedCard& card)
{
    std::erase(index.cards, card);
    for (auto& [type, list] : index.byType)
        std::erase(list, card);
    if (index.byFriendlyID.at(card->fID) == card) {
        index.byFriendlyID.erase(card->fID);
        // The next card of the same friendly id takes over: of A1 and A2, A2 is found once A1 is
        // removed. The card itself is already out of the list, so it can't be found again.
        if (const auto next = std::ranges::find(index.cards, card->fID, &MetaCard::fID); next != index.cards.end())
            index.byFriendlyID.try_emplace((*next)->fID, *next);
    }
}

/// Gives the old card's place to the new one, also in the index, if there is one.
template<class Index>
void Replace(std::optional<Index>& index, SharedCard& place, const SharedCard& card)
{
    // With another friendly id the card may be of another kind and needs another key, so the index
    // is dropped and made anew when next needed.
    if (index && card->fID == place->fID)
        ReplaceIn(*index, place, card);
    else
        index.reset();
    // This has to come last: the index is searched for the old card, and place is the reference by
    // which it is known.
    place = card;
}

} // namespace

const CardStore::Index& CardStore::GetIndex() const
{
    // The index remembers the address of the catalogue it was made with. When another one is in
    // use, the kinds may differ, and the index is made anew.
    const CardCatalogue* catalogue = &CardDefinitionManager::GetCatalogue(); // It tells the kinds.
    if (index && index->catalogue == catalogue)
        return *index;
    index.emplace().catalogue = catalogue;
    index->cards.reserve(cards.size());
    for (const auto& [id, card] : cards)
        AddTo(*index, card);
    return *index;
}

SharedCard CardStore::FindCard(std::string_view friendlyID) const
{
    const SharedCard* card = GetIndex().byFriendlyID.TryGet(friendlyID);
    return card ? *card : nullptr;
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
    const SharedCards* found = GetIndex().byType.TryGet(type);
    return found ? *found : noCards;
}

// Unknown ids are skipped, so the result can be shorter than the list of ids, and positions
// needn't match. An id given twice brings its card twice.
SharedCards CardStore::Cards(const std::vector<MetaID>& internalIDs) const
{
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

// The list is compared by instance id and not by pointer, so a card that has been replaced since
// still counts as being in it.
SharedCard CardStore::FindUpgradeCard(std::string_view wantFID, const SharedCards& notIn) const
{
    const std::string_view friendlyID = TrimFriendly(wantFID);
    const auto card = std::ranges::find_if(GetCards(), [&](const SharedCard& each) {
        return each->fID == friendlyID && std::ranges::find(notIn, each->iID, &MetaCard::iID) == notIn.end();
    });
    return card == GetCards().end() ? nullptr : *card;
}

void CardStore::AddCards(std::vector<MetaCard> added)
{
    // Dropped before the loop, so that Add finds no index to keep up: 99 cards are put in one by
    // one, 100 lead to a new index.
    if (added.size() >= manyChanges)
        index.reset();
    for (MetaCard& card : added)
        Add(std::move(card));
    FinishChange();
}

void CardStore::AddCard(MetaCard card)
{
    Add(std::move(card));
    FinishChange();
}

void CardStore::Add(MetaCard newCard)
{
    const auto card = std::make_shared<const MetaCard>(std::move(newCard));
    // If the id is there, try_emplace changes nothing and place still holds the old card, which
    // Replace needs to find it in the index.
    const auto [place, isNew] = cards.try_emplace(card->iID, card);
    if (!isNew)
        Replace(index, place->second, card);
    else if (index)
        AddTo(*index, card);
    (isNew ? newCards : modifiedCards).push_back(card);
    NoteUpgrade(*card);
}

void CardStore::RemoveCard(const MetaID& internalID)
{
    const auto card = cards.find(internalID);
    if (card != cards.end()) {
        deletedCards.push_back(card->second);
        // The index goes first, while the map still holds the card that it is searched for.
        if (index)
            RemoveFrom(*index, card->second);
        cards.erase(card);
    }
    FinishChange();
}

void CardStore::FinishChange()
{
    ++version;
}

void CardStore::Clear()
{
    // The assignment below sets the version to 0. Counting from there again could reach a number
    // that others already remember for different cards.
    const std::int32_t last = version;
    *this = CardStore();
    version = last;
}

// Keeps the earliest end: after 12:00, a card that ends at 11:00 moves it to 11:00, and one at
// 13:00 changes nothing.
void CardStore::NoteUpgrade(const MetaCard& card)
{
    if (card.ValidTimeTillUpgrade())
        nextUpgrade = std::min(nextUpgrade.value_or(*card.levelUpTime), *card.levelUpTime);
}

void CardStore::CheckUpgradeCards()
{
    if (!nextUpgrade || nextUpgrade->IsInTheFuture())
        return;
    // Found anew from the cards below, since NoteUpgrade can only move it to an earlier time.
    nextUpgrade.reset();
    for (auto& [id, card] : cards) {
        if (card->ValidTimeTillUpgrade() && card->levelUpTime->IsInThePast()) {
            MetaCard upgraded = *card;
            EndUpgrade(upgraded, CardDefinitionManager::CardDefinition(card->fID));
            Replace(index, card, std::make_shared<const MetaCard>(std::move(upgraded)));
            FinishChange();
        }
        // card is a reference into the map, so this sees the upgraded card if it was replaced just
        // now.
        NoteUpgrade(*card);
    }
}

void CardStore::SnapshotCards()
{
    oldCards = GetCards();
    newCards.clear();
    modifiedCards.clear();
    deletedCards.clear();
}

SharedCards CardStore::DeltaCards() const
{
    Map<std::string_view, std::int64_t> oldValues;
    for (const SharedCard& card : oldCards)
        oldValues[card->iID.Text()] = card->value;

    // The difference is always to the snapshot: a card with 100 there that became 120 and then 150
    // gives two entries, 20 and 50, so they mustn't be added up.
    SharedCards deltas;
    for (const SharedCard& card : modifiedCards) {
        if (const std::int64_t* oldValue = oldValues.TryGet(card->iID.Text())) {
            MetaCard delta = *card;
            delta.value -= *oldValue;
            deltas.push_back(std::make_shared<const MetaCard>(std::move(delta)));
        }
    }
    return deltas;
}
