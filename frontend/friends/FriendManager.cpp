/*
 * Keeps the friend list in step with the server and carries out what the player does with friends.
 * An action holds isActing for its whole run, dialogs included, and sends its request through Act,
 * which announces a success and marks the list as outdated when the server declines. EachFrame
 * then has it fetched again through ValidateFriendCache at a quiet moment. Statuses and counts are
 * worked out from cashFriendData at each call and not stored, so an invitation lapses by time
 * alone.
 */
#include "frontend/friends/FriendManager.h"

#include "analytics/AnalyticsDataManager.h"
#include "core/MenuModes.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/Obtain.h"
#include "frontend/friends/FriendGifts.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/foldout/SocialTab.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/BlackSpotMask.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

namespace
{

const ServiceRegistration<FriendManager> service;

constexpr std::string_view visitPageKey = "FriendManager:VisitPage";

const UserPropertySource properties([](UserProperties& user) {
    const std::shared_ptr<const MetaCashFriends> data = *cashFriendData;
    // Until there is data the properties are left as they are, rather than set to zero friends.
    if (!data)
        return;
    const FriendManager::Counts counts = FriendManager::GetTotalFriendCounts();
    user.invitesCompleted = data->installs;
    user.ingameFriends = counts.game;
    user.ingameLinks = counts.link;
});

bool IsValid(const std::optional<ServerTime>& asked)
{
    // Without a time it counts as lapsed. With friendsRequestTimeout at 60, one asked 59 minutes
    // ago still holds, one asked 60 minutes ago doesn't.
    return asked && asked->SpanFromServer() < std::chrono::minutes(MetaConstsManager::metaConsts->friendsRequestTimeout);
}

/// Friends by link come on top.
bool IsLimitReached()
{
    const FriendManager::Counts counts = FriendManager::GetTotalFriendCounts();
    // Open invitations take up places already: 45 friends and 5 invited reach a maximum of 50.
    // When an invitation lapses its place is free again.
    return counts.game + counts.invited >= MetaConstsManager::metaConsts->friendsMaxCount_Game;
}

/// The texts are "TX_FRIENDS_PopUp_..._Title", and so on.
ModalDialog_GenericConfirmation::Payload GetMessage(std::string_view name)
{
    const std::string key = fmt::format("TX_FRIENDS_PopUp_{}", name);
    return {.title = key + "_Title",
            .prompts = {key + "_Message"},
            .positivePrompt = key + "_ButtonText",
            .fader = DialogBasePayload::FaderType::Dark,
            .layout = ModalDialog_GenericConfirmation::Layout::OneButtonPositive};
}

} // namespace

// ---- Whether there are friends

bool FriendManager::GetIsFriendSystemEnabled()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (!ProfileManager::ProfileValid())
        return false;
    const Profile& player = ProfileManager::Instance()->GetProfile();
    // The mask works only on profiles with specere set, and comes before both switches below, so
    // for those it also overrules the exception for staff.
    if (player.specere && (consts.uiBlackSpotMask & bsMaskFriends) != 0)
        return false;
    return consts.friendsEnabled || (consts.friendsEnabledForZubOnly && player.IsStaff());
}

bool FriendManager::GetIsInviteSystemEnabled()
{
    return GetIsFriendSystemEnabled() && !MetaConstsManager::metaConsts->friendsShareURL.empty();
}

FriendManager::Status FriendManager::GetFriendStatus(const MetaCashFriend& player)
{
    // These two flags are looked at before the connections: once one is set, its time alone
    // decides. A lapsed request becomes Unknown, which is the one status that InvitePlayer
    // accepts.
    if (player.invited)
        return IsValid(player.invitedTime) ? Status::Invited : Status::Unknown;
    if (player.requested)
        return IsValid(player.requestedTime) ? Status::Requested : Status::Unknown;
    return player.gConnected ? Status::GameFriend : player.lConnected ? Status::LinkFriend : Status::Unknown;
}

FriendManager::Status FriendManager::GetFriendStatus(const MetaID& player) const
{
    const std::shared_ptr<const MetaCashFriends> data = *cashFriendData;
    if (!data)
        return Status::Unknown;
    const auto found = std::ranges::find(data->cashFriends, player, &MetaCashFriend::profileID);
    return found == data->cashFriends.end() ? Status::Unknown : GetFriendStatus(*found);
}

FriendManager::Counts FriendManager::GetTotalFriendCounts()
{
    Counts counts;
    if (const std::shared_ptr<const MetaCashFriends> data = *cashFriendData)
        for (const MetaCashFriend& each : data->cashFriends) {
            const Status status = GetFriendStatus(each);
            // Each comparison adds 0 or 1. An entry counts once at most, and a lapsed one nowhere,
            // so the four numbers can add up to less than the list.
            counts.game += status == Status::GameFriend;
            counts.link += status == Status::LinkFriend;
            counts.invited += status == Status::Invited;
            counts.requested += status == Status::Requested;
        }
    return counts;
}

// ---- What the player does

