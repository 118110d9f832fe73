/*
 * Keeps the player's post up to date and carries out what each message asks for. EachFrame drives
 * the poll, whose Look asks the server for the number of messages, fetches them if that number
 * tells of news, and then has Tidy act on them. GetPostDuty is the one place that decides about a
 * message: Tidy acts on its answer, and IsShown and the counts follow it, too. What the player has
 * seen is a time for each group, kept in the preferences and cached in lastSeen.
 */
#include "frontend/social/Inbox.h"

#include "core/EnumHelper.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/IMenuOverlay.h"
#include "flow/menus/MenuController.h"
#include "frontend/social/foldout/SocialTab.h"
#include "player/ProfileManager.h"
#include "scripting/expressions/ExpressionContext.h"
#include "server/ServerClock.h"
#include "server/StoredTime.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/MenuRules.h"

using enum MetaMessageType;

namespace
{

const ServiceRegistration<InboxManager> service;

constexpr std::string_view preferenceKeyMostRecent = "UI_Inbox_MostRecentMessageDate_";
constexpr std::string_view lastJoinRequest = "UI_Cartel_LastJoinRequestID"; // CartelMembership keeps it.

// ---- Duties

enum class Criteria { Met, Failed, Damaged };

// Tells whether the message's condition holds. Messages without one, and those already read, pass
// unchecked, so a text doesn't vanish after its opening because the condition has changed.
Criteria CheckCriteria(const MetaMessage& message, const MetaConsts& consts)
{
    if (!consts.inboxClientCheckMsgCriteria || !message.criteria || message.criteria->text.empty() || message.IsRead())
        return Criteria::Met;
    ProfileManager& player = *ProfileManager::Instance();
    if (player.EvaluateExpressionBool(message.criteria->text))
        return Criteria::Met;
    // The evaluation gives false for a broken expression as well as for an unmet one. Compiling it
    // once more tells them apart: only a broken one throws.
    try {
        Expression::Compile(message.criteria->text, player.GetExpressionContext());
        return Criteria::Failed;
    } catch (const std::invalid_argument&) {
        return Criteria::Damaged; // Of which the evaluation has told the log.
    }
}

bool IsTextOver(const MetaMessage& message, DateTime now, const MetaConsts& consts)
{
    using Days = std::chrono::duration<double, std::chrono::days::period>;
    if (message.expireDate && (!message.IsRead() || message.KeepUntilExpireDate()))
        return false; // Until then.
    const bool isNews = message.InboxGroup() == MetaMessage::InBoxGroup::News;
    if (message.IsRead())
        return Days(now - message.openedDate.Time()).count() >=
               double(isNews ? consts.inboxReadNewsMessageLifetime : consts.inboxReadMessageLifetime);
    return Days(now - message.timeStamp.Time()).count() >=
           double(isNews ? consts.inboxUnreadNewsMessageLifetime : consts.inboxUnreadMessageLifetime);
}

} // namespace

// Decides by type first, and then by dates, criteria and age. It changes nothing, so it can be
// asked at any time, and the answer may differ a moment later, as dates pass.
PostDuty GetPostDuty(const MetaMessage& message, DateTime now, const MetaConsts& consts)
{
    using enum PostDuty;
    const bool hasExpired = message.expireDate && message.expireDate->Time() <= now;
    const bool isEarly = message.claimDate && message.claimDate->Time() > now;
    // What a message gets that needs no player: it's collected once its claim date has come, and
    // waits unseen until then.
    const PostDuty automatic = message.AutoAction() && !isEarly ? Collect : Nothing;
    switch (message.msgType) {
    case MsgTypeRequestedCard:
    case MsgTypeAdvertCard:
    case MsgTypeCashFriendSignal:
        return isEarly ? Nothing : Collect;
    case MsgTypeCartelInvite:
    case MsgTypeCartelJoinAccept:
        return hasExpired ? Dismiss : Show;
    case MsgTypeCartelJoinDeny:
        return message.AutoAction() ? automatic : Show;
    case MsgTypeNewCard:
    case MsgTypeNewText:
        break;
    default:
        return automatic;
    }

    // Expiry goes first: a message past its date is over even if its expression is damaged.
    const Criteria criteria = hasExpired ? Criteria::Met : CheckCriteria(message, consts);
    // A damaged condition proves nothing, so the message is neither shown nor removed.
    if (criteria == Criteria::Damaged)
        return Nothing;
    const bool isOver = hasExpired || criteria == Criteria::Failed;
    if (message.msgType == MsgTypeNewCard)
        return isOver ? Dismiss : message.AutoAction() ? automatic : Show;
    if (!isOver && !IsTextOver(message, now, consts))
        return Show;
    // An old chat text leaves just the local store, without a request. Other texts are ended on
    // the server.
    return message.InboxGroup() == MetaMessage::InBoxGroup::Chat ? TakeOut : Collect;
}

