/*
 * Lists the top places of an event and, apart from them, the player's own if he is ranked further
 * down. Populate draws the board empty at once and starts Fetch, which waits for the places and
 * draws again with them. Both go through ShowBoard, which writes the prompt itself, so a prompt
 * about fetching has to be set after it.
 */
#include "frontend/events/points/XUIPointsBoard.h"

#include "flow/menus/MenuController.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventStandings.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"

using enum UIElement::VisibilityType;

namespace
{

/// The key of the text above the places. Null for an event that has none.
const char* GetHeader(const EventItem& event)
{
    // Null also tells Populate to collapse the whole board and to fetch nothing, as for an event
    // that is neither live nor finished.
    const auto state = GetPhase(event).state;
    if (state != EventItem::ActiveState::Live && state != EventItem::ActiveState::Finished)
        return nullptr;
    if (event.type == LeaderboardEventType::ClanChest)
        return "TX_LBEVENT_Panel_LeaderboardPrompt";
    // A hunt for hidden targets has places only if its category is Cartel. Other types that get
    // this far have them in any category.
    const bool isPersonalHunt = event.type == LeaderboardEventType::HiddenTarget && event.cat != LeaderboardCategory::Cartel;
    return isPersonalHunt ? nullptr : "TX_LBEVENT_Panel_TargetLeaderboardPrompt";
}

XUIPanelLeaderboardEntryItem::Place MakePlace(const EventItem& event, const MetaLBSlot& slot, std::int32_t position)
{
    return {.slot = slot,
            .position = position,
            .category = event.cat,
            .commodityType = event.GetBoardCommodity(),
            .eventType = event.type,
            .theme = event.theme,
            .playerDataType = LoadoutPanelType::EventTheme};
}

} // namespace

void XUIPointsBoard::Populate(const LiveEvent& event)
{
    // Comes first, so that a fetch for the event shown before can't draw its places over the new
    // one.
    fetching.Stop();
    const char* header = GetHeader(*event);
    uiElementLB->SetVisibility(header ? Visible : Collapsed);
    uiTextBlockHeader->SetText(header ? TextManager::Msg(header) : "");
    ShowBoard(*event, nullptr);
    if (!header || !event->leaderboard)
        return;
    uiTextBlockPrompt->SetText(TextManager::Msg("TX_LEADERBOARD_Fetching"));
    fetching = StartRoutine(Fetch(event));
}

// The event is taken by value: the coroutine keeps its own handle while it waits, whatever the
// caller does with his.
Task<> XUIPointsBoard::Fetch(LiveEvent event)
{
    const UIHelper::ServerWaitScope wait;
    const std::shared_ptr<const MetaLB> board = co_await event->leaderboard->RequestTopN(event->date);
    // A null board is drawn like an empty one. The prompt then says "not fetched" instead of
    // "empty", so that a failure can be told from an event without places.
    ShowBoard(*event, board.get());
    if (!board)
        uiTextBlockPrompt->SetText(TextManager::Msg("TX_LEADERBOARD_NotFetched"));
}

void XUIPointsBoard::ShowBoard(const EventItem& event, const MetaLB* board)
{
    static const std::vector<MetaLBSlot> nobody;
    const std::vector<MetaLBSlot>& top = board ? board->topN : nobody;
    // Raised before each use, so the first row that is filled gets place 1.
    std::int32_t position = 0;
    if (const UIPrefabContainer* prefabs = MenuController::uiPrefabs())
        rows.Show<XUIPanelLeaderboardEntryItem>(
            top, *uiStackPanelEntries, *prefabs->prefabPanelLeaderboardEntryItem,
            [](const MetaLBSlot& slot) { return slot.profileID.Text(); },
            [&](XUIPanelLeaderboardEntryItem& row, const MetaLBSlot& slot) { row.Populate(MakePlace(event, slot, ++position)); });
    uiTextBlockPrompt->SetText(top.empty() ? TextManager::Msg("TX_LEADERBOARD_EmptyBoard") : "");
    uiTextBlockPrompt->SetVisibility(top.empty() ? Visible : Collapsed);
    uiScrollViewerEntries->SetTargetPosition({}, true);

    const std::vector<MetaLBSlot>& around = board ? board->aroundUs : nobody;
    const auto own = std::ranges::find_if(around, [&](const MetaLBSlot& slot) { return GetIsPlayer(slot, event.cat); });
    // With 50 places at the top, rank 50 is in the list already and rank 51 gets the separate row.
    // Without a board, around is empty and own is its end, so the rank isn't read through the null
    // pointer.
    const bool isBelow = own != around.end() && board->rank > std::ssize(top);
    playerEntry->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isBelow ? Visible : Collapsed);
    if (!isBelow)
        return;
    XUIPanelLeaderboardEntryItem::Place place = MakePlace(event, *own, board->rank);
    place.addSpacer = true;
    playerEntry->Populate(std::move(place));
}

#include "frontend/events/points/XUIPointsBoard.described.h"