Task<Outcome> FriendManager::Act(Callback<std::shared_ptr<RequestHandle>()> send, bool tellsIfDeclined)
{
    UIHelper::ServerWaitScope wait;
    const Outcome outcome = (co_await Replied(send())).outcome;
    // Taken down here and not at the end of the scope, so that the wait sign is gone before
    // listeners run or a message opens.
    wait.Dismiss();
    if (outcome == Outcome::Declined) { // The server knows something else.
        // Both lines are needed: the flag makes EachFrame ask again, and without a last update
        // ValidateFriendCache can't take the list for fresh and return early.
        lastUpdate.reset();
        hasNewContent = true;
        if (tellsIfDeclined)
            TellThatDeclined();
    }
    if (outcome == Outcome::Done) {
        friendsChanged->Broadcast("FriendManager::friendsChanged");
        SocialTab::Recount();
    }
    co_return outcome;
}

Task<Outcome> FriendManager::InvitePlayer(MetaID player, Callback<void()> manage)
{
    // A second tap while the first action or its dialog is still going on ends here without a
    // message. So does asking someone who is already a friend or has an open request.
    if (isActing || GetFriendStatus(player) != Status::Unknown)
        co_return Outcome::Declined;
    const Action action(*this);
    if (IsLimitReached()) {
        auto message = GetMessage("InviteLimitReached");
        if (manage) {
            // The second button appears only if the caller has given a way to the list. Its text
            // key is the positive one with "_Manage" added.
            message.layout = ModalDialog_GenericConfirmation::Layout::TwoButton;
            message.negativePrompt = message.positivePrompt + "_Manage";
            message.negativeAction = std::move(manage);
        }
        co_await ModalDialog_GenericConfirmation::Ask(std::move(message));
        co_return Outcome::Declined;
    }
    // The false keeps Act from telling about a refusal, since the message below does so. Otherwise
    // the player would get two.
    const Outcome outcome = co_await Act(Bind([player] { return RequestCFRequest(player); }), false);
    if (outcome != Outcome::Failed)
        co_await ModalDialog_GenericConfirmation::Ask(GetMessage(outcome == Outcome::Done ? "InviteSent" : "InviteGracefulFail"));
    co_return outcome;
}

Task<Outcome> FriendManager::AcceptFriend(MetaID player)
{
    if (isActing)
        co_return Outcome::Declined;
    const Action action(*this);
    // The limit is the same as for inviting, open invitations included: with a maximum of 50, 48
    // friends and 2 invited leave no room to accept anybody.
    if (IsLimitReached()) {
        co_await ModalDialog_GenericConfirmation::Ask(GetMessage("AcceptLimitReached"));
        co_return Outcome::Declined;
    }
    co_return co_await Act(Bind([player] { return RequestCFAccept(player); }));
}

Task<Outcome> FriendManager::RemoveFriend(MetaID player)
{
    if (isActing)
        co_return Outcome::Declined;
    const Action action(*this);
    // This asks nothing back. A caller that wants a confirmation has to get it first, as the
    // friends' page does for friends but not for requests.
    co_return co_await Act(Bind([player] { return RequestCFRemove(player); }));
}

Task<Outcome> FriendManager::ExchangeGifts(Callback<std::shared_ptr<RequestHandle>()> send, std::string reason)
{
    if (isActing)
        co_return Outcome::Declined;
    const Action action(*this);
    const ProfileManager& player = *ProfileManager::Instance();
    // The name is held for the whole exchange, so that both balances are of the same commodity
    // even if the tuning changes while the request runs.
    const std::string commodity(GetGiftCommodity());
    const std::int64_t before = player.Commodity(commodity);
    const Outcome outcome = co_await Act(std::move(send));
    auto* hub = AnalyticsDataManager::NullableInstance();
    // What was received is the difference of the balances: 500 before and 800 after are logged as
    // 300. Whatever else changes the balance during the request is counted with it.
    if (outcome == Outcome::Done && hub)
        hub->LogReceiveItem({.reward = AnalyticsDataManager::BuildRewardTable(
                                 {GetValueAsGiftedCommodity(ProfileManager::Instance()->Commodity(commodity) - before)}),
                             .reason = std::move(reason),
                             .context = AnalyticsDataManager::BuildContextInformation()});
    co_return outcome;
}

Task<Outcome> FriendManager::AcceptAndSendGift(MetaID player)
{
    // The callback owns its copy of the id, because the request is sent only when ExchangeGifts
    // gets to it.
    return ExchangeGifts(Bind([player = std::move(player)] { return RequestCFAction(player); }), "cashFriendAction");
}

Task<Outcome> FriendManager::AcceptAndSendGiftsToAll()
{
    return ExchangeGifts(Bind(&RequestCFActionAll), "cashFriendActionAll");
}

// ---- What the server knows

/// Often the player does something else meanwhile. The page for which he waits shows that itself.
Task<bool> FriendManager::FetchFriends()
{
    // Cleared before the request and not after it, so that a change signalled while the reply is
    // on its way sets it again and isn't lost.
    hasNewContent = false;
    const Reply reply = co_await Replied(RequestCFInfo());
    if (reply.outcome != Outcome::Done) {
        hasNewContent = true; // Perhaps: it's asked again.
        co_return false;
    }
    lastUpdate = Time::RealtimeSinceStart();
    friendsChanged->Broadcast("FriendManager::friendsChanged");
    SocialTab::Recount();
    co_return true;
}

