/*
 * Carries out the changes of the player's own cartel: joining, asking to join and leaving, and
 * also invites others. JoinCartel, AwaitJoin and LeaveCartel each hold an OwnCartelChange while
 * they work, so that a second change is declined until the first has ended. Once the server has
 * agreed, the change is counted, the caches are emptied, the player's cartel is fetched, and only
 * then are the new menus shown. The last request to join is kept in the player's preferences, from
 * which, together with the inbox, GetCartelJoinButton works out the state of the button.
 */
#include "frontend/cartels/CartelMembership.h"

#include "analytics/AnalyticsDataManager.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/World.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelOverviews.h"
#include "frontend/cartels/CartelRowLook.h"
#include "frontend/cartels/MenuMode_Cartel.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/PlayerMenu.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

// It holds one cartel's id, so after he has asked a second cartel, the first no longer counts as
// waiting.
constexpr const char* lastJoinRequest = "UI_Cartel_LastJoinRequestID";

Global<bool> isChanging = false;
// This only grows, so two readings that differ show that a change has succeeded between them.
Global<int> doneCount = 0;

/// Whether he wants to leave. One question at a time.
struct LeaveQuestion {
    // This doesn't look whether a question is open already, so its maker must. The destructor also
    // clears the flag if the waiting coroutine is destroyed.
    LeaveQuestion() { isOpen = true; }
    ~LeaveQuestion() { isOpen = false; }
    LeaveQuestion(const LeaveQuestion&) = delete;

    static inline Global<bool> isOpen = false;
};

/// "TX_CARTEL_IsFull" for its title, message and button.
void Explain(const std::string& key, std::string message = {})
{
    ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = key + "_Title",
                                                            .prompts = {message.empty() ? key + "_Message" : std::move(message)},
                                                            .positivePrompt = key + "_ButtonText",
                                                            .fader = DialogBasePayload::FaderType::Dark});
}

void EndLesson()
{
    auto& lessons = *TutorialManager::Instance();
    if (lessons.GetActiveTutorialID() == "joinClan") {
        lessons.ConsumeAndClear("joinClan");
        lessons.CheckStartTutorial();
    } else {
        lessons.Consume("joinClan");
    }
}

/// As new as the player sees it.
Task<std::optional<MetaCartel>> FindCartel(MetaID id)
{
    auto* cartels = CartelDataManager::Instance();
    // An overview from a list saves a request. What is cached goes through Fetch, which asks the
    // server only if it's old.
    if (!cartels->GetCached(id))
        if (const MetaCartel* overview = FindCartelOverview(id))
            co_return *overview;
    const CartelPtr cartel = co_await cartels->Fetch(id);
    co_return cartel ? std::optional(cartel->cartel) : std::nullopt;
}

/// What the cartel has written to him, and he hasn't answered yet.
std::vector<MetaID> FindPost(const MetaID& cartel, std::initializer_list<MetaMessageType> types)
{
    std::vector<MetaID> found;
    for (const MetaMessage& each : InboxManager::Instance()->GetMessages(InboxManager::Group::Default))
        if (std::ranges::count(types, each.msgType) > 0 && each.Text(1) == cartel.Text() && IsShown(each))
            found.push_back(each.internalID);
    return found;
}

/// By one of these he can join, whoever else may.
std::vector<MetaID> FindInvitations(const MetaID& cartel)
{
    return FindPost(cartel, {MetaMessageType::MsgTypeCartelInvite, MetaMessageType::MsgTypeCartelJoinAccept});
}

std::vector<MetaID> FindRefusals(const MetaID& cartel)
{
    return FindPost(cartel, {MetaMessageType::MsgTypeCartelJoinDeny});
}

bool IsFull(const MetaCartel& cartel)
{
    return cartel.numMembers >= MetaConstsManager::metaConsts->cartelMaxMembers;
}

