// ModalDialog_Question.h: asks the player something that has two answers, or tells him something.
//
//     if (co_await ModalDialog_Question::Ask({.title = "Give up?", .text = "The truck gets away.", .no = "Play on", .yes = "Give up"}))
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class ModalDialog_Question final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_Question)

public:
    struct Payload {
        std::string title;
        std::string text;
        std::string no = {}; ///< changes nothing. Without it there is only the other answer.
        std::string yes;
    };
    using Answer = bool; ///< false if he closes it
    static Task<bool> Ask(Payload payload);

    Ref<UITextBlock> uiTextBlockQuestion;
    Ref<XUIButtonHelper> buttonNo;
    Ref<XUIButtonHelper> buttonYes;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void Agree();
};
