/*
 * Fills a one-line summary of a cartel, in a long and a short form. The long form builds on the
 * short one, which collapses the access and trophy parts, and then shows them again. Parts reached
 * through SafeUI or a null check may be absent from a template; the icon, the name and the member
 * count must be there.
 */
#include "frontend/cartels/search/XUIPanelCartelInfo.h"

#include "frontend/cartels/XUICartelIcon.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

const char* GetCartelAccessSprite(MetaCartelAccess access)
{
    return access == MetaCartelAccess::InviteOnly ? "MET_Icon_Padlock_Closed" : "MET_Icon_Padlock_Open";
}

void XUIPanelCartelInfo::WhenBound()
{
    // Switches the button off until an action is given. One that was set before binding is lost
    // here.
    SetAction({});
}

void XUIPanelCartelInfo::SetAction(Callback<void()> newAction)
{
    action = std::move(newAction);
    if (!buttonAction)
        return;
    buttonAction->SetActive(static_cast<bool>(action)); // Or what lies below it couldn't be touched.
    buttonAction->WhenClicked(action);
}

void XUIPanelCartelInfo::Populate(const MetaCartel& cartel)
{
    // Must come first, as it collapses the parts that are made visible below.
    Populate(cartel.icon, cartel.name.text, cartel.numMembers);
    if (uiImageType)
        uiImageType->SetAtlasSprite(GetCartelAccessSprite(cartel.access));
    SafeUI::SetVisibility(uiElementType, Visible);
    SafeUI::SetText(uiTextBlockTrophies, FormatNumber(cartel.trophies));
    SafeUI::SetVisibility(uiElementTrophies, Visible);
}

void XUIPanelCartelInfo::Populate(std::int32_t icon, const std::string& name, std::int32_t numMembers)
{
    cartelIcon->Show(icon);
    // Players write the name, so tags in it are escaped rather than taken as markup.
    uiTextBlockName->SetText(UITextBlock::EscapeTags(name, true));
    // With 12 members and a limit of 50 it reads "12/50".
    uiTextBlockMembers->SetText(
        fmt::format("{}/{}", FormatNumber(numMembers), FormatNumber(MetaConstsManager::metaConsts->cartelMaxMembers)));
    SafeUI::SetVisibility(uiElementType, Collapsed);
    SafeUI::SetVisibility(uiElementTrophies, Collapsed);
}

void XUIPanelCartelInfo::SetVisibility(UIElement::VisibilityType visibility)
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(visibility);
}

void XUIPanelCartelInfo::CleanUp()
{
    cartelIcon->CleanUp();
}

#include "frontend/cartels/search/XUIPanelCartelInfo.described.h"
