// ModalDialog_ChatMutes.h: the players whom this one has muted, so that he can read again what they write.
#pragma once

#include "frontend/chat/SwitchOffDialog.h"

class ModalDialog_ChatMutes final : public SwitchOffDialog
{
    REFLECTED_OBJECT(ModalDialog_ChatMutes)

public:
    /// Nothing happens while players aren't offered to mute others.
    static void Open();

    struct Payload {
    };
    TRANSIENT Payload payload;

protected:
    void Populate() override;
    Task<Outcome> End(std::vector<std::size_t> switchedOff) override;

private:
    std::vector<MetaID> players;
};
