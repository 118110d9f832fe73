/*
 * Fills a large panel's header, picture, progress and footer. The text at the left below the title
 * has two uses: PopulateHeaderSubText writes a plain text there and clears energyCommodity, while
 * PopulateHeaderEnergy sets energyCommodity and shows an amount. As long as energyCommodity isn't
 * empty, EachFrame counts energyMonitorTimer down and writes the amount anew about once a second.
 * WhenBound has to run before either, as it keeps the text's first colour for the plain use.
 */
#include "ui/widgets/panels/XUIPanelTypeB.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "engine/Time.h"
#include "player/ProfileManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr Color colourProgress = detail::Rgb(0x87EBFF);

Color GreyIf(bool isGreyed, Color colour)
{
    return isGreyed ? SetToGrey(colour) : colour;
}

/// An empty text takes no space.
void ShowText(UITextBlock* textBlock, const std::string& text)
{
    SafeUI::SetText(textBlock, text);
    SafeUI::SetVisibility(textBlock, text.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
}

void ShowSprite(UIImage* image, const std::string& sprite)
{
    if (!image)
        return;
    // With an empty name the image collapses and keeps its last sprite.
    if (!sprite.empty())
        image->SetAtlasSprite(sprite);
    image->SetVisibility(sprite.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
}

} // namespace

void XUIPanelTypeB::WhenBound()
{
    XUIPanelNotifying::WhenBound();
    // Kept because PopulateHeaderEnergy gives this text the colour of the commodity.
    if (uiTextBlockHeaderSubLeft)
        colourSubText = uiTextBlockHeaderSubLeft->GetFontColour();
    picture->Bind(*uiImageMain, *uiImageMainPrevious);
    HideProgress();
}

// ---- The header

void XUIPanelTypeB::PopulateHeader(const std::string& title)
{
    SafeUI::SetText(uiTextBlockHeaderTitle, title);
    // This ends the display of energy too, so PopulateHeaderEnergy has to be called after
    // PopulateHeader.
    PopulateHeaderSubText("");
}

void XUIPanelTypeB::PopulateHeaderSubText(const std::string& subText)
{
    // Otherwise EachFrame would soon write an amount over the plain text.
    energyCommodity.clear();
    SafeUI::SetColour(uiTextBlockHeaderSubLeft, colourSubText);
    ShowText(uiTextBlockHeaderSubLeft, subText);
    ShowText(uiTextBlockHeaderSubRight, "");
    ShowSprite(uiImageHeader, "");
}

void XUIPanelTypeB::PopulateHeaderEnergy(const std::string& commodity, bool showAsGreyed)
{
    const auto* definition = CardDefinitionManager::CardDefinition<CommodityCardDefinition>(commodity);
    // For an unknown commodity the header stays as it was, including an energy display from
    // before.
    if (!definition)
        return;
    energyCommodity = commodity;
    // Magenta stands in if the definition's colour can't be converted.
    SafeUI::SetColour(uiTextBlockHeaderSubLeft, GreyIf(showAsGreyed, ConvertArrayToColour(definition->colour).value_or(Color{1, 0, 1, 1})));
    ShowEnergy();
    ShowText(uiTextBlockHeaderSubRight, TextManager::Msg("TX_ENERGY_CapAndDivider", {{"<VALUE>", FormatNumber(definition->produceCap)}}));
    // A commodity "Food" gets the sprite "MET_Food", but all greyed ones share a single sprite.
    ShowSprite(uiImageHeader, showAsGreyed ? "MET_Stamina_Empty" : "MET_" + commodity);
}

void XUIPanelTypeB::ShowEnergy()
{
    // Set before the check for a profile, so that without one the next try comes after a second
    // and not in each frame.
    energyMonitorTimer = 1;
    // Rounded down, so 4.9 shows as 4 until the fifth is complete.
    if (ProfileManager::ValidInstance())
        ShowText(uiTextBlockHeaderSubLeft,
                 FormatNumber(std::int64_t(std::floor(ProfileManager::Instance()->CommodityProduction(energyCommodity)))));
}

void XUIPanelTypeB::EachFrame()
{
    if (energyCommodity.empty())
        return;
    // Unscaled time, so the amount stays up to date even if game time is slowed or stopped.
    energyMonitorTimer -= Time::unscaledDelta;
    if (energyMonitorTimer < 0)
        ShowEnergy();
}

// ---- The picture

void XUIPanelTypeB::ColourImage(bool showAsGreyed)
{
    for (UIImage* image : {uiImageMain.Get(), uiImageMainPrevious.Get()})
        if (image)
            image->SetVertexColour(SetRGB(image->GetVertexColour(), showAsGreyed ? colourOff : Color::white));
}

// ---- Progress

void XUIPanelTypeB::ShowProgress(float ratio, bool showAsGreyed)
{
    if (!uiElementProgress)
        return;
    // A ratio of 1.3 gives 1, and -0.2 gives 0.
    const float shown = ratio > 0 ? std::min(ratio, 1.f) : 0; // Also if it's no number, as of none out of none.
    const Color colour = GreyIf(showAsGreyed, colourProgress);
    if (uiImageProgress)
        uiImageProgress->SetFillAmount(shown);
    SafeUI::SetColour(uiImageProgress, colour);
    // Rounded to the nearest whole: 0.456 gives 46, and 0.996 already gives 100 though the bar
    // isn't quite full.
    SafeUI::SetText(uiTextBlockProgress, FormatNumberAsPercentage(std::lround(shown * 100)));
    SafeUI::SetColour(uiTextBlockProgress, colour);
    uiElementProgress->SetVisibility(VisibilityType::Visible);
}

void XUIPanelTypeB::HideProgress()
{
    // Hidden and not Collapsed as the footer is, so it keeps its space in the layout.
    SafeUI::SetVisibility(uiElementProgress, VisibilityType::Hidden);
}

// ---- The footer

void XUIPanelTypeB::ShowFooter(const std::string& text1, const std::string& text2, const std::string& icon)
{
    SetFooterText1(text1);
    SetFooterText2(text2);
    SetFooterIcon(icon);
}

void XUIPanelTypeB::SetFooterText1(const std::string& text)
{
    ShowText(uiTextBlockFooterLine1, text);
}

void XUIPanelTypeB::SetFooterText2(const std::string& text)
{
    ShowText(uiTextBlockFooterLine2, text);
}

void XUIPanelTypeB::SetFooterIcon(const std::string& icon)
{
    ShowSprite(uiImageFooter, icon);
    // Of the three footer setters only this one makes the footer visible, even with an empty icon.
    // After HideFooter, new texts alone don't bring it back.
    SafeUI::SetVisibility(uiElementFooter, VisibilityType::Visible);
}

void XUIPanelTypeB::HideFooter()
{
    SafeUI::SetVisibility(uiElementFooter, VisibilityType::Collapsed);
}

#include "ui/widgets/panels/XUIPanelTypeB.described.h"
