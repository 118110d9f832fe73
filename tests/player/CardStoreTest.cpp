/*
 * Checks the store of a player's cards: how they are found by instance, by friendlyID and by type,
 * what has changed since a snapshot, and how upgrades end. The fixture sets the server's clock to
 * a fixed second and installs a small catalogue, from which the types and the next levels come.
 * The tests fill the store with Add and compare whole lists as text, so the order of the cards is
 * checked along with their values.
 */
#include "player/CardStore.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/World.h"
#include "server/ServerClock.h"

namespace
{

constexpr std::int64_t now = 1'700'000'000;

/// A store of its own, whose cards are defined.
class CardStoreTest : public testing::Test
{
protected:
    CardStoreTest()
    {
        // The store is a member and thus already exists, still empty, when the world is reset and
        // the catalogue is set. Cards may be added only after that.
        World::Reset();
        ServerClock::SetServerTime(ServerTime::FromSeconds(now).Time());
        CardCatalogue catalogue;
        catalogue.Add(Define("commodityCash", "", "commodity"));
        catalogue.Add(Define("weaponRifle", "", "weapon"));
        catalogue.Add(Define("perkCalm_1", "perkCalm_2", "perk", {"commodityXP:5"}));
        catalogue.Add(Define("perkCalm_2", "", "perk"));
        catalogue.Add(DefinePart("barrel_1", "barrel_2", 0));
        catalogue.Add(DefinePart("barrel_2", "", 3));
        CardDefinitionManager::SetCatalogue(std::move(catalogue));
    }

    static CardDefinition Define(std::string id, std::string next, std::string kind, std::vector<std::string> reward = {})
    {
        CardDefinition definition;
        definition.friendlyID = std::move(id);
        definition.levelUpID = std::move(next);
        definition.cardType = std::move(kind);
        definition.levelUpReward = std::move(reward);
        return definition;
    }
    static WeaponPartCardDefinition DefinePart(std::string id, std::string next, std::int32_t level)
    {
        WeaponPartCardDefinition definition;
        // Only the common base part is assigned here, and the level, which belongs to the part
        // alone, follows.
        static_cast<CardDefinition&>(definition) = Define(std::move(id), std::move(next), "wpart");
        definition.level = level;
        return definition;
    }

    // Adding an instance that is already there replaces that card. Without a levelUpTime the card
    // has no upgrade running.
    void Add(const char* instance, const char* friendlyID, std::int64_t value = 0, std::optional<ServerTime> levelUpTime = {})
    {
        store.AddCard({.fID = friendlyID, .iID = MetaID(instance), .value = value, .levelUpTime = levelUpTime});
    }
    /// "c1:weaponRifle:0 ..."
    static std::string Describe(const SharedCards& cards)
    {
        std::string text;
        for (const SharedCard& card : cards)
            text += fmt::format("{}{}:{}:{}", text.empty() ? "" : " ", card->iID.Text(), card->fID, card->value);
        return text;
    }

    CardStore store;
};

} // namespace

TEST_F(CardStoreTest, FindsCards)
{
    EXPECT_EQ(store.FindCard("weaponRifle"), nullptr);
    Add("c1", "weaponRifle", 1);
    Add("c2", "commodityCash", 5);
    Add("c3", "weaponRifle", 3);
    Add("c4", "unheardOf");
    // Two cards share this friendlyID, and the search gives the first of them.
    EXPECT_EQ(store.FindCard("weaponRifle")->value, 1);
    EXPECT_EQ(store.FindCard(MetaID("c3"))->value, 3);
    EXPECT_EQ(Describe(store.Cards("weapon")), "c1:weaponRifle:1 c3:weaponRifle:3");
    // A card without a definition is kept and listed under "Unknown".
    EXPECT_EQ(Describe(store.Cards("Unknown")), "c4:unheardOf:0");
    // The instance exists, but it is a commodity: the type has to fit as well.
    EXPECT_EQ(store.Card("weapon", MetaID("c2")), nullptr);
    EXPECT_EQ(store.CardByFriendlyID("commodity", "commodityCash")->value, 5);
    // The result follows the order of the request, and an unknown instance is left out without a
    // gap.
    EXPECT_EQ(Describe(store.Cards({MetaID("c4"), MetaID("c9"), MetaID("c1")})), "c4:unheardOf:0 c1:weaponRifle:1");
    // c1 is passed over because it is in the list of cards to skip. The number behind the colon is
    // no part of the friendlyID and doesn't keep c3, whose value is 3, from being found.
    EXPECT_EQ(store.FindUpgradeCard("weaponRifle:7", {store.FindCard("weaponRifle")})->iID, MetaID("c3"));

    Add("c3", "weaponRifle", 4);
    Add("c5", "weaponRifle", 5);
    store.RemoveCard(MetaID("c1"));
    EXPECT_EQ(store.FindCard("weaponRifle")->value, 4);
    EXPECT_EQ(Describe(store.Cards("weapon")), "c3:weaponRifle:4 c5:weaponRifle:5");
    // The same instance now has another friendlyID. It has to vanish from the old one's entry, so
    // that the next search gives c5 and not a perk.
    Add("c3", "perkCalm_1", 6);
    EXPECT_EQ(store.FindCard("weaponRifle")->value, 5);
    EXPECT_EQ(Describe(store.GetCards()), "c2:commodityCash:5 c3:perkCalm_1:6 c4:unheardOf:0 c5:weaponRifle:5");
}

