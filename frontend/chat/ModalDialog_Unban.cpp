#include "frontend/chat/ModalDialog_Unban.h"

#include "player/AccountRequests.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

Task<> ModalDialog_Unban::Present()
{
    std::optional<std::vector<MetaBannedUser>> users;
    {
        const UIHelper::ServerWaitScope wait(-1);
        const auto request = RequestAdminRecentBans();
        co_await request;
        if (request->Acknowledge() == Outcome::Done)
            users = request->returnParam.value_or(std::vector<MetaBannedUser>());
    }
    if (users)
        Show<ModalDialog_Unban>(&UIPrefabContainer::prefabDialogUnban, {*users}, {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_Unban::Populate()
{
    for (const MetaBannedUser& user : payload.users)
        Add(user.name.text, user.profileID);
}

Task<Outcome> ModalDialog_Unban::End(std::vector<std::size_t> switchedOff)
{
    std::vector<MetaBannedUser> users;
    for (const std::size_t index : switchedOff)
        users.push_back(payload.users.at(index));
    const UIHelper::ServerWaitScope wait(-1);
    const auto request = RequestAdminUnban(users);
    co_await request;
    co_return request->Acknowledge();
}

#include "frontend/chat/ModalDialog_Unban.described.h"
