/*
 * Puts plain values straight onto the parts of a tile: text, picture, selection and lock are set
 * by separate calls that don't depend on each other, and a click hands the stored id to the
 * handler.
 */
#include "ui/widgets/panels/XUIPanelTypeC.h"

#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/UIPalette.h"

using VisibilityType = UIElement::VisibilityType;

void XUIPanelTypeC::WhenBound()
{
    XUIPanelBase::WhenBound();
    imageLoader.Bind(uiImageBody, true);
}

void XUIPanelTypeC::OnClick()
{
    // A copy is called, so the handler may replace itself through SetEventHandler while it runs.
    if (const auto action = onClickDel)
        action(std::string(userDataID)); // Which it may change.
}

void XUIPanelTypeC::Populate(const std::string& title, int total, int completed)
{
    uiTextBlockHeaderTitle->SetText(title);
    uiTextBlockFooterProgress->SetText(fmt::format("{}/{}", FormatNumber(completed), FormatNumber(total)));
}

void XUIPanelTypeC::ShowImage(const std::string& path)
{
    if (!path.empty())
        imageLoader.LoadFromPath(path);
}

void XUIPanelTypeC::ShowSelected(bool isSelected)
{
    for (const Ref<UIElement>& element : uiColouredElements)
        SafeUI::SetColourGeneric(element, isSelected ? UIPalette::cBN : UIPalette::cW);
}

void XUIPanelTypeC::ShowLocked(bool isLocked)
{
    // One footer takes the other's place. The counts from Populate stay in the collapsed one, so
    // unlocking needs no new call.
    uiElementFooter->SetVisibility(isLocked ? VisibilityType::Collapsed : VisibilityType::Visible);
    uiElementFooterLocked->SetVisibility(isLocked ? VisibilityType::Visible : VisibilityType::Collapsed);
    uiImageBody->SetVertexColour(isLocked ? colourImageLocked : colourImageUnlocked);
}

#include "ui/widgets/panels/XUIPanelTypeC.described.h"
