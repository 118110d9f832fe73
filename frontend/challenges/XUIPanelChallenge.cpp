/*
 * Fills the large challenge panel and keeps its colours in step with the player's pass. Texts and
 * badge change only when Populate is called, while the pass is compared in each frame and the skin
 * written only on a change. A second, independent component shrinks one element while another is
 * too low.
 */
#include "frontend/challenges/XUIPanelChallenge.h"

#include "frontend/challenges/ChallengeManager.h"
#include "frontend/challenges/XUIPanelChallengeMini.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

void XUIPanelChallenge::WhenBound()
{
    buttonPanel->WhenClicked(Bind(&VisitChallenges));
    if (notifyIcon)
        notifyIcon->Hide(true);
}

void XUIPanelChallenge::Populate() const
{
    uiTextBlockHeader->SetText(TextManager::Msg("TX_CHLNG_Panel_Title"));
    uiTextBlockDetails->SetText(TextManager::Msg("TX_CHLNG_Panel_Info"));
    ChallengeManager& challenges = *ChallengeManager::Instance();
    challenges.RefreshProfileChallengeState();
    if (!notifyIcon)
        return;
    // Waiting rewards come before a new season: 2 of them show a badge with 2, and only without
    // any does a new season bring one, without its count.
    if (const int count = challenges.CountRewardsWaiting(true); count > 0)
        notifyIcon->Show(count, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
    else if (IsSeasonNew())
        notifyIcon->Show(1, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions{.showActualCount = false});
    else
        notifyIcon->Hide(true);
}

void XUIPanelChallenge::EachFrame()
{
    SkinForGoldPass();
}

void XUIPanelChallenge::SkinForGoldPass()
{
    const bool hasPass = ChallengeManager::HasGoldOrBattlePass();
    // isGold is empty at first and then equals neither true nor false, so the first frame applies
    // a skin in any case.
    if (isGold == hasPass)
        return;
    isGold = hasPass;
    const Skin& skin = hasPass ? gold : silver;
    uiBorderHeader->SetVertexColour(skin.header);
    uiBorderOutline->SetVertexColour(skin.outline);
    uiBorderGlow->SetVertexColour(skin.glow);
    uiImageLogo->SetAtlasSprite(skin.logo);
}

void ScaleChallengePanel::EachFrame()
{
    if (!uIElementToMeasure || !uIElementToScale)
        return;
    // Dividing by the scalar gives layout units: a rendered height of 1200 at a scalar of 2 is
    // 600, below the default 640, so the scale becomes 0.95.
    const bool isTooLow = uIElementToMeasure->GetRenderSize().height / UIManager::GetDefinitionScalar() < minHeight;
    const float scale = isTooLow ? scaleFactor : 1;
    uIElementToScale->SetScale({scale, scale});
}

#include "frontend/challenges/XUIPanelChallenge.described.h"
