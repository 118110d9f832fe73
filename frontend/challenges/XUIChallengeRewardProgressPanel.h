// XUIChallengeRewardProgressPanel.h: a piece of the season's road.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIImage;

class XUIChallengeRewardProgressPanel final : public Widget
{
    REFLECTED_OBJECT(XUIChallengeRewardProgressPanel)

public:
    struct Setup {
        bool rewardUp = false; ///< on which of its sides there is something
        bool rewardDown = false;
        std::string label = {}; ///< of a reward; empty for the road between two
    };
    void Populate(const Setup& setup);
    /// From 0 to 1.
    void SetFill(float fill) const;
    /// A reward that was reached stays so.
    void ShowCompleted();
    UIElement& GetUIElement() const { return GetSceneObject().RequireComponent<UIElement>(); }

    Ref<UIImage> uiImageFill;
    Ref<UIElement> uiGridPoints;
    Ref<UITextBlock> uiTextBlockPoints;
    Ref<UIElement> uiGridComplete;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementCompleteTop; ///< marks towards the rewards
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementCompleteBot;
    std::vector<Ref<UIImage>> uiImageRoadImages; ///< without a reward, with one above, with one below, and with both

    bool hidesPoints = false; ///< once they are reached

private:
    bool hasReward = false;
};
