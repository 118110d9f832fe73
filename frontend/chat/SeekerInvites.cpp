/*
 * Decides whether the player may invite the writer of a chat message into his cartel, and sends
 * that invite. Sent invites are kept in the preferences as a time and a message ID, because both
 * the limit and the rule of one invite for each message need them after a restart. CanInviteSeeker
 * reads that list, and InviteSeeker asks it again before it sends, then adds to the list.
 */
#include "frontend/chat/SeekerInvites.h"

#include "data/PlayerPrefsHelper.h"
#include "engine/platform/Preferences.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "server/StoredTime.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

namespace
{

/// "1234@message", with the time.
constexpr const char* preference = "UI_Chat_SeekerInvites";
/// No message stands in a room for so long.
constexpr std::chrono::days longestStay{7};

struct SentInvite {
    MetaID message;
    ServerTime time;
};

std::vector<SentInvite> ReadInvites()
{
    std::vector<SentInvite> invites;
    for (const std::string& stored : PlayerPrefsHelper::ReadStringList(preference)) {
        // Without an '@' the whole text is read as a time, but the test below drops the entry
        // anyway.
        const std::size_t end = stored.find('@');
        const ServerTime time = ReadStoredTime(stored.substr(0, end));
        if (end != std::string::npos && time.SpanFromServer() < longestStay)
            invites.push_back({MetaID(stored.substr(end + 1)), time});
    }
    return invites;
}

// Writes back only what ReadInvites still accepts, so entries of seven days or more leave the
// preferences here.
void StoreInvite(const MetaID& message)
{
    std::vector<std::string> stored;
    for (const SentInvite& invite : ReadInvites())
        stored.push_back(WriteStoredTime(invite.time) + "@" + invite.message.Text());
    stored.push_back(WriteStoredTime(ServerTime(ServerClock::GetServerTime())) + "@" + message.Text());
    PlayerPrefsHelper::WriteStringList(preference, stored);
    Preferences::Save();
}

/// Below 0 there is no limit.
bool IsBelowLimit(const std::vector<SentInvite>& invites)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::chrono::seconds span(consts.chatRecruitMaxInvitesTimeSeconds);
    // With a limit of 3 and a span of 3600 seconds, two invites in the last hour give 2 < 3 and
    // another may go. Then 3 < 3 fails until the oldest is an hour old.
    const auto recent = std::ranges::count_if(invites, [&](const SentInvite& each) { return each.time.SpanFromServer() < span; });
    return consts.chatRecruitMaxInvites < 0 || recent < consts.chatRecruitMaxInvites;
}

} // namespace

bool CanInviteSeeker(const MetaChatMessage& message)
{
    const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
    // Needs a cartel, the permit to invite, and a message that isn't his own.
    if (!cartel || !CartelHelpers::CheckCartelMemberPermit(cartel->GetPlayer(), MetaCartelPermitIndex::Invite) ||
        message.profileID == ProfileManager::Instance()->GetAnalID())
        return false;
    const std::vector<SentInvite> invites = ReadInvites();
    return std::ranges::count(invites, message.internalID, &SentInvite::message) == 0 && IsBelowLimit(invites);
}

Task<Outcome> InviteSeeker(MetaChatMessage message)
{
    if (!CanInviteSeeker(message))
        co_return Outcome::Declined;
    {
        const UIHelper::ServerWaitScope wait(1);
        const Reply reply =
            co_await Replied(SendRequest("CartelInviteMember2", {.s = CardMessage::Texts{MetaUTF8String::Encode("")},
                                                                 .u = CardMessage::Ids{message.profileID, message.internalID}}));
        if (CartelHelpers::JoinClanGracefulFailed(reply) || reply.outcome != Outcome::Done)
            co_return reply.outcome;
    }
    // Stored only once the server has done it, so a failed invite neither counts towards the limit
    // nor keeps him from trying again.
    StoreInvite(message.internalID);
    ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = "TX_CHAT_PopupMenu_InviteToJoinCartel_Title",
                                                            .prompts = {"TX_CHAT_PopupMenu_InviteToJoinCartel_Prompt"},
                                                            .positivePrompt = "TX_CHAT_PopupMenu_InviteToJoinCartel_ButtonText",
                                                            .fader = DialogBasePayload::FaderType::Dark});
    co_return Outcome::Done;
}
