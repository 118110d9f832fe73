// XUIBoardEntries.h: the places of a leaderboard, one below the other: the first ones, and then the player's own.
#pragma once

#include "frontend/boards/RowsInView.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "ui/widgets/panels/ListedRows.h"

class UIPanel;
class UIScrollViewer;

class XUIBoardEntries final : public Widget
{
    REFLECTED_OBJECT(XUIBoardEntries)

public:
    /// What all places have in common is as in `look`. Without a page there are none. The action is for who touches one; without it they
    /// can't be.
    void Show(const MetaLB* page, const XUIPanelLeaderboardEntryItem::Place& look,
              Callback<void(XUIPanelLeaderboardEntryItem& row)> onClick = {});
    std::size_t GetCount() const { return rows.GetCount(); }
    XUIPanelLeaderboardEntryItem& GetRow(std::size_t index) const { return rows.GetRow<XUIPanelLeaderboardEntryItem>(index); }
    /// Null for none.
    void Select(const XUIPanelLeaderboardEntryItem* selected) const;

    /// The player's, or his cartel's. Null if it isn't there.
    const XUIPanelLeaderboardEntryItem* GetPlayersRow() const { return playersRow; }
    void ScrollToPlayer() const;
    void ScrollToTop(bool immediate = false) const;

    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIPanel> uiStackPanel;

    void EachFrame() override { inView.Update(*uiScrollViewer, {&rows}); }

private:
    void ShowTimes() const;

    ListedRows rows;
    RowsInView inView;
    Ref<XUIPanelLeaderboardEntryItem> playersRow;
};
