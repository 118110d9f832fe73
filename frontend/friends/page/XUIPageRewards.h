// XUIPageRewards.h: the tab with the presents that friends make each other.
#pragma once

#include "engine/Task.h"
#include "frontend/boards/RowsInView.h"
#include "server/MetaID.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/panels/ListedRows.h"

class UIElement;
class UIPanel;
class UIScrollViewer;
class UITextBlock;
class XUIButtonHelper;

class XUIPageRewards final : public Widget
{
    REFLECTED_OBJECT(XUIPageRewards)

public:
    void Show();
    void Hide();
    /// Once a second.
    void RefreshState() const;
    void RefreshTimes() const;

    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIPanel> uiStackPanel;
    Ref<UIElement> uiElementEmpty; ///< the next two, while there is nobody to send to
    Ref<UITextBlock> uiTextBlockEmpty;
    Ref<XUIButtonHelper> buttonAddFriends;
    Ref<UITextBlock> uiTextBlockCollect;
    Ref<UITextBlock> uiTextBlockRemaining; ///< presents of this day, and when the next one begins
    Ref<XUIButtonHelper> buttonAction;     ///< sends to all

    void EachFrame() override { inView.Update(*uiScrollViewer, {&rows}); }

protected:
    void WhenBound() override;

private:
    /// To all for no player.
    static Task<> Send(MetaID player);

    ListedRows rows;
    RowsInView inView;
};
