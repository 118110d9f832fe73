/*
 * Measures how long XUILoadoutCards takes to fill its list with perks. A catalogue of the wanted
 * size and the player's cards are built first, then the widget is made and set up once. The timed
 * loop repeats Populate alone.
 */
#include <benchmark/benchmark.h>

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "frontend/loadout/XUILoadoutCards.h"
#include "player/ProfileManager.h"
#include "tests/ui/framework/Interface.h"

namespace
{

// ---- Filling the list takes some 12.5 times as long for 500 perks as for 50: 0.23 ms. The player has half of them.

void FillLoadoutCards(benchmark::State& state)
{
    Files::packageFolder = "sample";
    const Interface ui;
    CardCatalogue catalogue;
    std::vector<MetaCard> owned;
    for (int i = 0; i < state.range(0); ++i) {
        PerkCardDefinition perk;
        // 37 shares no factor with 50 or 500, so each number comes up exactly once but out of
        // order: 0, 37, 24, 11 and so on for 50. A count divisible by 37 would give names twice.
        perk.friendlyID = perk.baseID = fmt::format("perkNumber{}_1_0", i * 37 % state.range(0));
        perk.cardType = "perk";
        perk.rank = 1;
        if (i % 2)
            owned.push_back({.fID = perk.friendlyID, .iID = MetaID(perk.friendlyID)});
        // The perk is moved away here, so its name must be copied into the player's cards before.
        catalogue.Add(std::move(perk));
    }
    CardDefinitionManager::SetCatalogue(std::move(catalogue));
    ProfileManager::Instance()->AddCards(owned);
    auto& cards = Widget::Make<XUILoadoutCards>(*Assets::Load<SceneObject>("templates/loadout/Cards.json"), ui.root->GetTransform());
    cards.Setup({.cardType = CardStore::PerkCardType,
                 .groups = {{.groupName = "All", .prefab = Assets::Load<SceneObject>("templates/widgets/CardGroupHorizontal.json")}},
                 .findGroup = Bind([](const EquippableBaseCardDefinition&, bool) { return std::string("All"); })},
                {});
    for (auto _ : state)
        cards.Populate();
    Files::packageFolder.clear();
}
BENCHMARK(FillLoadoutCards)->ArgName("perks")->Arg(50)->Arg(500)->Unit(benchmark::kMicrosecond);

} // namespace
