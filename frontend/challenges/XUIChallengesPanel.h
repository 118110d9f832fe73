// XUIChallengesPanel.h: the list of the season's challenges.
#pragma once

#include "engine/Tween.h"
#include "frontend/challenges/ChallengeData.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class MenuMode_Challenge;
class UIGrid;
class UIImage;
class UIScrollViewer;
class XUIButtonHelper;
class XUIChallengePanel;

/// Tells what the challenges below or beside it have in common.
class XUIChallengePanelPoolInfo final : public Widget
{
    REFLECTED_OBJECT(XUIChallengePanelPoolInfo)

public:
    void Show(const std::string& title, const std::string& info, bool isLocked) const;

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockInfo;
    Ref<UIImage> uiImageIcon;
};

/// Beside tabs, the day's challenges stand on the left and the pools follow one another to the right. Otherwise it's a single column with
/// what the player can do now, which slides in from the right.
class XUIChallengesPanel final : public Widget
{
    REFLECTED_OBJECT(XUIChallengesPanel)

public:
    /// Without a season it's empty.
    void ModeBegin(MenuMode_Challenge& parentMode, const std::optional<ChallengeSeason>& newSeason);
    void ModeUpdate();
    /// One of its challenges begins to count up, or to show that it's complete.
    void BeginMotion() { isMoving = true; }
    void ModeEnd();
    void OnGainFocus();
    void OnLoseFocus();

    /// Puts its challenges in order again.
    void RefreshSeasonGrid();
    /// How many have points that he can collect.
    int RewardsWaiting() const;

    Ref<UIScrollViewer> uiScrollViewerSeason;
    Ref<UIGrid> uiGridSeasonChallengeLayout;
    Ref<UITextBlock> uiTextBlockTimeRemaining;                     ///< until the day ends
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridChallengePositioner; ///< of the day's challenges
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockInfoDaily; ///< what these bring together
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonCloseList;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonBesideList; ///< closes it, too
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementSlide;

    Ref<SceneObject> prefabChallengePanel;
    Ref<SceneObject> prefabPoolInfo;

protected:
    void WhenBound() override;

private:
    void ArrangeColumn();
    void ArrangePools();
    /// All that depends on the clock.
    void UpdateTimes();
    void PopulateDaily();
    XUIChallengePanelPoolInfo& MakeHeader();
    void Slide(bool in);
    void Close();

    MenuMode_Challenge* host = nullptr;
    std::vector<Ref<XUIChallengePanel>> dailyPanels;
    std::vector<Ref<XUIChallengePanel>> seasonPanels; ///< by their pools
    std::vector<Ref<XUIChallengePanelPoolInfo>> headers;
    std::size_t usedHeaders = 0;
    bool isShown = false;
    bool isMoving = false;
    std::optional<ChallengeSeason> season;
    std::int64_t shownDay = 0;     ///< as ChallengeManager counts them
    std::int64_t shownSecond = -1; ///< by the server's clock
};
