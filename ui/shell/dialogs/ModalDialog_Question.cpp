/*
 * Asks a question with one or two buttons and tells whether the player agreed. Only the yes button
 * sets the answer to true; the no button and the back key just hide the dialog and leave it false.
 */
#include "ui/shell/dialogs/ModalDialog_Question.h"

#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/widgets/XUIButtonHelper.h"

Task<bool> ModalDialog_Question::Ask(Payload payload)
{
    return Await<ModalDialog_Question>(&UIPrefabContainer::prefabDialogGenericConfirmation, std::move(payload));
}

void ModalDialog_Question::WhenBound()
{
    buttonNo->WhenClicked(Bind<&ModalDialog_Question::HideI>(this));
    buttonYes->WhenClicked(Bind<&ModalDialog_Question::Agree>(this));
}

void ModalDialog_Question::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, payload.title);
    uiTextBlockQuestion->SetText(payload.text);
    buttonNo->SetText(payload.no);
    // Without this button the back key still gives false.
    buttonNo->SetActive(!payload.no.empty());
    buttonYes->SetText(payload.yes);
    if (payload.no.empty()) { // It stands in the middle.
        buttonYes->GetUI()->SetColumn(0);
        buttonYes->GetUI()->SetColumnSpan(2);
    }
}

void ModalDialog_Question::Agree()
{
    answer = true;
    HideI();
}

#include "ui/shell/dialogs/ModalDialog_Question.described.h"
