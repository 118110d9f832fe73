// MenuMode_Challenge.h: the season's challenges: what the player can do, and the road on which their points take him from reward to reward.
#pragma once

#include "engine/Math.h"
#include "flow/menus/MenuMode.h"
#include "frontend/challenges/ChallengeData.h"
#include "ui/framework/lookup/SafeUI.h"

class AnimateToTargetAdv;
class UIBorder;
class UIImage;
class XUIButtonHelper;
class XUIChallengeRewardsPanel;
class XUIChallengesPanel;
class XUITabBar;

/// In which the screen is kept for who has the pass, or for who hasn't.
struct ChallengeColours {
    REFLECTED(ChallengeColours)

    Color normal;
    Color dimmed; ///< of what can't be chosen
    Color highlight;
    Color gradient;
};

class UIElementCollection_Challenge final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Challenge)

public:
    MARKED(SafeUIAttribute) Ref<XUITabBar> tabBar;
    Ref<UITextBlock> uiTextBlockSeasonRemain;
    Ref<UIImage> uiImageProgress;
    Ref<UITextBlock> uiTextBlockProgress;                                      ///< the score
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockProgressMax;           ///< where the next reward is
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockProgressCurrentReward; ///< its rank
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderGradient;
    Ref<AnimateToTargetAdv> pointsFlight; ///< from a challenge to the score
    Ref<UIElement> uiElementGetGoldPass;
    Ref<XUIButtonHelper> buttonClose;
    Ref<XUIButtonHelper> buttonGoldPass;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonChallengeList;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonInfo;
    Ref<XUIChallengesPanel> challengesPanel;
    Ref<XUIChallengeRewardsPanel> challengeRewardsPanel;

    ChallengeColours silver;
    ChallengeColours gold;
    MARKED(SafeUIAttribute) std::vector<Ref<UIBorder>> colouredBorder;
    MARKED(SafeUIAttribute) std::vector<Ref<UIBorder>> highlightBorder;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> showGold; ///< only with a pass
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> showSilver;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> showBattlePass;
};

/// In the screen's template.
class MenuMode_ElementCollection_Challenge final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Challenge)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Challenge elements;
};

/// It closes as soon as its season is over, but not while the player is being given something.
class MenuMode_Challenge : public MenuModeWith<UIElementCollection_Challenge>
{
public:
    /// What tells the two layouts apart.
    struct Layout {
        const char* asset;
        bool hasTabs;          ///< list and track take turns. Otherwise the list slides over the track
        bool battlePassCounts; ///< as the gold pass does
    };
    explicit MenuMode_Challenge(const Layout& layout) : layout(layout) {}
    MenuMode_Challenge();

    enum TabIDs { challenges, rewards };

    const Layout& GetLayout() const { return layout; }
    const UIElementCollection_Challenge& Elements() const { return elements; }
    /// Whether he may claim the rewards of the second line.
    bool HasPass() const;
    /// That with which the screen began.
    bool IsSeasonOn() const;

    void ShowTab(TabIDs tab, bool show);
    void OnClickGoldPass();
    /// The points or rewards that he has are others now.
    void OnClaimed() { shownSecond = -1; }

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    bool CanBeginTransitionIn() override { return !beginning; }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {layout.asset}; }

private:
    Task<> Open();
    Task<> TryCollectDailyPoints();
    void OnClickClose();
    void SelectTab(int tab);
    void UpdateStatusBar();
    void UpdateNotifications();
    void ColorizeUI();

    const Layout layout;
    bool beginning = false;
    std::optional<ChallengeSeason> season; ///< with which it began
    std::vector<ChallengeRewards::Rank> ranks;
    std::vector<TabIDs> showingTabs;

    // As it's shown.
    std::int64_t shownSecond = -1;
    std::int32_t shownCards = -1;
    bool hasPass = false;
    bool hasBattlePass = false;
};

/// The one that the map opens.
class MenuMode_Challenge_B final : public MenuMode_Challenge
{
public:
    MenuMode_Challenge_B();
};
