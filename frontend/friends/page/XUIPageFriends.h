// XUIPageFriends.h: the tab with the player's friends, with those who ask or are asked, and with others whom he could ask.
#pragma once

#include "frontend/boards/RowsInView.h"
#include "player/FriendRequests.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/panels/ListedRows.h"

class UIElement;
class UIPanel;
class UIScrollViewer;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelFriendItem;

class XUIPageFriends final : public Widget
{
    REFLECTED_OBJECT(XUIPageFriends)

public:
    void Show();
    /// Without the rows, if the server wants that.
    void Hide();
    void RefreshTimes() const;
    /// So that he sees whom he could ask.
    Task<> ScrollToCandidates() const;

    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIElement> uiElementRequestsEmpty; ///< while the next one has no rows; the other two lists have such, too
    Ref<UIPanel> uiStackPanelRequests;
    Ref<UITextBlock> uiTextBlockGameTitle;
    Ref<XUIButtonHelper> buttonGame; ///< explains the friends below it; so does that of the next list
    Ref<UITextBlock> uiTextBlockGameInfo;
    Ref<UIElement> uiElementGameEmpty;
    Ref<UIPanel> uiStackPanelGame;
    Ref<UIElement> uiElementLinkSection; ///< the next four
    Ref<UITextBlock> uiTextBlockLinkTitle;
    Ref<XUIButtonHelper> buttonLink;
    Ref<UIElement> uiElementLinkEmpty;
    Ref<UIPanel> uiStackPanelLink;
    Ref<UITextBlock> uiTextBlockInfo1; ///< the next one, too: what friends are good for
    Ref<UITextBlock> uiTextBlockInfo2;
    Ref<UIElement> uiElementCandidates;
    Ref<UIPanel> uiStackPanelCandidates;

    void EachFrame() override { inView.Update(*uiScrollViewer, {&requests, &gameFriends, &linkFriends, &candidates}); }

protected:
    void WhenBound() override;

private:
    void ShowCandidates();
    static Task<> Remove(MetaID player);
    void Manage() const;

    ListedRows requests, gameFriends, linkFriends, candidates;
    RowsInView inView;
};