TEST_F(CardStoreTest, TellsWhatHasChangedSinceASnapshot)
{
    Add("c1", "commodityCash", 100);
    Add("c2", "weaponRifle");
    store.SnapshotCards();
    EXPECT_EQ(Describe(store.NewCards()), "");
    // Held across the changes, to show at the end that a change puts a new card in the store and
    // leaves the old object at 100.
    const SharedCard cash = store.FindCard("commodityCash");

    Add("c1", "commodityCash", 130);
    Add("c3", "perkCalm_1", 1);
    // NewCards keeps the card as it first came, with 1, while ModifiedCards has its latest state,
    // with 2.
    Add("c3", "perkCalm_1", 2);
    store.RemoveCard(MetaID("c2"));
    // Removing a card that is gone does nothing, so it is listed as deleted only once.
    store.RemoveCard(MetaID("c2"));
    EXPECT_EQ(Describe(store.GetCards()), "c1:commodityCash:130 c3:perkCalm_1:2") << "A card keeps its place.";
    EXPECT_EQ(Describe(store.OldCards()), "c1:commodityCash:100 c2:weaponRifle:0");
    EXPECT_EQ(Describe(store.NewCards()), "c3:perkCalm_1:1");
    EXPECT_EQ(Describe(store.ModifiedCards()), "c1:commodityCash:130 c3:perkCalm_1:2");
    EXPECT_EQ(Describe(store.DeletedCards()), "c2:weaponRifle:0");
    // 130 less the 100 of the snapshot. c3 has no earlier value to subtract and is left out.
    EXPECT_EQ(Describe(store.DeltaCards()), "c1:commodityCash:30") << "only of what there was before";
    EXPECT_EQ(cash->value, 100);
}

TEST_F(CardStoreTest, EndsUpgradesWhenTheirTimeIsOver)
{
    const ServerTime soon = ServerTime::FromSeconds(now + 60);
    // A finished upgrade of a part adds one to its value. When that reaches the next part's level,
    // here 3, the card becomes the next part and starts at 0: p1 goes from 1 to 2 and stays, p2
    // goes from 2 to 3 and turns into barrel_2. Other kinds change at once and keep their value,
    // as p3 does with its 4. p4 has no next level and p5 no definition, so both stay what they
    // are.
    Add("p1", "barrel_1", 1, soon);
    Add("p2", "barrel_1", 2, soon);
    Add("p3", "perkCalm_1", 4, soon);
    Add("p4", "perkCalm_2", 0, soon);
    Add("p5", "unheardOf", 0, soon);
    Add("p6", "perkCalm_1", 0, ServerTime::FromSeconds(now + 90));
    Add("p7", "perkCalm_1", 0, ServerTime()); // By which a server may say that there is none.
    const std::int32_t version = store.Version();
    store.CheckUpgradeCards();
    EXPECT_EQ(store.Version(), version);

    ServerClock::SetServerTime(ServerTime::FromSeconds(now + 61).Time());
    store.CheckUpgradeCards();
    // One change for each of p1 to p5. p4 and p5 count too, although they look the same as before,
    // and the check below shows that none of the five is handled a second time.
    EXPECT_EQ(store.Version(), version + 5);
    EXPECT_EQ(Describe(store.GetCards()), "p1:barrel_1:2 p2:barrel_2:0 p3:perkCalm_2:4 p4:perkCalm_2:0 p5:unheardOf:0 p6:perkCalm_1:0 "
                                          "p7:perkCalm_1:0");
    // The reward comes from the definition that the card has left, perkCalm_1.
    EXPECT_EQ(store.FindCard(MetaID("p3"))->rewards, std::vector<std::string>{"commodityXP:5"});
    store.CheckUpgradeCards();
    EXPECT_EQ(store.Version(), version + 5);

    ServerClock::SetServerTime(ServerTime::FromSeconds(now + 91).Time());
    store.CheckUpgradeCards();
    EXPECT_EQ(store.FindCard(MetaID("p6"))->fID, "perkCalm_2");
}