Task<bool> FriendManager::ValidateFriendCache()
{
    const double lifetime = 60.0 * MetaConstsManager::metaConsts->friendsCacheDuration;
    // All who ask while a fetch is running wait for that one and get its result, so there are
    // never two at once from here.
    if (!running.IsRunning()) {
        // The tuning is in minutes, the clock in seconds: a duration of 5 keeps the list for 300
        // seconds. False is returned for a fresh list as well as for a failed fetch.
        if (lastUpdate && Time::RealtimeSinceStart() - *lastUpdate <= lifetime)
            co_return false;
        running = World::StartTask(FetchFriends());
    }
    co_return co_await running;
}

Task<> FriendManager::ValidateCandidateCache()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const double now = Time::RealtimeSinceStart();
    if (consts.friendsCandidateCount < 1 ||
        (lastCandidateCacheUpdate && now - *lastCandidateCacheUpdate < 60.0 * consts.friendsCandidateTimeout))
        co_return;
    const std::optional<double> before = std::exchange(lastCandidateCacheUpdate, now); // Others needn't ask meanwhile.
    const UIHelper::ServerWaitScope wait;
    auto reply = co_await Replied(RequestFindFriendCandidates(consts.friendsCandidateCount));
    // A reply without a list empties the candidates. After a failure the old ones stay, and the
    // former time is put back so that the next call may ask again.
    if (reply.outcome == Outcome::Done)
        candidates = std::move(reply.result).value_or(std::vector<MetaFriendCandidate>());
    else
        lastCandidateCacheUpdate = before;
}

void FriendManager::OnCreate()
{
    // The signal only sets hasNewContent. It may come at any moment, and EachFrame picks the time
    // to ask.
    InboxManager::friendsChanged->Add(Bind<&FriendManager::OnFriendDataChangedSignal>(this));
    MenuController::screenBegan->Add(Bind<&FriendManager::OnScreenBegan>(this));
}

void FriendManager::OnScreenBegan(MenuModes mode)
{
    if (mode == MenuModes::map && GetIsFriendSystemEnabled())
        World::StartTask(ValidateFriendCache());
}

Task<> FriendManager::OnProfileReady(int /*bootCount*/)
{
    // Without these times the next validation asks the server however recently the last one did,
    // so nothing is taken over from the profile before.
    lastUpdate.reset();
    lastCandidateCacheUpdate.reset();
    candidates.clear();
    isInvitePending = true;
    co_return;
}

void FriendManager::EachFrame()
{
    constexpr double interval = 10; // Also after a failure.

    // The flags come first, so a frame with nothing to ask stops there. The rest holds the
    // requests back while the player is in a game, typing or waiting, or while other requests are
    // queued.
    if ((!hasNewContent && !isInvitePending) || Time::unscaledTime < nextCheck || !GetCurrentModeIsStable() ||
        MenuController::GetMode() == MenuModes::inGame || !GetIsFriendSystemEnabled() || UIHelper::IsWaitingForServer() ||
        OSKHelper::Instance()->GetIsActive() || ServerDataManager::Instance()->RequestsInQueue() > 0)
        return;
    // Set before the tasks start: a fetch that fails raises hasNewContent again, and without this
    // it would be repeated on the next frame.
    nextCheck = Time::unscaledTime + interval;
    // The task clears the flag itself once it has found a stored code. Until then this looks again
    // after each interval.
    if (isInvitePending)
        World::StartTask(StorePendingInvite());
    if (hasNewContent)
        World::StartTask(ValidateFriendCache());
}

// ---- What waits for him

std::int64_t FriendManager::GetNotifyCount_GiftsToSend()
{
    const std::shared_ptr<const MetaCashFriends> data = *cashFriendData;
    if (!data)
        return 0;
    const auto waiting = std::ranges::count_if(
        data->cashFriends, [](const MetaCashFriend& each) { return GetGiftState(each).status == GiftState::Status::Allowed; });
    // With 8 friends who may have a present and 5 sends left, the count is 5, so it never promises
    // more than the player can do today.
    return std::min<std::int64_t>(waiting, GetSendsLeft());
}

UINotifyCounts FriendManager::GetNotifyCount() const
{
    // The unvisited page adds 1: with 2 requests and 3 presents to send that makes 6.
    return {.alert = GetNotifyCount_FriendRequests() + GetNotifyCount_GiftsToSend() + GetNotifyState_VisitPage()};
}

bool FriendManager::GetNotifyState_VisitPage()
{
    return PlayerPrefsHelper::ReadBool(visitPageKey, true);
}

void FriendManager::SetNotifyState_VisitPage(bool isNew)
{
    PlayerPrefsHelper::WriteBool(visitPageKey, isNew);
    // Comes after the write, so that a count taken now reads the new value.
    SocialTab::Recount();
}

#include "frontend/friends/FriendManager.described.h"
