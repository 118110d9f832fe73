// ModalDialog_GenericEnterText.h: lets the player type a line.
//
//     const std::string motto = co_await ModalDialog_GenericEnterText::Ask({.titleText = ..., .promptText = ..., .maxLength = 60});
//     if (!motto.empty())
//         ...
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPurchaseButton;
class XUITextEntry;

/// Return sends the text, and so does its button. Whatever else the player touches changes nothing about it.
class ModalDialog_GenericEnterText final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_GenericEnterText)

public:
    /// The texts are no keys.
    struct Payload {
        std::string titleText = {};
        std::string promptText = {};
        std::string messageText = {};                                  ///< in the line, while nothing is typed
        int maxLength = 144;                                           ///< in code points
        Callback<void(const std::string& text)> sendAction = {};       ///< called when the dialog is gone
        Callback<void()> cancelAction = {};                            ///< the same
        std::string sendCost = {};                                     ///< "commodityCash:100", or empty
        Callback<bool(const std::string& text)> validateTextFunc = {}; ///< whether it may be sent. An empty one never is.
        bool forceConfirmationLayer = false;                           ///< also if it costs something
        bool adminEditText = false;                                    ///< see OSKHelper
    };
    /// Null if it can't be shown.
    static ModalDialog_GenericEnterText* Show(Payload payload);
    using Answer = std::string; ///< empty if he sends nothing
    static Task<std::string> Ask(Payload payload);

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<XUITextEntry> buttonEditText;
    Ref<XUIButtonHelper> buttonAction;
    Ref<XUIButtonHelper> buttonCancel;
    Ref<XUIPurchaseButton> buttonPurchase;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

protected:
    Layers GetLayer() const override;
    void WhenBound() override;
    void Populate() override;
    void OnPreHide() override;
    void OnAndroidBackButton() override;

private:
    bool IsValid() const;
    void UpdateButtons();
    void OnReturn();
    void Send();
};
