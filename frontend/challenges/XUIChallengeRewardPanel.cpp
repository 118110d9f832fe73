/*
 * Shows one reward of the season as a card and lets the player claim it. Show stores the line and
 * the points, which together identify the reward when its claim is looked up or requested.
 * SetProgress then opens or locks it as the road fills, and Refresh brings the button, the padlock
 * and the card into line with that. A click on the button, or closing the card's preview, leads to
 * OnClickClaim, which starts the claim or offers the pass.
 */
#include "frontend/challenges/XUIChallengeRewardPanel.h"

#include "cards/FriendlyIDData.h"
#include "engine/World.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/challenges/ChallengeClaims.h"
#include "frontend/challenges/ChallengeManager.h"
#include "frontend/challenges/MenuMode_Challenge.h"
#include "timeline/TimelineController.h"
#include "ui/render/UIImage.h"
#include "ui/widgets/XUIButtonHelper.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

void ShowIf(UIElement* element, bool show)
{
    SafeUI::SetVisibility(element, show ? VisibilityType::Visible : VisibilityType::Hidden);
}

} // namespace

void XUIChallengeRewardPanel::WhenBound()
{
    buttonClaim->WhenClicked(Bind<&XUIChallengeRewardPanel::OnClickClaim>(this));
}

void XUIChallengeTile::ShowBackground(std::size_t background) const
{
    // With 3 backgrounds, number 7 shows the one at index 1. An empty list skips the loop, so
    // nothing is divided by 0.
    for (std::size_t i = 0; i < uiImageBackgrounds.size(); ++i)
        ShowIf(uiImageBackgrounds[i], i == background % uiImageBackgrounds.size());
}

void XUIChallengeRewardPanel::Show(const RewardTier& tier, MenuMode_Challenge* newHost, std::size_t background)
{
    host = newHost;
    line = tier.vip ? ChallengeLine::Pass : ChallengeLine::Free;
    points = tier.points;
    ShowBackground(background);
    card = &XUIMiniCard::Create(uiElementReward->GetTransform());
    card->SetSizeFromWidth(cardWidth);
    const FriendlyIDData reward(tier.reward);
    card->Populate(reward);
    if (reward.cardID.starts_with("commodity"))
        card->HideCount(); // It stands on its picture already.
    card->HideEquipped();
    card->HideIconRank();
    card->HideXP(); // That is of the promised card, which counts none of the player's copies.
    card->HideNew();
    card->HideFooter();
    card->EnableClick(Bind(this, [](XUIChallengeRewardPanel& self, UIControl&) { self.OnClickCard(); }));
    Refresh();
}

bool XUIChallengeRewardPanel::IsClaimed() const
{
    return ChallengeManager::Instance()->GetProfileChallengeData().RewardClaimed(line, points);
}

void XUIChallengeRewardPanel::Refresh()
{
    const bool isClaimed = IsClaimed();
    // On the screen the host decides, since its layout may let the battle pass count too. In a
    // dialog only the gold pass does.
    const bool isLocked = line == ChallengeLine::Pass && !(host ? host->HasPass() : ChallengeManager::HasGoldPass());
    ShowIf(uiGridClaimed, isClaimed);
    ShowIf(uiGridLocked, isLocked);
    ShowIf(uiElementHideClaim, !isLocked);
    buttonClaim->SetActive(CanClaim());
    if (card)
        card->SetGreyedOut(isClaimed);
}

bool XUIChallengeRewardPanel::SetProgress(float score, bool showUnlock)
{
    const bool wasReached = std::exchange(isReached, score >= static_cast<float>(points));
    const bool isNew = isReached && !wasReached && showUnlock && !IsClaimed();
    // For a reward at 500 points, a score of 480 plays "Locked". Reaching 500 with showUnlock
    // plays "ShowUnlock" and returns true. At 520 the range shown is kept, so the unlocking isn't
    // cut off or played again. A reward already claimed, or reached without showUnlock, goes
    // straight to "Unlocked".
    const std::string range = !isReached ? "Locked" : isNew ? "ShowUnlock" : wasReached ? shownRange : "Unlocked";
    if (range != shownRange) {
        shownRange = range;
        timeline->PlayRange(range);
        Refresh();
    }
    return isNew;
}

void XUIChallengeRewardPanel::OnClickCard()
{
    // Closing it does what the button does. Without tabs that shows only to who may claim.
    card->PreviewCardFullScreen(CanClaim() && (line == ChallengeLine::Free || host->HasPass() || host->GetLayout().hasTabs)
                                    ? Bind<&XUIChallengeRewardPanel::OnClickClaim>(this)
                                    : Callback<void()>());
}

void XUIChallengeRewardPanel::OnClickClaim()
{
    // CanClaim is tested first because it is false without a host, which the later tests use.
    if (!CanClaim() || IsClaimingChallenges() || !host->IsSeasonOn()) // Its end also closes the preview.
        return;
    if (line == ChallengeLine::Pass && !host->HasPass()) {
        host->OnClickGoldPass();
        return;
    }
    World::StartTask(ClaimChallengeReward(line, points, Bind(this, [](XUIChallengeRewardPanel& self) {
                                              if (!self.buttonClaim)
                                                  return; // The screen has gone.
                                              self.Refresh();
                                              self.host->OnClaimed();
                                          })));
}

#include "frontend/challenges/XUIChallengeRewardPanel.described.h"
