/*
 * Fills the page with fixed sample values for the different kinds of arena lines. The lines in
 * results and the streak panel exist already and are filled on each call, while those of the two
 * columns are created here.
 */
#include "exhibits/widgets/GalleryArena.h"

#include "frontend/arena/ArenaRows.h"
#include "frontend/arena/ArenaStreakPanels.h"
#include "ui/framework/panels/UIStackPanel.h"

Task<> GalleryPageArena::PopulateAsync()
{
    constexpr const char* place = "TX_ARENA_Rewards_1stPlace";

    // With fewer than three lines, at throws instead of reading past the end.
    results.at(0)->PopulatePoints("TX_ARENA_Result_Points", 2480);
    results.at(1)->PopulateReward(place, "commodityCash", 120);
    results.at(2)->PopulateReward2(place, "commodityCash", 120, "commodityArenaHero", 30);
    winningStreakUI->SetValueLimit(5);
    winningStreakUI->SetBonus("commodityCash:50");
    winningStreakUI->Populate(false);
    for (const bool isLeft : {true, false}) {
        Transform& column = (isLeft ? uiStackPanelLeft : uiStackPanelRight)->GetTransform();
        // Any child at all marks a column as done, so a second call doesn't add the same four
        // lines again.
        if (!column.GetChildren().empty())
            continue; // It was shown before.
        XUIPanelArenaRewardsEntryItem::Create(isLeft, column).PopulatePoints("TX_ARENA_Result_Points", 2480);
        XUIPanelArenaRewardsEntryItem::Create(isLeft, column).PopulateReward("TX_ARENA_Rewards_HeadShot", "commodityCash", 18);
        XUIPanelArenaRewardsEntryItem::Create(isLeft, column).PopulateEmpty();
        XUIPanelArenaRewardsEntryItem::Create(isLeft, column).PopulateReward("TX_ARENA_Rewards_Perks", "commodityCash", "+10%");
    }
    // Nothing here is awaited, and this statement is what makes the function a coroutine.
    co_return;
}

#include "exhibits/widgets/GalleryArena.described.h"
