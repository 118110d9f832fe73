/*
 * Fills a page with the events that go on now, the player's cartel, those who wear crowns, and a
 * board of the best players. Populating starts from the current week: the events are written at
 * once, then the cartel with its crowns and the board are awaited one after the other. The season
 * button changes only the board, by flipping the shared seasonsBack and drawing the board anew.
 */
#include "exhibits/menus/WeekPage.h"

#include "cards/CrownData.h"
#include "flow/menus/MenuController.h"
#include "frontend/boards/LeaderboardItem.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/social/foldout/SocialTab.h"
#include "player/ProfileManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

namespace
{

const SocialTab tab(SocialPage::Friends, {.title = "TX_WEEK_Title", .sprite = "Ranking"});

} // namespace

void WeekPage::WhenBound()
{
    buttonSeason->WhenClicked(Bind(this, [](WeekPage& self) { self.StartRoutine(self.ChangeSeason()); }));
}

Task<> WeekPage::PopulateAsync()
{
    // Back to the running week each time, whatever the button had chosen before. ShowBoard reads
    // this.
    seasonsBack = 0;
    ShowEvents();
    co_await ShowCartelAndCrowns();
    co_await ShowBoard();
}

void WeekPage::ShowEvents() const
{
    // Each event takes two lines, its name and its state. The line break before it is left out for
    // the first, so the text has no empty line on top.
    std::string lines;
    for (const LiveEvent& event : LeaderboardManager::Instance()->GetActiveEvents()) {
        const EventPhase phase = GetPhase(*event);
        if (const std::string state = GetStateText(phase.extended, phase.left); !state.empty()) // Else it isn't even announced.
            lines += fmt::format("{}{}\n<C:GyL>{}<C:W>", lines.empty() ? "" : "\n", event->GetResolvedName(), state);
    }
    uiTextBlockEvents->SetText(lines.empty() ? TextManager::Msg("TX_WEEK_NoEvents") : UIPalette::Expand(lines));
}

Task<> WeekPage::ShowCartelAndCrowns()
{
    const ProfileManager& player = *ProfileManager::Instance();
    // The player heads the list, and is there even without a cartel.
    std::vector<PlayerInfo> players{{.name = player.GetPlayerName(), .crowns = GetCrowns(player.MiscCards())}};
    const CartelPtr cartel = co_await CartelDataManager::Instance()->FetchPlayerCartel();
    uiTextBlockCartel->SetText(cartel ? UITextBlock::EscapeTags(cartel->cartel.name.text, true) : TextManager::Msg("TX_GENERIC_NOCARTEL"));
    // He is among the members too. Comparing addresses skips him, which works because the loop
    // refers to the members in place: a copy would never match.
    if (cartel)
        for (const MetaCartelMember& member : cartel->members)
            if (&member != cartel->GetPlayer())
                players.push_back({.name = member.name.text,
                                   .cartelRank = member.rank,
                                   .crowns = GetCrowns(member.CrownsMask()),
                                   .league = member.league,
                                   .xp = member.xp});
    // Only after all are gathered, so the player too drops out if he has no crowns.
    std::erase_if(players, [](const PlayerInfo& each) { return each.crowns.empty(); });
    wearers.Show<XUIPanelPlayerInfo>(
        players, *uiStackPanelCrowns, *prefabPlayer, [](const PlayerInfo& each) { return each.name; },
        [](XUIPanelPlayerInfo& row, const PlayerInfo& each) { row.Populate(each); });
}

Task<> WeekPage::ChangeSeason()
{
    constexpr float usualDelay = -1;
    const UIHelper::ServerWaitScope wait(usualDelay);
    // Flips between 0, this week, and 1, the last one. It must come before ShowBoard, which
    // chooses the page by it.
    seasonsBack = 1 - seasonsBack;
    co_await ShowBoard();
}

Task<> WeekPage::ShowBoard()
{
    const std::shared_ptr<const LeaderboardItem> board = LeaderboardItem::Find("Week");
    if (!board)
        co_return;
    if (seasonsBack == 0)
        board->entries->ForceOutOfDate(); // He may come from a mission.
    constexpr std::int32_t count = 20;
    const std::shared_ptr<const MetaLB> page = co_await board->RequestTopN(seasonsBack, count);
    const std::string season = seasonsBack == 0 ? board->GetTimeRemainingAsText() : board->GetHistoryText(seasonsBack);
    uiTextBlockBoard->SetText(UIPalette::Expand(fmt::format("{}  <C:GyL>{}", board->GetTitle(), season)));
    // The button names the week it leads to: with seasonsBack 0 it shows the text for 1, and the
    // other way round.
    buttonSeason->SetText(board->GetHistoryText(1 - seasonsBack));
    // Raised before it is used, so the first row filled gets place 1.
    std::int32_t position = 0;
    places.Show<XUIPanelLeaderboardEntryItem>(
        page ? page->topN : std::vector<MetaLBSlot>(), *uiStackPanelPlaces, *MenuController::uiPrefabs()->prefabPanelLeaderboardEntryItem,
        [](const MetaLBSlot& slot) { return slot.profileID.Text(); },
        [&](XUIPanelLeaderboardEntryItem& row, const MetaLBSlot& slot) {
            row.Populate({.slot = slot, .position = ++position, .commodityType = board->commodity});
        });
}

#include "exhibits/menus/WeekPage.described.h"