/// Whether he may ask for it. Otherwise he is told why not.
bool CheckCanJoin(const MetaCartel& cartel)
{
    // Having exactly the required trophies is enough. This comes before the size, so who fails
    // both hears of the trophies alone.
    if (!CartelHelpers::CheckCartelJoinCriteria(ProfileManager::Instance()->Trophies(), cartel.minTrophies)) {
        Explain("TX_CARTEL_NotEnoughTrophies",
                TextManager::Msg("TX_CARTEL_NotEnoughTrophies_Message", {{"<VALUE>", FormatNumber(cartel.minTrophies)}}));
        return false;
    }
    if (IsFull(cartel)) {
        Explain("TX_CARTEL_IsFull");
        return false;
    }
    return true;
}

Task<Outcome> AskToJoin(MetaID cartel)
{
    {
        const UIHelper::ServerWaitScope wait;
        // Old refusals must go before the new request, or GetCartelJoinButton would take them for
        // its answer and offer the button again. The request is sent whether or not that succeeds.
        if (std::vector<MetaID> refusals = FindRefusals(cartel); !refusals.empty())
            co_await Replied(RequestActionPost(std::move(refusals))); // He has read them.
        const Reply reply = co_await Replied(
            SendRequest("CartelChatRequestJoin", {.s = CardMessage::Texts{MetaUTF8String::Encode("")}, .u = CardMessage::Ids{cartel}}));
        if (CartelHelpers::JoinClanGracefulFailed(reply) || reply.outcome != Outcome::Done)
            co_return reply.outcome;
    }
    // Stored only after the server has taken the request, as it disables the button.
    PlayerPrefsHelper::WriteString(lastJoinRequest, cartel.Text());
    Explain("TX_CARTEL_JoinInviteOnly");
    co_return Outcome::Done;
}

/// Ends when his new cartel has come.
Task<Outcome> AwaitMembership(std::shared_ptr<RequestHandle> request)
{
    // It's optional so that it can end before a refusal opens its dialog.
    std::optional<UIHelper::ServerWaitScope> wait(std::in_place);
    const Reply reply = co_await Replied(request);
    wait.reset();
    if (CartelHelpers::JoinClanGracefulFailed(reply) || reply.outcome != Outcome::Done)
        co_return reply.outcome;
    // The change stands from here on, even if the fetch below fails.
    OwnCartelChange::SetDone();
    ForgetCartelJoinRequest();
    if (auto* hub = AnalyticsDataManager::NullableInstance())
        hub->LogClanChange({.newClanId = CartelHelpers::GetPlayerCartelID().Text(), .action = "join"});
    // Waited for, so that the callers can show the new cartel, while the inbox is refreshed on its
    // own.
    co_await CartelHelpers::OnCartelChanged();
    World::StartTask(InboxManager::Instance()->Refresh()); // Invitations to it are gone.
    co_return Outcome::Done;
}

Task<bool> AskToLeave()
{
    if (LeaveQuestion::isOpen)
        co_return false;
    const LeaveQuestion question;
    co_return co_await ModalDialog_GenericConfirmation::Ask({.title = "TX_CARTEL_LeavePrompt_Title",
                                                             .prompts = {"TX_CARTEL_LeavePrompt_Message"},
                                                             .positivePrompt = "TX_CARTEL_LeavePrompt_ButtonText",
                                                             .negativePrompt = "TX_GENERIC_CANCEL",
                                                             .onUpdate = Bind(&WarnByColour),
                                                             .fader = DialogBasePayload::FaderType::Dark});
}

Task<> Invite(MetaID player)
{
    const auto wait = std::make_unique<UIHelper::ServerWaitScope>();
    const Reply reply = co_await Replied(
        SendRequest("CartelInviteMember", {.s = CardMessage::Texts{MetaUTF8String::Encode("")}, .u = CardMessage::Ids{player}}));
    wait->Dismiss();
    if (CartelHelpers::JoinClanGracefulFailed(reply) || reply.outcome != Outcome::Done)
        co_return;
    ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = "TX_CHAT_PopupMenu_InviteToJoinCartel_Title",
                                                            .prompts = {"TX_CHAT_PopupMenu_InviteToJoinCartel_Prompt"},
                                                            .positivePrompt = "TX_CHAT_PopupMenu_InviteToJoinCartel_ButtonText",
                                                            .fader = DialogBasePayload::FaderType::Dark});
}

