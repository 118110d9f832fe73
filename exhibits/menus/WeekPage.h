// WeekPage.h: a page of the social fold-out with what goes on this week: the board of players, events, the player's cartel, and who wears
// crowns. It stands where the friends will.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"
#include "ui/widgets/panels/ListedRows.h"

class UIPanel;
class UITextBlock;
class XUIButtonHelper;

class WeekPage final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(WeekPage)

public:
    Task<> PopulateAsync() override;

    Ref<UITextBlock> uiTextBlockCartel;
    Ref<UITextBlock> uiTextBlockEvents;
    Ref<UIPanel> uiStackPanelCrowns;
    Ref<UITextBlock> uiTextBlockBoard;
    Ref<XUIButtonHelper> buttonSeason; ///< to last week's board, or back
    Ref<UIPanel> uiStackPanelPlaces;
    Ref<SceneObject> prefabPlayer;

protected:
    void WhenBound() override;

private:
    Task<> ChangeSeason();
    Task<> ShowBoard();
    Task<> ShowCartelAndCrowns();
    void ShowEvents() const;

    ListedRows places;
    ListedRows wearers;
    std::int32_t seasonsBack = 0;
};
