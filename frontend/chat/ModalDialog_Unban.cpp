/*
 * Fetches the recent bans, lists them as rows and lifts those that are switched off. If the
 * request is done but brings no list, the dialog opens empty; if it isn't done, no dialog opens.
 */
#include "frontend/chat/ModalDialog_Unban.h"

#include "player/AccountRequests.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

Task<> ModalDialog_Unban::Present()
{
    std::optional<std::vector<MetaBannedUser>> users;
    {
        const UIHelper::ServerWaitScope wait(-1);
        const auto reply = co_await Replied(RequestAdminRecentBans());
        if (reply.outcome == Outcome::Done)
            users = reply.result.value_or(std::vector<MetaBannedUser>());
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
    // The indices count the rows in the order in which Populate added them, so payload.users must
    // not be reordered in between. With 0 and 2, the first and third are unbanned.
    for (const std::size_t index : switchedOff)
        users.push_back(payload.users.at(index));
    const UIHelper::ServerWaitScope wait(-1);
    co_return (co_await Replied(RequestAdminUnban(users))).outcome;
}

#include "frontend/chat/ModalDialog_Unban.described.h"