const PlayerMenuOption invite(
    PlayerMenuOption::Place::InviteToCartel, "TX_CHAT_PopupMenu_InviteToJoinCartel",
    [](const PlayerMenuSubject& who) {
        // Only the cache is asked, since this can't wait for the server. Until the player's cartel
        // has come, the answer is no.
        const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
        return who.player.Valid() && who.canBeInvitedToCartel && cartel && CartelHelpers::GetCanInvitePlayerToCartel(who.cartel) &&
               CartelHelpers::CheckCartelMemberPermit(cartel->GetPlayer(), MetaCartelPermitIndex::Invite);
    },
    [](PlayerMenuSubject who) { World::StartTask(Invite(std::move(who.player))); });

} // namespace

Task<Outcome> JoinCartel(MetaID id)
{
    // This must come before the constructor below, which throws if a change is under way.
    if (OwnCartelChange::IsUnderWay() || CartelHelpers::GetIsPlayerCartelValid() || !CartelHelpers::CanJoinCartel())
        co_return Outcome::Declined;
    const OwnCartelChange change;
    const std::optional<MetaCartel> cartel = co_await FindCartel(id);
    if (!cartel)
        co_return Outcome::Failed;
    EndLesson();
    // An invitation skips the checks of trophies and size here, and lets him join an invite-only
    // cartel at once; the server may still decline.
    const std::vector<MetaID> invitations = FindInvitations(id);
    if (invitations.empty() && !CheckCanJoin(*cartel))
        co_return Outcome::Declined;
    // Done then means only that the request was sent: he isn't a member yet.
    if (invitations.empty() && cartel->access == MetaCartelAccess::InviteOnly)
        co_return co_await AskToJoin(id);
    Sound::Play("Hud/JoinCartel");
    // Answering an invitation is the join itself, so JoinCartel isn't sent then, and one answer is
    // enough if there are several.
    const Outcome outcome = co_await AwaitMembership(invitations.empty() ? SendRequest("JoinCartel", {.u = CardMessage::Ids{id}})
                                                                         : RequestActionPost({invitations.front()}));
    if (outcome != Outcome::Done)
        co_return outcome;
    if (MenuOverlay_SocialFoldout::IsOpen()) {
        MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Cartel);
    } else {
        MenuMode_Cartel::ShowForCartel(CartelHelpers::GetPlayerCartelID(), true, true);
        World::StartTask(MenuOverlay_SocialFoldout::ShowChatWindowOn(MenuModes::cartel, SocialPage::Cartel));
    }
    co_return Outcome::Done;
}

Task<Outcome> AwaitJoin(std::shared_ptr<RequestHandle> request)
{
    if (OwnCartelChange::IsUnderWay())
        co_return Outcome::Declined;
    const OwnCartelChange change;
    Sound::Play("Hud/JoinCartel");
    const Outcome outcome = co_await AwaitMembership(std::move(request));
    if (outcome != Outcome::Done)
        co_return outcome;
    // Unlike in JoinCartel, the lesson ends only after success.
    EndLesson();
    if (MenuController::GetMode() == MenuModes::cartel) {
        MenuOverlay_SocialFoldout::HideChatWindow();
        MenuMode_Cartel::ShowForCartel(CartelHelpers::GetPlayerCartelID(), true, true);
    }
    co_return Outcome::Done;
}

Task<Outcome> LeaveCartel()
{
    // Kept to compare after the question, during which his membership can change.
    const MetaID id = CartelHelpers::GetPlayerCartelID();
    // The question comes last, so that it's asked only if he could leave now.
    if (!id.Valid() || OwnCartelChange::IsUnderWay() || !co_await AskToLeave())
        co_return Outcome::Declined;
    // IsUnderWay is tested again because another change may have begun during the question, and
    // the constructor below would throw.
    if (id != CartelHelpers::GetPlayerCartelID() || OwnCartelChange::IsUnderWay())
        co_return Outcome::Declined; // Somebody has thrown him out while he thought about it.
    const OwnCartelChange change;
    // Taken before the request, because OnCartelChanged empties the cache. The shared pointer
    // keeps the member alive meanwhile; without a cached cartel the duration is logged as 0.
    const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
    const MetaCartelMember* player = cartel ? cartel->GetPlayer() : nullptr;
    const std::int64_t duration = player ? GetMembershipSeconds(*player) : 0;
    {
        const UIHelper::ServerWaitScope wait;
        const Reply reply = co_await Replied(SendRequest("LeaveCartel"));
        if (CartelHelpers::JoinClanGracefulFailed(reply) || reply.outcome != Outcome::Done)
            co_return reply.outcome;
    }
    OwnCartelChange::SetDone();
    if (auto* hub = AnalyticsDataManager::NullableInstance())
        hub->LogClanChange({.oldClanId = id.Text(), .action = "leave", .membershipDuration = duration});
    // The old cartel's events leave the list of previous menus before he is shown anything new, so
    // that he isn't led back into them.
    LeaveEvents();
    co_await CartelHelpers::OnCartelChanged();
    if (MenuOverlay_SocialFoldout::IsOpen())
        MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Cartel);
    else
        MenuMode_Cartel::ShowForCartel({}, false, true);
    co_return Outcome::Done;
}