bool IsShown(const MetaMessage& message)
{
    return GetPostDuty(message, ServerClock::GetServerTime(), *MetaConstsManager::metaConsts) == PostDuty::Show;
}

// ---- Looking

namespace
{

/// By how many the server's number is higher than ours: it may count others, too, such as those that are over.
std::int32_t GetSurplus(std::int32_t count)
{
    return count - inboxStore->CountValid(ServerClock::GetServerTime());
}

std::vector<MetaID> ListMessages()
{
    std::vector<MetaID> ids;
    for (int group = 0; group < static_cast<int>(InboxManager::Group::TotalGroups); ++group)
        for (const MetaMessage& message : inboxStore->GetMessages(static_cast<InboxManager::Group>(group)))
            ids.emplace_back(message.internalID);
    return ids;
}

} // namespace

// Starts over, for another profile, too. The surplus may stay as it is, as fetchesAll makes the
// next look ignore it until a fetch has worked and set it again.
void InboxManager::BeginAnew()
{
    fetchesAll = true;
    finished.clear();
    declined.clear();
    lastSeen.clear();
    poll.emplace(Bind<&InboxManager::Look>(this), Bind([] {
                     const MetaConsts& consts = *MetaConstsManager::metaConsts;
                     return ServerPoll::Pace{.min = consts.inboxNewPostCheck_IntervalMin,
                                             .max = consts.inboxNewPostCheck_IntervalMax,
                                             .delta = consts.inboxNewPostCheck_IntervalDelta};
                 }));
}

Task<> InboxManager::OnProfileReady(int /*bootCount*/)
{
    BeginAnew();
    co_return;
}

void InboxManager::EachFrame()
{
    const IMenuOverlay* shop = *MenuController::shopFoldout;
    if (shop && shop->IsOverlayEnabled())
        return; // What has become due meanwhile is asked for when it closes.
    if (GetCurrentModeIsStable() && MenuController::GetMode() != MenuModes::inGame && ProfileManager::ProfileValid())
        poll->Update();
}

Task<> InboxManager::Refresh()
{
    // Has to be set before the look starts, or an unchanged number would keep it from fetching.
    fetchesAll = true;
    return poll->Refresh();
}

Task<> InboxManager::RefreshSoon()
{
    const double end = Time::unscaledTime + MetaConstsManager::metaConsts->uiBootNewsCheckTimeout;
    const TaskHandle look = World::StartTask(Refresh());
    while (look.IsRunning() && Time::unscaledTime < end)
        co_await NextFrame{};
}

Task<bool> InboxManager::Look()
{
    if (!ProfileManager::ProfileValid())
        co_return false;
    // Taken before the first wait: a Refresh that comes during the requests sets the flag again,
    // and the next look heeds it.
    const bool isForced = std::exchange(fetchesAll, false);
    const auto count = co_await Replied(RequestPostBoxNum());
    bool hasFetched = false;
    bool hasNews = false;
    // Compares differences and not the numbers. If the server says 12 while 10 are valid here, the
    // surplus is 2. A later 13 against the same 10 makes 3, so there's a fetch. If one expires on
    // both sides, 11 against 9 is still 2, and there's none.
    if (count.outcome == Outcome::Done && (isForced || GetSurplus(count.result) != surplus)) {
        const std::vector<MetaID> known = ListMessages();
        const Reply fetch = co_await Replied(RequestPostBox());
        hasFetched = fetch.outcome == Outcome::Done;
        // Any difference in the ids or their order counts as news, even if a message has only
        // gone.
        hasNews = hasFetched && ListMessages() != known;
        if (hasFetched)
            surplus = GetSurplus(count.result);
        if (hasNews)
            declined.clear();
    }
    // A forced fetch that failed is still owed. The |= also keeps what a Refresh has asked for
    // meanwhile.
    fetchesAll |= isForced && !hasFetched;
    // Runs even if the requests failed, since messages become due or expire by the clock alone.
    co_await Tidy();
    SocialTab::Recount();
    co_return hasNews;
}

