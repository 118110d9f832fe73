/*
 * Builds a menu of buttons from a list of options, puts it beside an element or a point, and
 * reports the index picked. Filling it leaves the box off the screen. Each frame then tries to
 * place it until that succeeds, and only then is the dimming around a chosen element laid out,
 * because it depends on where the box ended up. A pick stores the index and hands over the
 * option's action for the close, while the back key only hides the menu and leaves the answer
 * empty.
 */
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"

#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using VisibilityType = UIElement::VisibilityType;

constexpr auto prefab = &UIPrefabContainer::prefabDialogPopupMenu;
constexpr Vector2 offScreen{-10000, -10000};
constexpr float defaultOptionWidth = 220;
constexpr std::size_t mostInOneColumn = 7;
constexpr float topStripHeight = 60;

DialogBasePayload GetOptions(const ModalDialog_PopupMenu::Payload& payload)
{
    using enum DialogBasePayload::FaderType;
    // The dialog's own fader would darken the element that is to keep its light, so it's off when
    // FadeAround does the dimming.
    return {.fader = payload.uiFadeAround ? None : Dark};
}

} // namespace

ModalDialog_PopupMenu* ModalDialog_PopupMenu::Show(Payload payload)
{
    if (payload.optionList.empty())
        return nullptr;
    // Read before payload is moved from. Inside the call below, the order of the arguments
    // wouldn't be certain.
    const DialogBasePayload options = GetOptions(payload);
    return ModalDialogPrefabBase::Show<ModalDialog_PopupMenu>(prefab, std::move(payload), options);
}

Task<ModalDialog_PopupMenu::Answer> ModalDialog_PopupMenu::Choose(Payload payload)
{
    if (payload.optionList.empty())
        co_return Answer();
    const DialogBasePayload options = GetOptions(payload);
    co_return co_await Await<ModalDialog_PopupMenu>(prefab, std::move(payload), options);
}

void ModalDialog_PopupMenu::Populate()
{
    const auto show = [](UIElement& element, bool isShown) {
        element.SetVisibility(isShown ? VisibilityType::Visible : VisibilityType::Collapsed);
    };
    SafeUI::SetText(uiTextBlockHeaderTitle, payload.title);
    show(*uiElementHeader, !payload.title.empty());
    uiTextBlockFooter->SetText(payload.footer);
    show(*uiTextBlockFooter, !payload.footer.empty());
    show(*uiElementFader, payload.uiFadeAround != nullptr);
    ShowOptions();
    // Out of sight until EachFrame has found its place, or it would be seen in the wrong spot
    // first.
    uiElementBox->SetOffset(offScreen);
    isPlaced = false;
}

void ModalDialog_PopupMenu::ShowOptions()
{
    const std::size_t count = payload.optionList.size();
    // Seven options still make one column, eight make two, and the box gets twice the width.
    const std::size_t columns = count <= mostInOneColumn ? 1 : 2;
    uiElementContent->SetWidth(defaultOptionWidth * float(columns));
    uiGridOptionsLayout->SetColumnDefinitions(std::vector<UIGridColumn>(columns));
    // Rounded up: nine options in two columns give (9 + 1) / 2 = 5 rows. The last option, index 8,
    // goes to row 4, column 0.
    uiGridOptionsLayout->SetRowDefinitions(std::vector<UIGridRow>((count + columns - 1) / columns));
    for (std::size_t i = 0; i < count; ++i) {
        auto& button = Widget::Make<XUIButtonHelper>(*prefabOption, uiGridOptionsLayout->GetTransform());
        button.SetText(payload.optionList[i].text);
        button.GetUI()->SetRow(std::uint16_t(i / columns));
        button.GetUI()->SetColumn(std::uint16_t(i % columns));
        // The index is captured by value, since the loop is long over when the click comes.
        button.WhenClicked(Bind(this, [i](ModalDialog_PopupMenu& self) { self.Pick(i); }));
    }
}

void ModalDialog_PopupMenu::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // If PlaceBeside returns false, the next frame tries again. Once it has succeeded, the box is
    // not moved here any more.
    if (isPlaced || !PlaceBeside(payload.uiFocus, payload.atPosition, payload.layout, *uiElementBox))
        return;
    isPlaced = true;
    if (payload.uiFadeAround)
        FadeAround(*payload.uiFadeAround);
}

/// The cells around the element are dark.
void ModalDialog_PopupMenu::FadeAround(const UIElement& element)
{
    // Dividing by this turns render sizes into the layout units that the grid uses.
    const float scale = UIManager::GetDefinitionScalar();
    const Size screen = GetRoot()->GetRenderSize();
    const Rect rect = UIHelper::GetRegionRect(element);
    const float band = payload.fadeAroundTopStrip ? topStripHeight : 0;
    // The light cell starts below the strip and never has a negative height. With a band of 60 and
    // an element from 40 to 100, top is 60 and bottom 100: the rows are 60, 0 and 40, so the part
    // under the strip stays dark.
    const float top = std::max(rect.y / scale, band);
    const float bottom = std::max(rect.GetTop() / scale, top);
    const auto pixels = [](float value) { return UIGridLength{UIGridUnitType::Pixel, std::max(value, 0.f)}; };
    uiGridSelectiveFader->SetRowDefinitions({{pixels(band)}, {pixels(top - band)}, {pixels(bottom - top)}, {}});
    uiGridSelectiveFader->SetColumnDefinitions({{pixels(rect.x / scale)}, {pixels(rect.width / scale)}, {}});
    uiGridSelectiveFader->SetWidth(screen.width / scale);
    uiGridSelectiveFader->SetHeight(screen.height / scale);
    // It covers the screen, though it belongs to the box.
    uiGridSelectiveFader->SetOffset(-(uiElementBox->GetOffset() + uiElementBox->GetFinalRect().GetMinimum() / scale));
}

void ModalDialog_PopupMenu::Pick(std::size_t index)
{
    if (IsBusy())
        return;
    answer = index;
    SetOnClosedDelegate(payload.optionList[index].action);
    HideI();
}

#include "ui/shell/dialogs/ModalDialog_PopupMenu.described.h"
