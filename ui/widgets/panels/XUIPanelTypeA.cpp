/*
 * Draws a panel whose z-index and colours follow one flag, hasSelection. ShowSelected sets the
 * flag and Recolour paints from it, also once in WhenBound. A touch arrives in OnClick, which
 * calls the stored callback with the user data.
 */
#include "ui/widgets/panels/XUIPanelTypeA.h"

#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIPanelTypeA::WhenBound()
{
    XUIPanelBase::WhenBound();
    Recolour();
}

void XUIPanelTypeA::OnClick()
{
    // A copy, since the action may call Reset or SetEventHandler and so replace onClickDel while
    // it still runs.
    if (const auto action = onClickDel)
        action(std::string(userDataID)); // Which it may change.
}

void XUIPanelTypeA::Reset()
{
    userDataID.clear();
    onClickDel = nullptr;
    // Forced, so that new background colours show even if the panel wasn't selected.
    ShowSelected(false, true);
}

void XUIPanelTypeA::PopulateHeader(const std::string& title, bool rightAlign)
{
    using enum UITextBlock::TextHorizontalAlignmentType;
    if (!uiTextBlockHeader)
        return;
    uiTextBlockHeader->SetText(title);
    uiTextBlockHeader->SetTextHorizontalAlignment(rightAlign ? Right : Left);
}

void XUIPanelTypeA::SetBackgroundImageColours(Color colourDefault, Color colourSelected)
{
    colourBackgroundImageDefault = colourDefault;
    colourBackgroundImageSelected = colourSelected;
}

void XUIPanelTypeA::ShowSelected(bool isSelected, bool force)
{
    // The new state is stored in any case. Going from false to false repaints only if forced.
    if (std::exchange(hasSelection, isSelected) != isSelected || force)
        Recolour();
}

void XUIPanelTypeA::Recolour()
{
    GetUI().SetZIndex(hasSelection ? zOffsetSelected : zOffsetStateDefault);
    GetButton().SetBorderColour(UIPalette::cGyM);
    SafeUI::SetColour(uiImageBackground, hasSelection ? colourBackgroundImageSelected : colourBackgroundImageDefault);
    SafeUI::SetColour(uiBorderHeader, UIPalette::cBk);
    SafeUI::SetColour(uiImageHeaderSeparator, hasSelection ? UIPalette::cBN : UIPalette::cBk);
    SafeUI::SetColour(uiTextBlockHeader, hasSelection ? UIPalette::cBN : UIPalette::cGyM);
}

#include "ui/widgets/panels/XUIPanelTypeA.described.h"
