/*
 * Paints one tab of a bar and reports its touches. Setup places the button in the bar's grid and
 * hooks three events: release asks the owner to select the tab, while click and leave only repaint
 * it through Show. The bar alone knows which tab is active, so no such flag is kept here. Show
 * reads the style and position that Setup stores, so Setup has to come first.
 */
#include "ui/widgets/options/XUITabButton.h"

#include "ui/framework/controls/UIButton.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/options/XUITabBar.h"

using VisibilityType = UIElement::VisibilityType;

UIButton& XUITabButton::GetUIButton() const
{
    return GetSceneObject().RequireComponent<UIButton>();
}

void XUITabButton::Setup(XUITabBar& newOwner, int tabIndex, int newTabID, Style newStyle, Position newPosition)
{
    owner = &newOwner;
    tabID = newTabID;
    style = newStyle;
    position = newPosition;

    UIButton& button = GetUIButton();
    // The index must not be negative, since the cast would turn -1 into column 65535.
    button.SetColumn(static_cast<std::uint16_t>(tabIndex));
    button.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Stretch);
    button.SetVerticalAlignment(UIElement::VerticalAlignmentType::Stretch);
    button.SetWidth(NAN);
    button.SetHeight(NAN);
    button.SetMargin({});

    const auto showPiece = [this](UIBorder* piece, Position end) {
        if (!piece)
            return;
        // Secondary tabs show neither piece. In a Primary bar the outer ends stay bare: a Left tab
        // shows only the post piece, a Middle tab both, a Right tab only the pre piece.
        const bool isShown = style == Style::Primary && position != end;
        piece->SetVisibility(isShown ? VisibilityType::Visible : VisibilityType::Collapsed);
        piece->SetWidth(static_cast<float>(defaultPrePostSize));
        piece->SetBorder({0, 0, 0, defaultPrePostSize});
    };
    showPiece(uiBorderPreOutline, Position::Left);
    showPiece(uiBorderPostOutline, Position::Right);

    // Without this, a second Setup would add the three handlers again, and one touch would select
    // twice.
    button.ResetAllEvents();
    button.onReleaseEvent.Add(Bind<&XUITabButton::OnRelease>(this));
    button.onClickEvent.Add(Bind<&XUITabButton::OnHold>(this));
    button.onLeaveEvent.Add(Bind<&XUITabButton::OnLeave>(this));
    if (notifyIcon)
        notifyIcon->Hide(false);
}

void XUITabButton::ShowName(const std::string& name)
{
    if (!uiTextBlock)
        return;
    uiTextBlock->SetTextManagerMessage(name);
    uiTextBlock->SetVisibility(name.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
}

void XUITabButton::SetImage(UIAtlasSprite* image)
{
    if (!uiImage)
        return;
    uiImage->SetSprite(image);
    uiImage->SetVisibility(image ? VisibilityType::Visible : VisibilityType::Collapsed);
}

void XUITabButton::Show(bool isActiveTab)
{
    const bool isPrimary = style == Style::Primary;
    const Colours& colours = isPrimary ? primary : secondary;
    const Color content = isActiveTab ? colours.content : colours.inactiveContent;
    GetUIButton().SetZIndex(isActiveTab ? 2 : 0); // It lies on its neighbours' outlines.
    SafeUI::SetColour(uiBorderBackground, isPrimary && !isActiveTab ? ScaleValue(colours.background, 0.5f) : colours.background);
    for (UIBorder* outline : {uiBorderOutline.Get(), uiBorderOutlineOverlay.Get(), uiBorderPreOutline.Get(), uiBorderPostOutline.Get()})
        SafeUI::SetColour(outline, colours.outline);
    SafeUI::SetColour(uiTextBlock, content);
    SafeUI::SetColour(uiImage, content);

    const std::int32_t size = defaultBorderSize;
    // With a size of 2, an active Primary tab gets {2, 2, 2, 0} and an inactive one {2, 2, 2, 2}.
    // A Secondary tab gets {0, 0, 0, 2} in the middle, and {2, 0, 0, 2} at the left end.
    if (uiBorderOutline)
        uiBorderOutline->SetBorder(
            isPrimary ? RectOffset{size, size, size, isActiveTab ? 0 : size}
                      : RectOffset{position == Position::Left ? size : 0, position == Position::Right ? size : 0, 0, size});
    if (uiBorderOutlineOverlay)
        uiBorderOutlineOverlay->SetBorder({0, 0, 0, isPrimary && !isActiveTab ? size : 0});
}

void XUITabButton::OnRelease(UIControl& /*button*/)
{
    XUIAudioHelper::Play(XUIAudioHelper::SFX::Select);
    // Not forced, so touching the active tab again plays the sound but selects nothing anew.
    if (owner)
        owner->SelectTab(tabID, false);
}

void XUITabButton::OnHold(UIControl& /*button*/)
{
    // Only the look changes here. The bar's active ID stays as it is until the release.
    Show(true);
}

void XUITabButton::OnLeave(UIControl& /*button*/)
{
    // Takes back the look from OnHold unless the tab is the active one. Without an owner it counts
    // as inactive.
    Show(owner && owner->GetActiveTabID() == tabID);
}

#include "ui/widgets/options/XUITabButton.described.h"
