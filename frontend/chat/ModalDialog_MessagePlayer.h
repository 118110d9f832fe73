// ModalDialog_MessagePlayer.h: lets the player write to another one, whom only these two can read.
//
//     World::StartTask(ModalDialog_MessagePlayer::Write(who.player, who.name));
#pragma once

#include "server/MetaID.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUITextEntry;

/// It stays until the message has arrived, so that nobody has to write it twice.
class ModalDialog_MessagePlayer final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_MessagePlayer)

public:
    /// Ends when he has written, or doesn't want to. Who can't write is told why.
    static Task<> Write(MetaID player, std::string name);

    struct Payload {
        MetaID player;
        std::string name;
    };
    using Answer = bool; ///< whether he has written
    static constexpr bool isSingle = true;

    Ref<XUITextEntry> buttonStartMessage;
    Ref<XUIButtonHelper> buttonSend;
    Ref<XUIButtonHelper> buttonCancel;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnPreHide() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void Send();
    Task<> SendAsync(std::string text);
};
