// ModalDialog_Tutorial.h: somebody talks to the player, line by line, and may ask for his name in the end.
//
//     ModalDialog_Tutorial::Show({.title = "Night watch", .conversationLines = {"Good evening.", "Who are you?"}, .enterName = true});
#pragma once

#include <string>
#include <vector>

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class SpawnViewer;
class XUITextEntry;

class ModalDialog_Tutorial final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_Tutorial)

public:
    struct Payload {
        std::string title = {};
        std::vector<std::string> conversationLines = {};
        Callback<void()> onFinished = {}; ///< called when it's gone
        bool enterName = false;           ///< it only goes once he has one
    };
    static ModalDialog_Tutorial* Show(Payload payload);
    /// "Good evening.<BR>Who are you?", with title and question of the lesson that goes on. False for an empty text, which is finished at
    /// once.
    static bool StartTutorialConversation(const std::string& conversation, Callback<void()> onFinished);
    static bool IsActive() { return FindOpen<ModalDialog_Tutorial>(); }

    Ref<UITextBlock> uiTextBlockDialogDesc;
    Ref<XUIButtonHelper> buttonOK;
    Ref<XUITextEntry> buttonEditText;
    Ref<SpawnViewer> spawnViewer; ///< for who speaks: the figure that stands at "SpawnTutorial" in the scenario, if there is one

    TRANSIENT Payload payload;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowComplete() override;
    void OnPreHide() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { OnClickOK(); }

private:
    bool IsNaming() const { return payload.enterName && line + 1 >= payload.conversationLines.size(); }
    void ShowLine();
    void UpdateButton();
    void OnClickOK();
    Task<> TakeName();

    std::size_t line = 0;
    TaskHandle naming;
};
