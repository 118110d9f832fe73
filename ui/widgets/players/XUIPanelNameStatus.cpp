/*
 * Shows a player's name and switches the marks beside it. Both marks are off from binding until a
 * caller turns them on, and each call decides anew whether its mark shows.
 */
#include "ui/widgets/players/XUIPanelNameStatus.h"

#include "cards/VIPManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIColourContainers.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"

namespace
{

void Show(UIElement* mark, bool isShown)
{
    SafeUI::SetVisibility(mark, isShown ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

} // namespace

void XUIPanelNameStatus::WhenBound()
{
    ShowVIP(false);
    ShowBS(false);
}

void XUIPanelNameStatus::SetPlayerName(const std::string& newName)
{
    name = newName;
    // Only the text on the screen is escaped. GetPlayerName returns the name as it was given, so
    // callers can compare it with other names.
    uiTextBlockName->SetText(UITextBlock::EscapeTags(name, false));
}

void XUIPanelNameStatus::SetNameColour(Color colour)
{
    uiTextBlockName->SetFontColour(colour);
}

void XUIPanelNameStatus::ShowVIP(bool isVIP)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Either of the two badge settings is enough, but VIPs must be enabled as well.
    const bool isShown =
        isVIP && VIPManager::Instance()->GetIsEnabled() && (consts.uiVIPShowBadgeForPlayer || consts.uiVIPShowBadgeForOthers);
    Show(uiImageVIP, isShown);
    Show(uiBorderVIPBackground, isShown);
    // The colour scheme is asked for only if the badge shows. Without one, the background keeps
    // its colour.
    if (const UIColourContainerChat* colours = isShown ? GetChatColourScheme() : nullptr)
        SafeUI::SetColour(uiBorderVIPBackground, colours->colourVIPBackground);
}

void XUIPanelNameStatus::ShowBS(bool hasBS)
{
    Show(uiImageBlackSpot, hasBS);
}

#include "ui/widgets/players/XUIPanelNameStatus.described.h"
