/*
 * Runs a dialog in which the player types one line and then sends or cancels it. The sent text
 * goes into answer and, if there is one, to sendAction once the dialog has closed. An empty cost
 * selects the plain button, any other the purchase button, and both lead to the same sending step.
 * Each edit runs the validation again and enables or disables the buttons. Sending checks once
 * more, since the return key can get there without a button.
 */
#include "ui/shell/dialogs/ModalDialog_GenericEnterText.h"

#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

constexpr auto prefab = &UIPrefabContainer::prefabDialogGenericEnterText;
constexpr DialogBasePayload options{.fader = DialogBasePayload::FaderType::Dark};

} // namespace

ModalDialog_GenericEnterText* ModalDialog_GenericEnterText::Show(Payload payload)
{
    return ModalDialogPrefabBase::Show<ModalDialog_GenericEnterText>(prefab, std::move(payload), options);
}

Task<std::string> ModalDialog_GenericEnterText::Ask(Payload payload)
{
    return Await<ModalDialog_GenericEnterText>(prefab, std::move(payload), options);
}

Layers ModalDialog_GenericEnterText::GetLayer() const
{
    // Only a dialog that has a cost and isn't forced goes to the overlay layer. This reads
    // payload, so payload has to be filled before the layer is asked for.
    return payload.sendCost.empty() || payload.forceConfirmationLayer ? Layers::ZubUI_Confirmation : Layers::ZubUI_Overlay;
}

void ModalDialog_GenericEnterText::WhenBound()
{
    buttonEditText->onChange = Bind<&ModalDialog_GenericEnterText::UpdateButtons>(this);
    buttonEditText->onReturn = Bind<&ModalDialog_GenericEnterText::OnReturn>(this);
    buttonAction->WhenClicked(Bind<&ModalDialog_GenericEnterText::Send>(this));
    buttonPurchase->onClick = Bind<&ModalDialog_GenericEnterText::Send>(this);
    buttonCancel->WhenClicked(Bind<&ModalDialog_GenericEnterText::OnAndroidBackButton>(this));
}

void ModalDialog_GenericEnterText::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, payload.titleText);
    uiTextBlockPrompt->SetText(payload.promptText);
    const bool isFree = payload.sendCost.empty();
    buttonAction->SetActive(isFree);
    buttonPurchase->GetSceneObject().SetActive(!isFree);
    buttonPurchase->Show({.cost = payload.sendCost});
    buttonEditText->Show({.placeholder = payload.messageText,
                          .maxLength = payload.maxLength,
                          .maxWordLength = MetaConstsManager::metaConsts->languageTextEntryMaxWordLength,
                          .adminEditText = payload.adminEditText});
    // The buttons get their first state here, as no edit may have come yet to call this.
    UpdateButtons();
}

bool ModalDialog_GenericEnterText::IsValid() const
{
    // Without a function every text counts as valid, even an empty one. The button is then enabled
    // on an empty line, and it's Send that turns the text away.
    return !payload.validateTextFunc || payload.validateTextFunc(buttonEditText->GetText());
}

void ModalDialog_GenericEnterText::UpdateButtons()
{
    const bool isValid = IsValid();
    buttonAction->EnableButton(isValid);
    buttonPurchase->Enable(isValid);
}

/// If it costs something, the player may have to be told that he can't pay.
void ModalDialog_GenericEnterText::OnReturn()
{
    payload.sendCost.empty() ? Send() : buttonPurchase->Press();
}

void ModalDialog_GenericEnterText::Send()
{
    if (IsBusy())
        return;
    const std::string text = buttonEditText->GetText();
    // A refused text is wiped and the dialog stays open, with answer still empty.
    if (text.empty() || !IsValid()) {
        buttonEditText->Clear();
        return;
    }
    answer = text;
    // The callback holds its own copies of action and text, so it needs nothing from the dialog
    // when it runs after the close.
    if (payload.sendAction)
        SetOnClosedDelegate(Bind([action = payload.sendAction, text] { action(text); }));
    HideI();
}

void ModalDialog_GenericEnterText::OnAndroidBackButton()
{
    // Cancelling while busy must not replace the delegate that Send may have set.
    if (payload.cancelAction && !IsBusy())
        SetOnClosedDelegate(payload.cancelAction);
    HideI();
}

void ModalDialog_GenericEnterText::OnPreHide()
{
    buttonEditText->StopTyping();
    ModalDialogPrefabBase::OnPreHide();
}

#include "ui/shell/dialogs/ModalDialog_GenericEnterText.described.h"
