// ModalDialog_League.h: the ladder of leagues, from the highest to the lowest, and where the player stands on it.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIScrollViewer;
class UIStackPanel;

/// What a month in his league has brought the player waits for him until he opens it.
class ModalDialog_League final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_League)

public:
    struct Payload {
        Callback<void()> closeAction = {}; ///< when it's gone
    };
    static void Open(Callback<void()> closeAction = {});

    Ref<UIScrollViewer> uiScrollViewerLeagues;
    Ref<UIStackPanel> uiStackPanelLeagues;
    Ref<UITextBlock> uiTextBlockTrophies;

    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; } ///< so that rewards hide it
    void Populate() override;
    void OnShowComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void AddLeagues();
    void ScrollToFocus();
    Task<> CollectRewards();

    Ref<UIElement> focusOnLeaguePanel; ///< to which it scrolls as soon as it's laid out
};
