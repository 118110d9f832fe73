/*
 * Fills an event panel with fixed sample texts, then builds one reward level for each group of a
 * chest's reward table, and last populates the chest itself. The levels are created here, whereas
 * the panel and the chest already belong to the page.
 */
#include "exhibits/widgets/GalleryEvents.h"

#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/chest/XUIPanelCartelChest.h"
#include "frontend/events/chest/XUIPanelCartelChestReward.h"
#include "frontend/events/map/XUIPanelTypeE.h"
#include "ui/framework/panels/UIStackPanel.h"

Task<> GalleryPageEvents::PopulateAsync()
{
    panel->SetTitle("Harbour");
    panel->LoadDynamicImage("materials/Harbour");
    panel->ShowZone(1);
    panel->ShowInfo("Hit what you see");
    panel->ShowInfoImage("Info");
    panel->ShowProgress("3/12", "Target", false);
    panel->PopulateEnergy("commodityEnergy", false);
    panel->SetFooter("Three more for the chest");
    panel->ShowNotifyWidget(2, XUINotifyIcon::Badge::Red, true);
    panel->ShowScores({"Week", "Month"});

    // Each level gets the same progress, while its index i tells it which step it is.
    constexpr int reached = 1;
    // Without the table no levels appear, but the chest below is still populated.
    if (const EventRewardTable* table = LeaderboardManager::Instance()->GetRewardTable("fairChest"))
        for (int i = 0; i < static_cast<int>(table->groups.size()); ++i)
            if (XUIPanelCartelChestReward* level = XUIPanelCartelChestReward::Create(*uiStackPanelLevels)) {
                level->Populate(i, table->groups[static_cast<std::size_t>(i)]);
                level->PopulateProgress(reached);
            }
    chest->Populate();
    co_return;
}

#include "exhibits/widgets/GalleryEvents.described.h"
