// CardStore.h: the player's cards, and what became of them.
#pragma once

#include "engine/Map.h"
#include "player/MetaCard.h"

/// A card never changes. When the server sends it anew, the new one takes its place, and who holds the old one goes on seeing that.
using SharedCard = std::shared_ptr<const MetaCard>;
using SharedCards = std::vector<SharedCard>;

/// Cards are found by an index, which is made when it is first needed, and follows changes. Lists are in the order in which the cards came;
/// references to them are valid until the cards change, or the game boots.
class CardStore
{
public:
    static constexpr std::string_view GearCardType = "gear", PerkCardType = "perk", HeroCardType = "hero", CommodityCardType = "commodity",
                                      WeaponCardType = "weapon", WeaponPartCardType = "wpart", MiscCardType = "misc",
                                      BulletSkinType = "bltskin", WeaponSkinCardType = "wpnskin", SquadCardType = "squad";

    /// Null if there is none. Of several with that friendly id it is the first.
    SharedCard FindCard(std::string_view friendlyID) const;
    SharedCard FindCard(const MetaID& internalID) const;
    /// The player's card with that friendly id, if it is of that kind. Null if there is none.
    SharedCard CardByFriendlyID(std::string_view type, std::string_view friendlyID) const;
    SharedCard Card(std::string_view type, const MetaID& internalID) const;
    bool HasCard(std::string_view friendlyID) const { return FindCard(friendlyID) != nullptr; }

    const SharedCards& GetCards() const;
    /// Those of a kind.
    const SharedCards& Cards(std::string_view type) const;
    /// Those of the ids that there are, in the order of the ids.
    SharedCards Cards(const std::vector<MetaID>& internalIDs) const;
    SharedCards GetFriendlyCards(std::string_view friendlyID) const;
    /// The first of that friendly id, which an amount may follow, that isn't in the list.
    SharedCard FindUpgradeCard(std::string_view wantFID, const SharedCards& notIn) const;
    /// Without the amount: "commodityCash" of "commodityCash:100".
    static std::string_view TrimFriendly(std::string_view friendlyID) { return friendlyID.substr(0, friendlyID.find(':')); }

    /// Cards with the same instance id give their places to the new ones.
    void AddCards(std::vector<MetaCard> added);
    void AddCard(MetaCard card);
    /// Does nothing if there is none.
    void RemoveCard(const MetaID& internalID);
    /// Without a word in the lists of changes, which become empty, too. The version stays.
    void Clear();
    /// Ends the upgrades whose time is over, as the server does.
    void CheckUpgradeCards();

    /// Grows whenever the cards change, by which others see whether they are up to date.
    std::int32_t Version() const { return version; }

    /// What changes from now on can be compared with the cards as they are now, to show a reward card by card.
    void SnapshotCards();
    const SharedCards& OldCards() const { return oldCards; }
    const SharedCards& NewCards() const { return newCards; }
    const SharedCards& ModifiedCards() const { return modifiedCards; } ///< as often as they changed
    const SharedCards& DeletedCards() const { return deletedCards; }
    /// The modified cards that the snapshot has. The value of each is how much more it is than it was there.
    SharedCards DeltaCards() const;

private:
    struct Index {
        const void* catalogue; ///< by which it was made
        SharedCards cards;
        Map<std::string_view, SharedCard> byFriendlyID; ///< the first of each
        Map<std::string, SharedCards> byType;
    };

    const Index& GetIndex() const;
    void Add(MetaCard newCard);
    void NoteUpgrade(const MetaCard& card);
    void FinishChange();

    Map<MetaID, SharedCard> cards; ///< by their instance ids
    mutable std::optional<Index> index;
    std::int32_t version = 0;
    std::optional<ServerTime> nextUpgrade; ///< before which none ends
    SharedCards oldCards;
    SharedCards newCards;
    SharedCards modifiedCards;
    SharedCards deletedCards;
};