void LeaveEvents()
{
    using enum EventItem::ActiveState;
    // Counts the removed mission and lobby menus. Leaderboards aren't counted, so if only they
    // were removed, the game session stays.
    int sessions = 0;
    for (const LiveEvent& event : LeaderboardManager::Instance()->GetActiveEvents()) {
        const EventItem::ActiveState state = GetPhase(*event).state;
        if (event->cat != LeaderboardCategory::Cartel || (state != Live && state != Finished))
            continue;
        if (event->showcase)
            sessions +=
                MenuController::RemovePreviousMode(MenuModes::arenaMission) + MenuController::RemovePreviousMode(MenuModes::pvp1v1Lobby);
        else
            sessions += MenuController::RemovePreviousMode(MenuModes::eventMission);
        MenuController::RemovePreviousMode(MenuModes::leaderboard);
    }
    if (MenuController* menus = MenuController::NullableInstance(); menus && sessions > 0)
        menus->gamePlayGameSession = nullptr;
}

std::int64_t GetMembershipSeconds(const MetaCartelMember& member)
{
    // The absolute span keeps the result from being negative if the clocks differ a little, and
    // the cast drops fractions: 90.9 seconds give 90.
    return std::chrono::duration_cast<std::chrono::seconds>(member.joined.AbsSpanFromServer()).count();
}

CartelJoinButton GetCartelJoinButton(const MetaCartel& cartel)
{
    // This comes first, so that even somebody with an invitation gets the disabled button.
    if (IsFull(cartel))
        return {"TX_CARTEL_Info_FullButton", false};
    const bool canJoin = CartelHelpers::CanJoinCartel() && !CartelHelpers::GetIsPlayerCartelValid();
    if (cartel.access != MetaCartelAccess::InviteOnly || !FindInvitations(cartel.internalID).empty())
        return {"TX_CARTEL_Info_JoinButton", canJoin};
    // He waits while the last request went to this cartel and no refusal from it lies in the
    // inbox; a refusal lets him ask again.
    const bool isWaiting =
        PlayerPrefsHelper::ReadString(lastJoinRequest, "") == cartel.internalID.Text() && FindRefusals(cartel.internalID).empty();
    return {"TX_CARTEL_Info_RequestJoinButton", canJoin && !isWaiting};
}

void ForgetCartelJoinRequest()
{
    // Otherwise, after joining and leaving again, the button could still wait for an old request.
    PlayerPrefsHelper::WriteString(lastJoinRequest, "");
}

OwnCartelChange::OwnCartelChange()
{
    // The flag is read and set in one step. If this throws, the destructor doesn't run, so the
    // change that is under way keeps its flag.
    if (std::exchange(*isChanging, true))
        throw std::logic_error("The player's cartel is being changed already.");
}

OwnCartelChange::~OwnCartelChange()
{
    // Runs on each way out of the coroutine, so an early co_return can't leave later changes
    // blocked.
    isChanging = false;
}

void OwnCartelChange::SetDone()
{
    // Static, so that AwaitMembership can count a change whose object its caller holds.
    ++*doneCount;
}

int OwnCartelChange::CountDone()
{
    return doneCount;
}

bool OwnCartelChange::IsUnderWay()
{
    return isChanging;
}