Task<> InboxManager::Tidy()
{
    std::vector<MetaMessage> messages; // Actions change the lists.
    for (int group = 0; group < static_cast<int>(Group::TotalGroups); ++group)
        std::ranges::copy(GetMessages(static_cast<Group>(group)), std::back_inserter(messages));
    for (const MetaMessage& message : messages) {
        const MetaID& id = message.internalID;
        // Asked with the present time for each message, as the requests for those before it may
        // have taken a while.
        const PostDuty duty = GetPostDuty(message, ServerClock::GetServerTime(), *MetaConstsManager::metaConsts);
        if (duty == PostDuty::TakeOut)
            inboxStore->TakeOut(id);
        // Without finished, a message that persists would be collected again at each look.
        if ((duty != PostDuty::Collect && duty != PostDuty::Dismiss) || std::ranges::count(finished, id) > 0 ||
            std::ranges::count(declined, id) > 0)
            continue;
        // Gets here only for an acceptance that has expired. If it answers the request that the
        // game still remembers, that one is forgotten, too, whatever the reply below.
        if (message.msgType == MsgTypeCartelJoinAccept && message.Text(1) == PlayerPrefsHelper::ReadString(lastJoinRequest, ""))
            PlayerPrefsHelper::WriteString(lastJoinRequest, "");
        const Reply reply = co_await Replied(duty == PostDuty::Collect ? RequestActionPost({id}) : RequestDismissPost({id}));
        if (reply.outcome == Outcome::Declined) {
            fetchesAll = true; // The server knows something else.
            declined.push_back(id);
        }
        // A request that failed without being declined is in neither list, so the next look tries
        // it again.
        if (reply.outcome != Outcome::Done)
            continue;
        if (message.PersistAfterAction())
            finished.push_back(id);
        if (message.msgType == MsgTypeCashFriendSignal)
            friendsChanged->Broadcast("InboxManager::friendsChanged");
    }
}

// ---- What is new

namespace
{

/// A reward that he may have later is new once more when he can collect it.
ServerTime GetNewest(const MetaMessage& message)
{
    // Sent on day 1 and claimable from day 5, a message counts as of day 1 until then, and as of
    // day 5 afterwards. If he saw it on day 2, it's unseen again on day 5.
    const bool isDue = message.claimDate && !message.claimDate->IsInTheFuture();
    return isDue ? std::max(message.timeStamp, *message.claimDate) : message.timeStamp;
}

} // namespace

ServerTime InboxManager::GetLastSeen(Group group) const
{
    // Reads the preference once for each group and then answers from the cache. The name of the
    // enumerator is part of the key, so renaming one loses the stored time.
    const auto [known, isNew] = lastSeen.try_emplace(group, ServerTime());
    if (isNew)
        known->second =
            ReadStoredTime(PlayerPrefsHelper::ReadString(fmt::format("{}{}", preferenceKeyMostRecent, EnumHelper::EnumName(group)), ""));
    return known->second;
}

bool InboxManager::IsUnseen(const MetaMessage& message) const
{
    return !message.IsRead() && GetNewest(message) > GetLastSeen(InboxStore::GetGroup(message));
}

std::int64_t InboxManager::GetUnseenCount(Group group) const
{
    // IsShown goes second, as it may evaluate an expression.
    return std::ranges::count_if(GetMessages(group), [this](const MetaMessage& each) { return IsUnseen(each) && IsShown(each); });
}

void InboxManager::MarkAsSeen(Group group)
{
    // Begins with the stored time, so the mark can't move back when newer messages have gone.
    // Messages that he doesn't see don't move it.
    ServerTime newest = GetLastSeen(group);
    for (const MetaMessage& each : GetMessages(group))
        if (IsShown(each))
            newest = std::max(newest, GetNewest(each));
    // Opening a page with nothing new costs no write and no recount.
    if (newest == GetLastSeen(group))
        return;
    // The cache and the preference have to change together, as GetLastSeen doesn't read the
    // preference again.
    lastSeen[group] = newest;
    PlayerPrefsHelper::WriteString(fmt::format("{}{}", preferenceKeyMostRecent, EnumHelper::EnumName(group)), WriteStoredTime(newest));
    Preferences::Save();
    SocialTab::Recount();
}

std::int64_t InboxManager::GetUnreadCount(Group group)
{
    if (!ProfileManager::ProfileValid())
        return 0;
    return std::ranges::count_if(inboxStore->GetMessages(group),
                                 [](const MetaMessage& each) { return each.msgType == MsgTypeNewText && !each.IsRead() && IsShown(each); });
}

#include "frontend/social/Inbox.described.h"
