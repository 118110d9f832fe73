/*
 * Sets the text and colours of a round's result and plays its timeline, while isShown makes Hide
 * play its range only after a Show, and once.
 */
#include "pvp/hud/PVPWinLoseHUD.h"

#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"

void PVPWinLoseHUD::Show(bool win, const std::string& infoText)
{
    uiTextBlockWinLose->SetText(TextManager::Msg(win ? "TX_INGAME_PVP_Win" : "TX_INGAME_PVP_Lose"));
    uiTextBlockWinLoseInfo->SetText(win ? infoText : "");
    for (UIImage* image : uiImagesWinLose)
        SafeUI::SetRGBGeneric(image, win ? colourWin : colourLose);
    // Texts and colours are set before this, so the animation starts with the new result.
    timelineWinLose->PlayRange("Play", true);
    isShown = true;
}

void PVPWinLoseHUD::PlayDefault()
{
    timelineWinLose->PlayRange("Default", true);
    isShown = false;
}

void PVPWinLoseHUD::Hide()
{
    if (std::exchange(isShown, false)) // It would show for as long as it takes to go.
        timelineWinLose->PlayRange("Hide", true);
}

#include "pvp/hud/PVPWinLoseHUD.described.h"
