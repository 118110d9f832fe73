/*
 * Shows one piece of road with its label, side marks and fill, where Populate has to come first
 * because ShowCompleted does nothing until a non-empty label has been set.
 */
#include "frontend/challenges/XUIChallengeRewardProgressPanel.h"

#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

void ShowIf(UIElement* element, bool show)
{
    SafeUI::SetVisibility(element, show ? VisibilityType::Visible : VisibilityType::Hidden);
}

} // namespace

void XUIChallengeRewardProgressPanel::Populate(const Setup& setup)
{
    hasReward = !setup.label.empty();
    ShowIf(uiGridComplete, false);
    ShowIf(uiGridPoints, hasReward);
    uiTextBlockPoints->SetText(setup.label);
    ShowIf(uiElementCompleteTop, setup.rewardUp);
    ShowIf(uiElementCompleteBot, setup.rewardDown);
    // Each side adds its own bit, giving 0 for none, 1 for above, 2 for below and 3 for both. The
    // order of uiImageRoadImages has to match.
    const std::size_t road = (setup.rewardUp ? 1 : 0) + (setup.rewardDown ? 2 : 0);
    for (std::size_t i = 0; i < uiImageRoadImages.size(); ++i)
        ShowIf(uiImageRoadImages[i], i == road);
}

void XUIChallengeRewardProgressPanel::SetFill(float fill) const
{
    uiImageFill->SetFillAmount(fill);
    ShowIf(uiImageFill, fill > 0);
}

void XUIChallengeRewardProgressPanel::ShowCompleted()
{
    if (!hasReward)
        return;
    ShowIf(uiGridComplete, true);
    ShowIf(uiGridPoints, !hidesPoints);
}

#include "frontend/challenges/XUIChallengeRewardProgressPanel.described.h"
