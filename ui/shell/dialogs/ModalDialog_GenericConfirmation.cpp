/*
 * Shows a question or a message that its payload describes completely: texts, layout, actions and
 * what to do in each frame. Show returns the dialog, Ask waits for a yes or no, and Tell just
 * waits until it's gone. Populate fills the text blocks and lets ArrangeButtons pick the buttons
 * for the layout. The buttons and the back key all end in Close, which stores the answer and
 * leaves the action to the base, to be called when the dialog is gone. activeInstance is the
 * dialog that was filled last, until that one goes.
 */
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

#include "flow/screens/MenuMode_ErrorTrampoline.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

constexpr auto prefab = &UIPrefabContainer::prefabDialogGenericConfirmation;

DialogBasePayload GetOptions(const ModalDialog_GenericConfirmation::Payload& payload)
{
    return {.fader = payload.fader, .delayBeforePossibleClosing = 0.4f};
}

void Place(UIElement& button, int column, UIElement::HorizontalAlignmentType alignment)
{
    button.SetVisibility(UIElement::VisibilityType::Visible);
    button.SetColumn(static_cast<std::uint16_t>(column));
    button.SetHorizontalAlignment(alignment);
}
// Made at program start, it puts Tell into the hook of MenuMode_ErrorTrampoline, so errors are
// shown by this dialog.
const HookFiller errors(MenuMode_ErrorTrampoline::dialog, &ModalDialog_GenericConfirmation::Tell);

} // namespace

// ---- Opening

ModalDialog_GenericConfirmation* ModalDialog_GenericConfirmation::Show(Payload payload)
{
    // Taken before the call, so that nothing reads the payload after it has been moved from.
    const DialogBasePayload options = GetOptions(payload);
    return ModalDialogPrefabBase::Show<ModalDialog_GenericConfirmation>(prefab, std::move(payload), options);
}

ModalDialog_GenericConfirmation* ModalDialog_GenericConfirmation::Show(Layout layout, Payload payload)
{
    payload.layout = layout;
    return Show(std::move(payload));
}

Task<bool> ModalDialog_GenericConfirmation::Ask(Payload payload)
{
    const DialogBasePayload options = GetOptions(payload);
    return Await<ModalDialog_GenericConfirmation>(prefab, std::move(payload), options);
}

Task<> ModalDialog_GenericConfirmation::Tell(std::string title, std::string prompt, std::string button)
{
    // With this layout the back key counts as the button, and the answer is dropped. If the dialog
    // can't be shown, this ends at once.
    co_await Ask({.title = std::move(title),
                  .prompts = {std::move(prompt)},
                  .positivePrompt = std::move(button),
                  .layout = Layout::OneButtonPositive});
}

void ModalDialog_GenericConfirmation::ForceRemove()
{
    if (ModalDialog_GenericConfirmation* dialog = GetInstance()) {
        // Without this, an action from a button pressed just before, while the dialog still fades
        // out, would be called after all. Ask ends nevertheless, since LetGo sets gone.
        dialog->SetOnClosedDelegate({});
        dialog->ForceRemoveI();
    }
}

// ---- What it shows

/// What is bought stands above the shop, everything else above that.
Layers ModalDialog_GenericConfirmation::GetLayer() const
{
    const bool isPurchase = payload.layout == Layout::Purchase || payload.layout == Layout::PurchaseWithPrompt;
    return isPurchase ? Layers::ZubUI_Overlay : Layers::ZubUI_Confirmation;
}

void ModalDialog_GenericConfirmation::WhenBound()
{
    buttonPositiveAction->WhenClicked(Bind<&ModalDialog_GenericConfirmation::OnPositive>(this));
    buttonNegativeAction->WhenClicked(Bind<&ModalDialog_GenericConfirmation::OnNegative>(this));
    buttonPurchaseAction->onClick = Bind<&ModalDialog_GenericConfirmation::OnPurchase>(this);
}

void ModalDialog_GenericConfirmation::Populate()
{
    activeInstance = this;
    const Setup& setup = payload.additSetup;
    if (setup.widthOverride > 0)
        uiElementContent->SetWidth(static_cast<float>(setup.widthOverride));
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg(payload.title));
    // Goes over the blocks of the template, not over the prompts: blocks without a prompt are
    // collapsed, and prompts beyond the last block aren't shown.
    for (std::size_t i = 0; i < uiTextBlockPrompts.size(); ++i) {
        UITextBlock& block = *uiTextBlockPrompts[i];
        // The last alignment holds for the remaining blocks. Two alignments for three blocks give
        // the indexes 0, 1 and min(2, 1) = 1; an empty list leaves what the template says.
        if (const auto& alignments = setup.promptTextAlignment; !alignments.empty())
            block.SetTextHorizontalAlignment(alignments[std::min(i, alignments.size() - 1)]);
        if (const auto& alignments = setup.promptElementAlignment; !alignments.empty())
            block.SetHorizontalAlignment(alignments[std::min(i, alignments.size() - 1)]);
        const bool isUsed = i < payload.prompts.size();
        block.SetRichTextFormat(payload.allowRichTextPrompt);
        block.SetText(isUsed ? GetPrompt(payload.prompts[i]) : "");
        block.SetVisibility(isUsed ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    }
    buttonPositiveAction->SetText(TextManager::Msg(payload.positivePrompt));
    buttonNegativeAction->SetText(TextManager::Msg(payload.negativePrompt));
    SetPurchaseCommodity(payload.purchaseCommodity);
    uiTextBlockPurchasePrompt->SetText(payload.purchasePrompt);
    ArrangeButtons();
    // Runs once before the dialog appears, so that what it changes is there from the start. An
    // answer given here is ignored, as the dialog is still busy.
    if (const auto action = payload.onUpdate)
        action(*this);
}

