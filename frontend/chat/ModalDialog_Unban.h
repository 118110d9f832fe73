// ModalDialog_Unban.h: our own people lift bans.
#pragma once

#include "frontend/chat/SwitchOffDialog.h"
#include "player/MetaProfiles.h"

class ModalDialog_Unban final : public SwitchOffDialog
{
    REFLECTED_OBJECT(ModalDialog_Unban)

public:
    /// With those that there have been lately, for which the player waits.
    static Task<> Present();

    struct Payload {
        std::vector<MetaBannedUser> users;
    };

    TRANSIENT Payload payload;

protected:
    void Populate() override;
    Task<Outcome> End(std::vector<std::size_t> switchedOff) override;
};
