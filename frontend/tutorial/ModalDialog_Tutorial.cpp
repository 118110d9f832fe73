/*
 * Leads the player through a conversation one line at a time and, if asked to, takes his name at
 * the last line. The button, the return key and the back key all go to OnClickOK, which shows the
 * next line, starts TakeName or hides the dialog. The index line and IsNaming decide which of
 * these it is. The figure of the speaker comes once the dialog has opened and goes once it has
 * closed.
 */
#include "frontend/tutorial/ModalDialog_Tutorial.h"

#include "core/Layers.h"
#include "frontend/tutorial/TutorialManager.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "player/PlayerNames.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/PlayerNaming.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/SpawnViewer.h"

using enum UIElement::VisibilityType;

ModalDialog_Tutorial* ModalDialog_Tutorial::Show(Payload payload)
{
    return ModalDialogPrefabBase::Show<ModalDialog_Tutorial>(&UIPrefabContainer::prefabDialogTutorial, std::move(payload),
                                                             {.fader = DialogBasePayload::FaderType::Dark, .ignoreBackgroundClick = true});
}

bool ModalDialog_Tutorial::StartTutorialConversation(const std::string& conversation, Callback<void()> onFinished)
{
    constexpr std::string_view lineBreak = "<BR>";
    if (conversation.empty()) {
        // With nothing to say, the caller's next step still has to happen, so it's called here
        // instead of after a dialog.
        if (onFinished)
            onFinished();
        return false;
    }
    const std::string_view step = TutorialManager::Instance()->GetActiveTutorialID();
    const std::string title = fmt::format("TX_TUTORIAL_CONVTITLE_{}", step);
    Payload payload{.title = TextManager::GetHasMessage(title) ? TextManager::Msg(title) : "",
                    .onFinished = std::move(onFinished),
                    .enterName = step == "enterName"};
    // For "Good evening.<BR>Who are you?" the break is found at 13, the first line is the 13
    // characters before it, and the next begins at 17. There no break follows, so the rest is the
    // last line and npos ends the loop. A break at the very end adds an empty line.
    for (std::size_t begin = 0; begin != std::string::npos;) {
        const std::size_t end = conversation.find(lineBreak, begin);
        payload.conversationLines.push_back(conversation.substr(begin, end == std::string::npos ? end : end - begin));
        begin = end == std::string::npos ? end : end + lineBreak.size();
    }
    return Show(std::move(payload));
}

void ModalDialog_Tutorial::WhenBound()
{
    buttonOK->WhenClicked(Bind<&ModalDialog_Tutorial::OnClickOK>(this));
    buttonEditText->onChange = Bind<&ModalDialog_Tutorial::UpdateButton>(this);
    buttonEditText->onReturn = Bind<&ModalDialog_Tutorial::OnClickOK>(this);
}

void ModalDialog_Tutorial::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, payload.title);
    SetOnClosedDelegate(payload.onFinished);
    XUITextEntry::Options options = GetPlayerNameOptions();
    options.placeholder = TextManager::TokenisedMsg("TX_TUTORIAL_EnterName");
    buttonEditText->Show(std::move(options));
    // Back to the first line each time the dialog is filled.
    line = 0;
    ShowLine();
}

void ModalDialog_Tutorial::ShowLine()
{
    // There may be no lines at all: with a name to ask for, IsNaming holds at once, since 0 + 1 >=
    // 0, and the text stays empty.
    uiTextBlockDialogDesc->SetText(line < payload.conversationLines.size() ? payload.conversationLines[line] : "");
    buttonEditText->GetSceneObject().RequireComponent<UIElement>().SetVisibility(IsNaming() ? Visible : Collapsed);
    UpdateButton();
}

void ModalDialog_Tutorial::UpdateButton()
{
    // Called at each change of the text too, so OK follows what is typed. Before the naming line
    // it's enabled.
    buttonOK->EnableButton(!IsNaming() || ValidatePlayerName(buttonEditText->GetText()));
}

void ModalDialog_Tutorial::OnClickOK()
{
    // While a name is being given, another press must not start a second TakeName.
    if (IsBusy() || naming.IsRunning())
        return;
    // Asked before line moves on, so the index stays at the last line while the player tries
    // names.
    if (IsNaming())
        naming = StartRoutine(TakeName());
    else if (++line < payload.conversationLines.size())
        ShowLine();
    else
        HideI();
}

Task<> ModalDialog_Tutorial::TakeName()
{
    buttonEditText->StopTyping();
    // If the name isn't taken, the dialog stays open and OK may start this again.
    if (!co_await GiveFirstName(buttonEditText->GetText()))
        co_return;
    TutorialManager::Instance()->ConsumeAndClear("enterName"); // Another lesson may go on.
    HideI();
}

// ---- Who speaks

void ModalDialog_Tutorial::OnShowComplete()
{
    ModalDialogPrefabBase::OnShowComplete();
    ScenarioManager* scenario = ScenarioManager::Instance();
    // There is no scenario outside some screens, and it may lack this spawn; the conversation then
    // goes on without a figure.
    const auto speaker = scenario ? scenario->FindSpawnByMarkupID("SpawnTutorial") : nullptr;
    if (!speaker)
        return;
    spawnViewer->SpawnItem(speaker, {}, "enemy_ui_viewer", "", "");
    spawnViewer->SetLayer(Layers::Tutorial_3D);
}

void ModalDialog_Tutorial::OnPreHide()
{
    buttonEditText->StopTyping();
    ModalDialogPrefabBase::OnPreHide();
}

void ModalDialog_Tutorial::OnHideComplete()
{
    spawnViewer->ReleaseItem();
    ModalDialogPrefabBase::OnHideComplete();
}

#include "frontend/tutorial/ModalDialog_Tutorial.described.h"
