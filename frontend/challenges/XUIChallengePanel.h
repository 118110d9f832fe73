// XUIChallengePanel.h: a challenge in the lists of the season's screen: what is to be done, how far the player is, and its points.
#pragma once

#include "engine/Math.h"
#include "frontend/challenges/ChallengeManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class MenuMode_Challenge;
class TimelineController;
class UIBorder;
class UIImage;
class XUIButtonHelper;

/// Its template decides what it's like. One with an action button collects the points, or leads to where the challenge can be done. One
/// without it is a tile with a picture, which counts up what the player has done since he was here last.
class XUIChallengePanel final : public Widget
{
    REFLECTED_OBJECT(XUIChallengePanel)

public:
    /// The number is that of the tiles before it that are in progress: they begin to count one after the other.
    void Show(MenuMode_Challenge& newHost, SeasonChallenge newChallenge, int number = 0);
    /// A frame of its motion. Returns whether it goes on.
    bool Move();
    /// Returns whether it was locked until now.
    bool ShowIfOpened();

    const SeasonChallenge& GetChallenge() const { return challenge; }
    bool IsLocked() const { return challenge.IsLocked(); }
    /// Whether he has seen it complete before.
    bool IsKnownComplete() const;
    bool RewardCollected() const;
    bool RewardWaiting() const;
    bool IsInProgress() const { return state == State::Updating || state == State::Updated; }
    UIElement& GetUIElement() const { return GetSceneObject().RequireComponent<UIElement>(); }

    Ref<UITextBlock> uiTextBlockPoints;
    Ref<UIElement> uiGridActive;
    Ref<UIImage> uiImageProgressFill;
    Ref<UITextBlock> uiTextBlockActiveProgress;
    Ref<UIElement> uiGridCompleted;
    Ref<UITextBlock> uiTextBlockCompletedProgress;
    Ref<TimelineController> timeline; ///< "Updating" while it counts, "Complete" at the end

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockDescription;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonAction;

    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonPanel; ///< explains it
    MARKED(SafeUIAttribute) Ref<UIElement> uiGridLocked;
    MARKED(SafeUIAttribute) Ref<UIElement> uiGridPoints;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderEdge;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageChallenge;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImagePoints;

protected:
    void WhenBound() override;

private:
    enum class State { Locked, Updating, Updated, Completing, Completed };

    /// With what he had when he was here last, if it's to count up.
    void ShowState(bool countsUp);
    bool IsMoving() const { return state == State::Updating || state == State::Completing; }
    void ShowProgress(float progress) const;
    void SetColours(Color edge, Color image, Color points) const;
    void CountUp();
    void Complete();
    /// Where the challenge can't be done yet, as a lesson has to come first.
    bool IsLinkOpen() const;

    void OnClickAction();
    Task<> CollectPoints();
    void FollowLink() const;
    void Explain();

    MenuMode_Challenge* host = nullptr;
    SeasonChallenge challenge;
    State state = State::Locked;
    float progressTime = 0; ///< in seconds since its motion began; below 0 it waits
    XUIImageLoader imageLoader;
};
