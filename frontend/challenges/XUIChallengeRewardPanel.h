// XUIChallengeRewardPanel.h: a reward beside the season's road, which the player claims there once he has come so far.
#pragma once

#include "frontend/challenges/ChallengeState.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class MenuMode_Challenge;
class TimelineController;
class UIImage;
class XUIButtonHelper;
class XUIMiniCard;
struct RewardTier;

/// A place beside the road. By itself it is an empty one.
class XUIChallengeTile : public Widget
{
    REFLECTED_OBJECT(XUIChallengeTile)

public:
    /// Of several backgrounds it has the one of that number, round and round.
    void ShowBackground(std::size_t background) const;

    MARKED(SafeUIAttribute) std::vector<Ref<UIImage>> uiImageBackgrounds;
};

class XUIChallengeRewardPanel final : public XUIChallengeTile
{
    REFLECTED_OBJECT(XUIChallengeRewardPanel)

public:
    /// Without a host, as in a dialog, it only shows the reward. Of several backgrounds it has the one of that number.
    void Show(const RewardTier& tier, MenuMode_Challenge* newHost, std::size_t background = 0);
    /// The road is filled up to that score. Returns whether that has just opened the reward.
    bool SetProgress(float score, bool showUnlock);
    /// What the player has is something else now.
    void Refresh();
    UIElement& GetUIElement() const { return GetSceneObject().RequireComponent<UIElement>(); }

    Ref<UIElement> uiElementReward; ///< the card stands in it
    Ref<XUIButtonHelper> buttonClaim;
    Ref<UIElement> uiGridClaimed;
    Ref<TimelineController> timeline;                          ///< "Locked", "ShowUnlock" and "Unlocked"
    MARKED(SafeUIAttribute) Ref<UIElement> uiGridLocked;       ///< the padlock, for who lacks the pass
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementHideClaim; ///< the face of the button. Without it, that still offers the pass

    float cardWidth = 100; ///< in layout units

protected:
    void WhenBound() override;

private:
    bool IsClaimed() const;
    bool CanClaim() const { return host && isReached && !IsClaimed(); }
    void OnClickCard();
    void OnClickClaim();

    MenuMode_Challenge* host = nullptr;
    ChallengeLine line = ChallengeLine::Free;
    std::int32_t points = 0;
    bool isReached = false;
    std::string shownRange;
    Ref<XUIMiniCard> card;
};
