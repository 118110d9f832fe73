// RaidBossPanel.h: a raid boss: how much health he has, how long he stays, and who has attacked him. Older ones of his slot can be looked
// at, too.
//
//     raidBossPanel->Show(situation, slot);
//
// sample/templates/events/RaidBoss.json is what it looks like.
#pragma once

#include "frontend/events/EventStages.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/panels/ListedRows.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIPanel;
class UIScrollViewer;
class XUIBossNews;
class XUIButtonHelper;
class XUIProgressBar;

class RaidBossPanel final : public Widget
{
    REFLECTED_OBJECT(RaidBossPanel)

public:
    /// What is as before isn't touched. The first time that he has fallen or escaped, that is celebrated.
    void Show(const EventSituation& newSituation, int newSlot);
    /// Back to the present one, and to the first of those who have attacked.
    void ShowPresent();
    void CleanUp();

    Ref<UIImage> uiImageBoss;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockLevel;
    Ref<UITextBlock> uiTextBlockTime;
    Ref<XUIProgressBar> progressBar;
    Ref<UITextBlock> uiTextBlockProgress;
    Ref<XUIButtonHelper> buttonPrevious;
    Ref<XUIButtonHelper> buttonNext;
    Ref<UIElement> uiElementContributions; ///< gone in an event without cartels
    Ref<UIScrollViewer> uiScrollViewerContributions;
    Ref<UIPanel> uiStackPanelContributions;

    MARKED(SafeUIAttribute) Ref<XUIBossNews> news; ///< may be null: the screen's template names it

    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;

private:
    void Leaf(int delta);
    void ShowBoss();
    void ShowContributions(const RaidBoss& boss);

    EventSituation situation;
    int slot = -1;
    int historicDelta = 0; ///< how many bosses back
    XUIImageLoader imageLoader;
    std::string picture;
    ListedRows rows;
    std::string shownAttacks; ///< what the rows show
};
