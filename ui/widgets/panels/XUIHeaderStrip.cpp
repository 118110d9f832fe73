/*
 * Fills and hides the parts of a header, and fades its details in. WhenBound collapses the number,
 * type, picture, menu and XP grid, and the Show methods bring the parts back one by one. The fade
 * keeps no clock: EachFrame reads the alpha of the name's colour, raises it, and writes the result
 * to name, type and picture alike.
 */
#include "ui/widgets/panels/XUIHeaderStrip.h"

#include "engine/Time.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

using VisibilityType = UIElement::VisibilityType;

void XUIHeaderStrip::WhenBound()
{
    SafeUI::SetVisibility(uiGridXP, VisibilityType::Collapsed);
    HideImage1();
    HideNumber();
    HideType();
    HideMenu();
}

// ---- Content

void XUIHeaderStrip::ShowName(const std::string& name)
{
    uiTextBlockName->SetText(name);
    uiTextBlockName->SetVisibility(VisibilityType::Visible);
}

void XUIHeaderStrip::ShowNumber(const std::string& number)
{
    uiTextBlockNumber->SetText(number);
    uiTextBlockNumber->SetVisibility(VisibilityType::Visible);
}

void XUIHeaderStrip::ShowType(const std::string& type)
{
    uiTextBlockType->SetText(type);
    uiTextBlockType->SetVisibility(VisibilityType::Visible);
}

void XUIHeaderStrip::ShowImage1(UIAtlas* atlas, const std::string& atlasSprite)
{
    uiImageImage1->SetAtlas(atlas);
    uiImageImage1->SetAtlasSprite(atlasSprite);
    uiGridImage1->SetVisibility(VisibilityType::Visible);
}

void XUIHeaderStrip::ShowPrestigeImage(int level)
{
    // HidePrestigeImage comes here with 0, so 1 is the lowest level that shows.
    SafeUI::SetVisibility(uiGridImage3, level < 1 ? VisibilityType::Collapsed : VisibilityType::Visible);
    SafeUI::SetText(uiTextBlockPrestige, std::to_string(level));
}

void XUIHeaderStrip::ShowMenu(Callback<void()> onClick)
{
    buttonMenu->WhenClicked(std::move(onClick));
    buttonMenu->SetVisibility(VisibilityType::Visible);
}

void XUIHeaderStrip::HideNumber()
{
    uiTextBlockNumber->SetVisibility(VisibilityType::Collapsed);
}

void XUIHeaderStrip::HideType()
{
    uiTextBlockType->SetVisibility(VisibilityType::Collapsed);
}

void XUIHeaderStrip::HideImage1()
{
    uiGridImage1->SetVisibility(VisibilityType::Collapsed);
}

void XUIHeaderStrip::HideMenu()
{
    // The action goes as well as the button, and ShowMenu brings a new one each time.
    buttonMenu->SetEventHandler(nullptr);
    buttonMenu->RemoveEventHandlers();
    buttonMenu->SetVisibility(VisibilityType::Collapsed);
}

// ---- Colours

Color XUIHeaderStrip::GetColourName() const
{
    return uiTextBlockName->GetFontColour();
}

void XUIHeaderStrip::SetColourName(Color colour)
{
    uiTextBlockName->SetFontColour(colour);
}

Color XUIHeaderStrip::GetColourType() const
{
    return uiTextBlockType->GetFontColour();
}

void XUIHeaderStrip::SetColourType(Color colour)
{
    uiTextBlockType->SetFontColour(colour);
}

Color XUIHeaderStrip::GetColourImage1() const
{
    return uiImageImage1->GetVertexColour();
}

void XUIHeaderStrip::SetColourImage1(Color colour)
{
    uiImageImage1->SetVertexColour(colour);
}

void XUIHeaderStrip::SetDetailsAlpha(float alpha)
{
    // Number, level and menu aren't in this list, so they stay as they are during a fade.
    for (UIElement* element : std::initializer_list<UIElement*>{uiImageImage1, uiTextBlockName, uiTextBlockType})
        SafeUI::SetAlphaGeneric(element, alpha);
}

void XUIHeaderStrip::EachFrame()
{
    if (!fadeInDetails)
        return;
    constexpr float duration = 0.15f; ///< in seconds
    // A delta of 0.03 adds 0.2 in a frame, and the cap keeps a long frame from going beyond 1. As
    // the name's colour holds the progress, calling SetColourName with another alpha during a fade
    // makes it go on from there.
    const float alpha = std::min(GetColourName().a + Time::delta / duration, 1.f);
    SetDetailsAlpha(alpha);
    // The fade switches itself off at full alpha. If the name is opaque from the start, that
    // happens in the first frame.
    fadeInDetails = alpha < 1;
}

#include "ui/widgets/panels/XUIHeaderStrip.described.h"
