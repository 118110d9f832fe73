/*
 * Fills four columns of card statistics, each with a different card and its own setup, then the
 * loot drops and two gear rows. The widgets are picked by fixed index, so there must be at least
 * four columns and two gear rows.
 */
#include "exhibits/widgets/GalleryStats.h"

#include "data/DataTable.h"
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"
#include "frontend/cards/XUIPanelLootDropMini.h"
#include "frontend/cards/XUIPanelUpgradeGearPerkCardStat.h"
#include "player/MetaCard.h"
#include "pvp/taunts/PVPTauntDefinition.h"

Task<> GalleryPageStats::PopulateAsync()
{
    using Setup = XUIPanelGearPerkStatSlider::Setup;

    const auto show = [this](std::size_t column, const char* friendlyID, const Setup& setup) {
        // The card carries only its id, with all other fields at their defaults, so what a column
        // shows can't come from a player's own card.
        columns[column]->Populate(std::make_shared<const MetaCard>(MetaCard{.fID = friendlyID}), setup);
        columns[column]->ShowAlternateBackgrounds(true);
    };
    show(0, "perkCalm_1_0", {.canUpgrade = true});
    show(1, "squadOtto_1_0", {.canUpgrade = true});
    show(2, "perkHunter_1_0", {.showOnlyDelta = true});
    show(3, "squadMila_1_0", {.disableToolTip = "She is on another mission."});
    lootDrops->Populate();
    gear[0]->Show(true);
    gear[1]->ShowTaunt(*PVPTauntDefinition::all.Find(0));
    co_return;
}

#include "exhibits/widgets/GalleryStats.described.h"
