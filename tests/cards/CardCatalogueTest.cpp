/*
 * Checks how the catalogue keeps definitions by id and joins them into chains of levels.
 * Definitions are added first, with the ids of their next level and base as text; Link then turns
 * these ids into pointers and returns the faults it met. Lookups by kind and the search for first
 * steps work on the linked result.
 */
#include "cards/CardCatalogue.h"

#include "cards/FirstSteps.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "engine/Map.h"

namespace
{

// Anything but a perk gets the type "squad", so a third kind would need a case of its own here.
template<class T>
T Define(const char* id, const char* next = "", const char* base = "")
{
    T definition;
    definition.friendlyID = id;
    definition.levelUpID = next;
    definition.baseID = base;
    definition.cardType = std::is_same_v<T, PerkCardDefinition> ? "perk" : "squad";
    return definition;
}

} // namespace

TEST(CardCatalogueTest, LinksChainsThatEnd)
{
    CardCatalogue catalogue;
    EXPECT_TRUE(catalogue.Add(Define<SquadCardDefinition>("calm")));
    EXPECT_TRUE(catalogue.Add(Define<PerkCardDefinition>("calm", "calm_1", "calm")));
    // An id may come once for each kind: the squad member "calm" doesn't stand in the way of the
    // perk, but a second perk does.
    EXPECT_FALSE(catalogue.Add(Define<PerkCardDefinition>("calm")));
    EXPECT_TRUE(catalogue.Add(Define<PerkCardDefinition>("calm_1", "calm_2", "clam")));
    EXPECT_TRUE(catalogue.Add(Define<PerkCardDefinition>("calm_2", "calm", "calm")));
    EXPECT_TRUE(catalogue.Add(Define<PerkCardDefinition>("self", "self")));
    EXPECT_TRUE(catalogue.Add(Define<SquadCardDefinition>("stranger", "calm_1", "stranger")));
    // References that lead nowhere come first, then links that would close a circle. A next level
    // must be of the same kind, so the perk calm_1 is no help to the squad member "stranger".
    const std::vector<std::string> faults{
        "PerkCards.JSON: calm_1: baseID: there is no perk clam",
        "SquadCards.JSON: stranger: levelUpID: there is no squad calm_1",
        "PerkCards.JSON: calm_2: levelUpID: calm came before",
        "PerkCards.JSON: self: levelUpID: self came before",
    };
    EXPECT_EQ(catalogue.Link(), faults);

    const auto* perk = catalogue.Find<PerkCardDefinition>("calm");
    ASSERT_NE(perk, nullptr) << "although a squad member has the same id";
    EXPECT_EQ(perk->GetBaseDef(), perk);
    EXPECT_EQ(perk->GetNext()->friendlyID, "calm_1");
    // The base "clam" wasn't found, which leaves this pointer null but keeps the chain.
    EXPECT_EQ(perk->GetNext()->GetBaseDef(), nullptr);
    // calm_2 names calm as its next level. That link is cut, so a walk along the chain ends.
    EXPECT_EQ(perk->GetNext()->GetNext()->GetNext(), nullptr);
    EXPECT_EQ(&catalogue.Find("calm")->GetType(), reflect::TypeOf<SquadCardDefinition>()) << "which came first";
    EXPECT_EQ(catalogue.Find<EquippableBaseCardDefinition>("calm_1"), perk->GetNext());
    EXPECT_EQ(catalogue.Find("nobody"), nullptr);
    // The refused second "calm" isn't among them, and the order is that of adding.
    EXPECT_EQ(catalogue.GetAll<PerkCardDefinition>().size(), 4);
    EXPECT_EQ(catalogue.GetAll<PerkCardDefinition>()[2].friendlyID, "calm_2");
}

/// Some chains begin with their base, others have one that only holds what their steps share, which may stand in any order.
TEST(CardCatalogueTest, FindsTheFirstStepOfEachChain)
{
    CardCatalogue catalogue;
    // "calm" only holds what is shared and has no base itself, so it is no step. "bold_1_0" is its
    // own base and thus a step.
    const struct {
        const char* id;
        const char* base;
        int rank;
        int level;
    } steps[] = {{"calm", "", 0, 0},         {"calm_2_1", "calm", 2, 1},     {"calm_1_2", "calm", 1, 2},
                 {"calm_1_1", "calm", 1, 1}, {"bold_1_2", "bold_1_0", 1, 2}, {"bold_1_0", "bold_1_0", 1, 0}};
    for (const auto& each : steps) {
        auto step = Define<PerkCardDefinition>(each.id, "", each.base);
        step.rank = each.rank;
        step.level = each.level;
        catalogue.Add(step);
    }
    // A base may be added after its steps, as bold_1_0 is here, since Link runs when everything is
    // in.
    EXPECT_TRUE(catalogue.Link().empty());
    std::string found;
    for (const PerkCardDefinition* step : GetFirstSteps<PerkCardDefinition>(catalogue))
        found += step->friendlyID + " ";
    // Rank decides before level: calm_1_1 and calm_2_1 both have level 1, and the lower rank wins.
    EXPECT_EQ(found, "calm_1_1 bold_1_0 ");
}
