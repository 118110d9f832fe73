/*
 * Keeps the level, the bar, the amount and the icon of the player's experience up to date.
 * WhenEnabled starts the ExperienceFollower and draws the first state. After that, EachFrame
 * redraws only in frames in which Follow returns true. The values shown last are kept, so that
 * texts are written only on a change, and a change of the amount makes the icon pulse.
 */
#include "ui/widgets/players/XUICommodityXP.h"

#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/BlackSpotMask.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/options/GridShares.h"

UIElement* XUICommodityXP::GetAttractor() const
{
    return uiElementAttractor ? uiElementAttractor.Get() : GetSceneObject().GetComponent<UIElement>();
}

void XUICommodityXP::WhenEnabled()
{
    experience.Begin();
    // It takes both the flag in the profile and the bit for the top strip in the tuning mask.
    const bool hasBlackSpot =
        ProfileManager::Instance()->GetProfile().specere && (MetaConstsManager::metaConsts->uiBlackSpotMask & bsMaskTopStrip) != 0;
    if (uiImage)
        uiImage->SetAtlasSprite(hasBlackSpot ? "MET_BlackSpot" : "MET_Commodity_XP");
    SetShare(uiGridProgressLayout, experience.GetFill());
    ShowLevel();
    // Makes the next ShowAmount write its text, and keeps it from pulsing, since that is no gain.
    prevProgressToNextLevel = prevRequiredXPForNextLevel = -1;
    pulse.Cancel();
    // A cancelled pulse may have left the icon large and bright, so this puts it back to normal.
    Pulse(1);
}

void XUICommodityXP::EachFrame()
{
    if (!experience.Follow())
        return;
    SetShare(uiGridProgressLayout, experience.GetFill());
    if (experience.GetLevel() != displayedXPLevel)
        ShowLevel();
    ShowAmount();
    SafeUI::SetVisibility(uiImageChest,
                          experience.IsRewardWaiting() ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    if (notifyIcon)
        notifyIcon->Show(experience.HasNews(), XUINotifyIcon::Badge::Red);
}

void XUICommodityXP::ShowLevel()
{
    displayedXPLevel = experience.GetLevel();
    SafeUI::SetText(uiTextBlockLevel, TextManager::Msg("TX_TOPSTRIP_PlayerLevel", {{"<VALUE>", FormatNumber(displayedXPLevel)}}));
}

void XUICommodityXP::ShowAmount()
{
    const XPProgress& progress = experience.GetProgress();
    // Both numbers count, as the text shows both.
    if (progress.progressToNextLevel == prevProgressToNextLevel && progress.requiredXPForNextLevel == prevRequiredXPForNextLevel)
        return;
    SafeUI::SetText(uiTextBlockAmount,
                    TextManager::Msg("TX_TOPSTRIP_PlayerXP", {{"<VALUE>", FormatNumberToMinimal(progress.progressToNextLevel)},
                                                              {"<MAX>", FormatNumberToMinimal(progress.requiredXPForNextLevel)}}));
    // A pulse that runs already goes on to its end instead of starting again with each change.
    if (uiImage && prevProgressToNextLevel >= 0 && !pulse.IsRunning())
        pulse = Tween::Start<float>(GetSceneObject(), {.to = 1, .duration = 1, .step = Bind<&XUICommodityXP::Pulse>(this)});
    prevProgressToNextLevel = progress.progressToNextLevel;
    prevRequiredXPForNextLevel = progress.requiredXPForNextLevel;
}

/// Five times, the icon is larger and brighter, and goes back. At the end it is as usual.
void XUICommodityXP::Pulse(float progress)
{
    // Each fifth of the time takes part from 0 to 1. At progress 0.3, 1.5 gives part 0.5, so
    // brightness 1.5 and scale 1.2. The end is a case of its own, because fmod(5, 1) is 0 and
    // would leave the icon at its largest.
    const float part = progress < 1 ? std::fmod(progress * 5, 1.f) : 1;
    const float brightness = std::lerp(2.f, 1.f, part);
    SafeUI::SetColour(uiImage, {brightness, brightness, brightness, 1});
    for (UIImage* image : {uiImage.Get(), uiImageMask.Get()})
        if (image)
            image->SetScale(Vector2::one * std::lerp(1.4f, 1.f, part));
}

#include "ui/widgets/players/XUICommodityXP.described.h"
