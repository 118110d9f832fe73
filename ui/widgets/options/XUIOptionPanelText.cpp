/*
 * Shows a text and passes clicks on two optional buttons to handlers that get the row itself.
 * Whether a button listens depends on its handler: the row names neither in GetButtons, so the
 * base's InstallEventHandlers doesn't reach them.
 */
#include "ui/widgets/options/XUIOptionPanelText.h"

#include "ui/render/UIImage.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// Null is ignored, as a row may lack either button.
void Listen(XUIButtonHelper* button, bool listens)
{
    if (!button)
        return;
    if (listens)
        button->InstallEventHandlers();
    else
        button->RemoveEventHandlers();
}

} // namespace

void XUIOptionPanelText::WhenBound()
{
    if (buttonPanel)
        buttonPanel->SetEventHandler(Bind<&XUIOptionPanelText::OnPanel>(this));
    if (buttonDelete)
        buttonDelete->SetEventHandler(Bind<&XUIOptionPanelText::OnDelete>(this));
    // Collapses the button until somebody gives it a handler. One given before the row is bound
    // would be lost here.
    EnableDeleteButton({});
}

void XUIOptionPanelText::Populate(const std::string& name, const std::string& value)
{
    uiTextBlockName->SetText(name);
    Populate(value);
}

void XUIOptionPanelText::Populate(const std::string& value)
{
    uiTextBlockValue->SetText(value);
}

void XUIOptionPanelText::EnablePanelButton(Handler onClick)
{
    onClickPanel = std::move(onClick);
    Listen(buttonPanel, static_cast<bool>(onClickPanel));
}

void XUIOptionPanelText::EnableDeleteButton(Handler onClick)
{
    onClickDelete = std::move(onClick);
    const bool isThere = static_cast<bool>(onClickDelete);
    Listen(buttonDelete, isThere);
    if (buttonDelete)
        buttonDelete->SetVisibility(isThere ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

void XUIOptionPanelText::OnPanel(UIControl& /*button*/)
{
    // The copy outlives a call of EnablePanelButton from within the handler.
    if (const auto action = onClickPanel)
        action(*this);
}

void XUIOptionPanelText::OnDelete(UIControl& /*button*/)
{
    if (const auto action = onClickDelete)
        action(*this);
}

#include "ui/widgets/options/XUIOptionPanelText.described.h"
