/*
 * Fills three lists with made-up rows: players, cartels and rewards. The index of each loop
 * decides how its rows differ, such as which one is selected, lacks a name or has a gap, so the
 * variants can be seen side by side.
 */
#include "exhibits/widgets/GalleryBoards.h"

#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/boards/XUIPanelLeaderboardRewardItem.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/ProfileIconManager.h"

Task<> GalleryPageBoards::PopulateAsync()
{
    const ServerTime start = ServerTime::FromSeconds(1'700'000'000);
    const char* const names[] = {"Ines", "Jun <C:R>", "Kofi", "Signe"};
    for (int i = 0; i < 4; ++i) {
        auto* row = XUIPanelLeaderboardEntryItem::Create(*players);
        // League, icon and position follow from the index, and the fourth player has no cartel
        // name. The value is the same for all four.
        row->Populate({.slot = {.name = {names[i]},
                                .league = i,
                                .headPack = ProfileIconManager::BuildCodex(i, i + 1),
                                .cartelName = {i == 3 ? "" : "The Bakers"},
                                .value = 9820},
                       .position = i + 1,
                       .commodityType = "commodityTrophy"},
                      Bind(+[](XUIPanelLeaderboardEntryItem& touched) { touched.SetSelected(true); }));
        row->SetSelected(i == 1);
        // The first row shows no time. The others are 70, 140 and 210 minutes after the start.
        if (i > 0) // The values are equal: who came first stands first.
            row->ShowTime(ServerTime(start.Time() + std::chrono::minutes(i * 70)), start, start);
    }
    // The positions run from 3 to 6 and the values from 7300 down to 7297. The last two rows are
    // created with true, and the spacer belongs to the first of these.
    for (int i = 0; i < 4; ++i)
        XUIPanelLeaderboardEntryItem::Create(*cartels, i > 1)
            ->Populate({.slot = {.cartelName = {i == 1 ? "" : "Night shift"}, .numMembers = 12, .value = 7300 - i},
                        .position = i + 3,
                        .category = LeaderboardCategory::Cartel,
                        .commodityType = "commodityCash",
                        .addSpacer = i == 2});
    const char* const prizes[] = {"commodityHard:500", "perkCalm_1_0:2", "weaponRifleHeavy", "Supply"};
    for (int i = 0; i < 4; ++i) {
        auto* reward = XUIPanelLeaderboardRewardItem::Create(*rewards);
        // The first argument grows as 1, 11, 41 and 91, which gives numbers of one and of two
        // digits.
        reward->Populate(i * i * 10 + 1, {prizes[i]});
        reward->ShowHighlighted(i == 1);
        reward->buttonPanel->RemoveEventHandlers(); // It would be explained by dialogs, which only menus have.
    }
    co_return;
}

#include "exhibits/widgets/GalleryBoards.described.h"
