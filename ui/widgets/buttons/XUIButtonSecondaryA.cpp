/*
 * Fills the optional parts of a button and keeps its colours in step with two flags.
 * ShowHighlighted and ShowDisabled store their flag and let RefreshColouring work out the whole
 * set anew, so the order of these calls doesn't matter. The content setters write straight through
 * to their elements, and EachFrameLate fits the icon's column to the height that layout has given
 * the grid.
 */
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"

#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

void ShowSprite(UIImage* image, const std::string& sprite)
{
    if (!image)
        return;
    // An empty name collapses the image and leaves its former atlas and sprite in place. Otherwise
    // the atlas is looked up by the sprite's name, so callers pass only that name.
    image->SetVisibility(sprite.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
    if (sprite.empty())
        return;
    image->SetType(UIImage::ImageType::Atlas);
    image->SetAtlas(UIAtlas::FindWithSprite(sprite));
    image->SetAtlasSprite(sprite);
}

} // namespace

void XUIButtonSecondaryA::WhenBound()
{
    if (notifyIcon)
        notifyIcon->Hide(true);
    CollapseProgress();
    RefreshColouring();
}

XUIButtonHelper& XUIButtonSecondaryA::GetButton() const
{
    return GetSceneObject().RequireComponent<XUIButtonHelper>();
}

// ---- Colours

void XUIButtonSecondaryA::ShowHighlighted(bool highlighted)
{
    isHighlighted = highlighted;
    RefreshColouring();
}

void XUIButtonSecondaryA::ShowDisabled(bool disabled)
{
    isDisabled = disabled;
    RefreshColouring();
}

void XUIButtonSecondaryA::RefreshColouring()
{
    // This is a copy, so that scaling doesn't pile up in the configured colours from one refresh
    // to the next. Disabled wins: with both flags set, the default colours are taken and scaled by
    // 0.5, and the highlight multipliers are skipped.
    Colours colours = isHighlighted && !isDisabled ? coloursHighlight : coloursDefault;
    if (isDisabled) {
        for (Color* colour :
             {&colours.background, &colours.border, &colours.image, &colours.contents, &colours.contentsDark, &colours.glow})
            *colour = ScaleValue(*colour, 0.5f);
    } else if (isHighlighted) {
        colours.background = ScaleValue(colours.background, backgroundHighlightMultiplier);
        colours.border = ScaleValue(colours.border, borderHighlightMultiplier);
    }
    const auto apply = [](const std::vector<Ref<UIElement>>& elements, Color colour) {
        for (const Ref<UIElement>& element : elements)
            SafeUI::SetColourGeneric(element, colour);
    };
    apply(colouredElementsBackground, colours.background);
    apply(colouredElementsBorders, colours.border);
    apply(colouredElementsImages, colours.image);
    apply(colouredElementsContents, colours.contents);
    apply(colouredElementsContentsDark, colours.contentsDark);
    apply(colouredElementsGlow, colours.glow);
}

// ---- Content

void XUIButtonSecondaryA::SetTitle(const std::string& text)
{
    SafeUI::SetText(uiTextBlockTitle, text);
}

void XUIButtonSecondaryA::SetValue(const std::string& text)
{
    SafeUI::SetText(uiTextBlockValue, text);
}

void XUIButtonSecondaryA::SetValueFontSpacing(UIFont::FontSpacing spacing)
{
    if (uiTextBlockValue)
        uiTextBlockValue->SetFontSpacing(spacing);
}

void XUIButtonSecondaryA::SetTitleImage(const std::string& sprite)
{
    ShowSprite(uiImageTitle, sprite);
}

void XUIButtonSecondaryA::SetValueImage(const std::string& sprite)
{
    ShowSprite(uiImageValue, sprite);
}

void XUIButtonSecondaryA::SetIcon(const std::string& atlasSprite)
{
    ShowSprite(uiImageIcon, atlasSprite);
}

void XUIButtonSecondaryA::SetIconText(const std::string& text)
{
    SafeUI::SetText(uiTextBlockIcon, text);
    SafeUI::SetVisibility(uiTextBlockIcon, text.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
}

void XUIButtonSecondaryA::ShowProgress(float normalised)
{
    if (uiImageProgressFG)
        uiImageProgressFG->SetFillAmount(normalised);
    SafeUI::SetVisibility(uiElementProgress, VisibilityType::Visible);
}

void XUIButtonSecondaryA::HideProgress()
{
    SafeUI::SetVisibility(uiElementProgress, VisibilityType::Hidden);
}

void XUIButtonSecondaryA::CollapseProgress()
{
    SafeUI::SetVisibility(uiElementProgress, VisibilityType::Collapsed);
}

void XUIButtonSecondaryA::SetUserDataString(const std::string& data, int index)
{
    if (index < 0)
        return;
    const auto place = std::size_t(index);
    // The list grows but doesn't shrink here: index 3 on an empty list makes four strings, of
    // which the first three are empty.
    userDataStrings.resize(std::max(userDataStrings.size(), place + 1));
    userDataStrings[place] = data;
}

std::string XUIButtonSecondaryA::GetUserDataString(int index) const
{
    // An index out of range gives the same empty string as one that was skipped, so callers can't
    // tell the two apart.
    return index >= 0 && std::size_t(index) < userDataStrings.size() ? userDataStrings[std::size_t(index)] : "";
}

// ---- Layout

void XUIButtonSecondaryA::SetRowHeights(float title, float info)
{
    if (!uiGridLayout)
        return;
    std::vector<UIGridRow> rows = uiGridLayout->GetRowDefinitions();
    // Row 1, between title and info, keeps its height. A grid with fewer than three rows isn't
    // changed at all.
    if (rows.size() < 3)
        return;
    rows[0].height = {UIGridUnitType::Star, title};
    rows[2].height = {UIGridUnitType::Star, info};
    uiGridLayout->SetRowDefinitions(rows);
}

/// The icon's column is as wide as it is high.
void XUIButtonSecondaryA::EachFrameLate()
{
    // Dividing by the definition scalar turns the rendered height into layout units: 96 at a
    // scalar of 2 makes a column of 48. Without a grid the height is 0, so the next test returns
    // before it reads the columns.
    const float height = uiGridLayout ? uiGridLayout->GetRenderSize().height / UIManager::GetDefinitionScalar() : 0;
    // The last comparison ends the work once the column fits; without it the grid would get new
    // definitions in each frame.
    if (!(height > 0) || uiGridLayout->GetColumnDefinitions().empty() || uiGridLayout->GetColumnDefinitions()[0].width.value == height)
        return;
    std::vector<UIGridColumn> columns = uiGridLayout->GetColumnDefinitions();
    columns[0].width = {UIGridUnitType::Pixel, height};
    uiGridLayout->SetColumnDefinitions(columns);
}

#include "ui/widgets/buttons/XUIButtonSecondaryA.described.h"
