// XUIPointsBoard.h: who has the most points in an event, and where the player stands.
#pragma once

#include "engine/Task.h"
#include "frontend/events/EventItem.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/panels/ListedRows.h"

class UIElement;
class UIScrollViewer;
class UIStackPanel;
class UITextBlock;
class XUIPanelLeaderboardEntryItem;
struct MetaLB;

class XUIPointsBoard final : public Widget
{
    REFLECTED_OBJECT(XUIPointsBoard)

public:
    /// The places come later.
    void Populate(const LiveEvent& event);

    Ref<UIElement> uiElementLB; ///< with all that follows; gone if the event has no places
    Ref<UITextBlock> uiTextBlockHeader;
    Ref<UITextBlock> uiTextBlockPrompt; ///< while there are none
    Ref<UIScrollViewer> uiScrollViewerEntries;
    Ref<UIStackPanel> uiStackPanelEntries;
    Ref<XUIPanelLeaderboardEntryItem> playerEntry; ///< if he isn't among the others

private:
    Task<> Fetch(LiveEvent event);
    void ShowBoard(const EventItem& event, const MetaLB* board);

    ListedRows rows;
    TaskHandle fetching;
};
