/*
 * Draws a value within a range as a bar and a text. The setters store what they are given and mark
 * the bar as out of date; EachFrame then repaints once, however many of them were called since the
 * last frame. Colours, sprite and visibility bypass this and apply at once.
 */
#include "ui/widgets/options/XUIProgressBar.h"

#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/options/GridShares.h"

void XUIProgressBar::SetRange(double min, double max)
{
    // Adds to the flag rather than setting it, so an unchanged range doesn't cancel a repaint that
    // another setter has asked for.
    needsToRepaint |= min != rangeMin || max != rangeMax;
    rangeMin = min;
    rangeMax = max;
}

void XUIProgressBar::SetValue(double newValue)
{
    needsToRepaint |= newValue != value;
    value = newValue;
}

void XUIProgressBar::SetTextTemplate(const std::string& textTemplate)
{
    needsToRepaint |= textTemplate != valueTextTemplate;
    valueTextTemplate = textTemplate;
}

void XUIProgressBar::EachFrame()
{
    if (std::exchange(needsToRepaint, false))
        Repaint();
}

void XUIProgressBar::Repaint()
{
    const double range = rangeMax - rangeMin;
    // The range may run downwards, but std::clamp needs its lower bound first. From 10 to 0 with a
    // value of 4, the share is (4 - 10) / -10 = 0.6.
    const double shown = std::clamp(value, std::min(rangeMin, rangeMax), std::max(rangeMin, rangeMax));
    const float share = range != 0 ? static_cast<float>((shown - rangeMin) / range) : 0;
    if (uiImageValue)
        uiImageValue->SetFillAmount(share);
    SetShare(uiGridValueLayout, share);
    // Without a range the bar has been emptied above, and the text stays as it was.
    if (range == 0 || !uiTextBlockValue)
        return;
    const auto format = [this](double number) {
        const auto whole = static_cast<std::int64_t>(number);
        if (useMinimalNumbers)
            return FormatNumberToMinimal(whole);
        // Whole numbers are written without decimals: 3.0 goes through FormatNumber, 2.5 through
        // FormatFPNumber. The minimal form above drops the fraction.
        return static_cast<double>(whole) == number ? FormatNumber(whole) : FormatFPNumber(static_cast<float>(number));
    };
    std::string text = valueTextTemplate;
    ReplaceAll(text, "<VALUE>", format(shown));
    ReplaceAll(text, "<MAX>", format(rangeMax));
    uiTextBlockValue->SetText(text);
}

void XUIProgressBar::SetVisibility(UIElement::VisibilityType visibility)
{
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), visibility);
}

void XUIProgressBar::ShowText(bool show)
{
    SafeUI::SetActive(uiTextBlockValue, show);
}

void XUIProgressBar::SetTextColour(Color colour)
{
    SafeUI::SetColour(uiTextBlockValue, colour);
}

void XUIProgressBar::SetValueBarColour(Color colour)
{
    SafeUI::SetColour(uiImageValue, colour);
    SafeUI::SetColour(uiBorderValue, colour);
}

void XUIProgressBar::SetValueBarAtlasSprite(const std::string& sprite)
{
    if (uiImageValue)
        uiImageValue->SetAtlasSprite(sprite);
}

#include "ui/widgets/options/XUIProgressBar.described.h"
