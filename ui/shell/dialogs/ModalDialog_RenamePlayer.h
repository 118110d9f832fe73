// ModalDialog_RenamePlayer.h: the player chooses another name, and pays for it.
//
//     co_await ModalDialog_RenamePlayer::Ask();
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPurchaseButton;
class XUITextEntry;

class ModalDialog_RenamePlayer final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_RenamePlayer)

public:
    struct Payload {
        Callback<void()> onProfileRenamed = {}; ///< called when it's gone, if the server has answered
    };
    static ModalDialog_RenamePlayer* Show(Callback<void()> onProfileRenamed);
    /// Who has another name since lately has to wait. He is told how long.
    static void ShowIfAllowed(Callback<void()> onProfileRenamed);
    using Answer = bool; ///< whether he has another name now
    static Task<bool> Ask();

    Ref<XUITextEntry> buttonEditText;
    Ref<XUIButtonHelper> buttonAction; ///< if it costs nothing
    Ref<XUIButtonHelper> buttonCancel;
    Ref<XUIPurchaseButton> buttonPurchase;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnPreHide() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void OnClickAction();
    Task<> RenameProfile();
};