/// What players wrote comes last, so that nothing in it counts as a colour or a key.
std::string ModalDialog_GenericConfirmation::GetPrompt(const std::string& prompt) const
{
    std::string text = TextManager::Msg(UIPalette::Expand(prompt));
    // With rich text the tags in a value are escaped, so a player called "<b>" is shown by that
    // name and doesn't turn the rest bold. Without rich text tags mean nothing, and the value goes
    // in as it is.
    for (const auto& [token, value] : payload.playerTexts)
        ReplaceAll(text, token, payload.allowRichTextPrompt ? UITextBlock::EscapeTags(value, true) : value);
    return text;
}

/// In a row of three columns.
void ModalDialog_GenericConfirmation::ArrangeButtons()
{
    using enum UIElement::HorizontalAlignmentType;
    UIElement& positive = *buttonPositiveAction->GetUI();
    UIElement& negative = *buttonNegativeAction->GetUI();
    UIElement& purchase = buttonPurchaseAction->GetSceneObject().RequireComponent<UIElement>();
    // All are collapsed first, so each layout below has to name just what it shows. What a case
    // leaves out stays hidden.
    for (UIElement* each : {&positive, &negative, &purchase, static_cast<UIElement*>(uiTextBlockPurchasePrompt)})
        each->SetVisibility(UIElement::VisibilityType::Collapsed);
    switch (payload.layout) {
    case Layout::OneButtonPositive:
    case Layout::OneButtonPositiveWithBackAction:
        Place(positive, 1, Center);
        break;
    case Layout::OneButtonNegative:
        Place(negative, 1, Center);
        break;
    // The negative button stands at the left end of column 0 and the positive one at the right end
    // of column 2; column 1 stays free between them. A single button takes column 1.
    case Layout::TwoButton:
        Place(negative, 0, Left);
        Place(positive, 2, Right);
        break;
    case Layout::Purchase:
        Place(negative, 0, Left);
        Place(purchase, 2, Right);
        break;
    // There is no negative button here, but the back key still answers no, through
    // OnAndroidBackButton.
    case Layout::PurchaseWithPrompt:
        uiTextBlockPurchasePrompt->SetVisibility(UIElement::VisibilityType::Visible);
        Place(purchase, 2, Right);
        break;
    }
}

void ModalDialog_GenericConfirmation::SetPrompt(const std::string& newPrompt, int index)
{
    // An index without a block is ignored. The text is set as it is, without translation or player
    // texts, and a block that Populate has collapsed stays hidden.
    if (index >= 0 && index < static_cast<int>(uiTextBlockPrompts.size()))
        uiTextBlockPrompts[index]->SetText(newPrompt);
}

void ModalDialog_GenericConfirmation::SetPurchaseCommodity(const std::string& newCommodity)
{
    buttonPurchaseAction->Show({.cost = newCommodity});
}

void ModalDialog_GenericConfirmation::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // OnPreHide clears the base's onUpdateDelegate but not this action, so it must bear being
    // called while the dialog fades out.
    if (const auto action = payload.onUpdate)
        action(*this);
}

// ---- What the player does

void ModalDialog_GenericConfirmation::OnPositive()
{
    Close(true, payload.positiveAction);
}

void ModalDialog_GenericConfirmation::OnNegative()
{
    Close(false, payload.negativeAction);
}

void ModalDialog_GenericConfirmation::OnPurchase()
{
    Close(true, payload.purchaseAction);
}

void ModalDialog_GenericConfirmation::OnAndroidBackButton()
{
    // OneButtonPositive offers no other choice, so the back key means yes there.
    // OneButtonPositiveWithBackAction looks the same, but its back key answers no and calls
    // negativeAction.
    payload.layout == Layout::OneButtonPositive ? OnPositive() : OnNegative();
}

void ModalDialog_GenericConfirmation::Close(bool isPositive, const Callback<void()>& action)
{
    // The first answer counts: a press on the other button during the fade changes neither answer
    // nor action.
    if (IsBusy())
        return;
    answer = isPositive;
    if (action)
        SetOnClosedDelegate(action);
    // Comes last, because without an animation HideI runs through OnHideComplete at once, which
    // calls the action and wakes Ask; both need what was set above.
    HideI();
}

void ModalDialog_GenericConfirmation::OnHideComplete()
{
    // Another dialog may have been filled since: if A is open, then B, and A closes,
    // activeInstance has to stay B. It's cleared before the base's part, whose action may ask
    // GetInstance and shouldn't get a dialog that is gone.
    if (GetInstance() == this)
        activeInstance = nullptr;
    ModalDialogPrefabBase::OnHideComplete();
}

#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.described.h"
