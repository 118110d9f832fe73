/*
 * Owns the player's chat rooms, decides when the server is asked about them, and stores until when
 * he has seen them. EachFrame drives up to three polls: one for the cartel's room, one for the
 * list of private rooms, and one for the global or private room on screen, which SetShown sets up.
 * What they fetch goes into ChatRoom or Take, and SocialTab recounts after changes. BeginAnew
 * makes the two background polls and LetGo drops them; the other methods use them unchecked, so
 * they need a BeginAnew with no LetGo since.
 */
#include "frontend/chat/ChatRooms.h"

#include "data/Base64.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/foldout/SocialTab.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "server/ServerClock.h"
#include "server/ServerDataManager.h"
#include "server/StoredTime.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/LanguageManager.h"

using Kind = ChatRoom::Kind;
using Pace = ServerPoll::Pace;

namespace
{

const ServiceRegistration<ChatRooms> service;
// Without an instance there are no rooms to forget.
const ProfileResetRegistration forget([] {
    if (auto* rooms = ChatRooms::NullableInstance())
        rooms->BeginAnew();
});

constexpr std::string_view cartelSeenKey = "UI_Chat_LastSeenServerTime";
constexpr std::string_view seenCartelKey = "UI_Chat_LastSeenCartel"; ///< in which he has seen that. Empty once he has left it

void StoreCartelSeen(const ChatRoom& room, ServerTime until)
{
    // Time and cartel are written together, since HasSeenCartel decides by the cartel whether the
    // time applies.
    PlayerPrefsHelper::WriteString(cartelSeenKey, WriteStoredTime(until));
    PlayerPrefsHelper::WriteString(seenCartelKey, room.GetID().Text());
}

bool HasSeenCartel(const ChatRoom& room)
{
    return PlayerPrefsHelper::ReadString(seenCartelKey, "") == room.GetID().Text();
}

/// Whoever is on the way to a mission doesn't wait for a chat.
bool CanAsk()
{
    // A single request in the queue is enough to put the polls off to a later frame.
    return GetCurrentModeIsStable() && MenuController::GetMode() != MenuModes::inGame && !MenuController::IsLeavingScreen() &&
           ProfileManager::ProfileValid() && ServerDataManager::Instance()->RequestsInQueue() == 0 && SocialTab::Find(SocialPage::Private);
}

bool HasPrivateRooms()
{
    return ProfileManager::Instance()->GetProfile().pmStatus != PrivateChatStatus::OptOut;
}

/// More often while he looks at his cartel, friends and post.
Pace GetBackgroundPace()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (SocialServices::isSocialOpen())
        return {.min = consts.chatCartelMessagesRefresh_IntervalMin,
                .max = consts.chatCartelMessagesRefresh_IntervalMax,
                .delta = consts.chatCartelMessagesRefresh_IntervalDelta};
    return {.min = consts.chatNewPostCheck_IntervalMin,
            .max = consts.chatNewPostCheck_IntervalMax,
            .delta = consts.chatNewPostCheck_IntervalDelta};
}

Pace GetPace(Kind kind)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (kind == Kind::Private)
        return {.min = consts.chatPMMessagesRefresh_IntervalMin,
                .max = consts.chatPMMessagesRefresh_IntervalMax,
                .delta = consts.chatPMMessagesRefresh_IntervalDelta};
    // The cartel's room doesn't come here, as SetShown leaves it to cartelPoll with the background
    // pace.
    return {.min = consts.chatGlobalMessagesRefresh_IntervalMin,
            .max = consts.chatGlobalMessagesRefresh_IntervalMax,
            .delta = consts.chatGlobalMessagesRefresh_IntervalDelta};
}

// ---- Until when the player has seen his private rooms

/// A damaged count ends with the first entry that is missing.
Map<std::string, ServerTime> ReadPrivateSeen()
{
    Map<std::string, ServerTime> seen;
    const std::int32_t count = PlayerPrefsHelper::ReadInt("UI_CUSM_RoomCount", 0);
    for (std::int32_t i = 0; i < count && PlayerPrefsHelper::ContainsKey(fmt::format("UI_CUSM_Room_{}_Key", i)); ++i) {
        const auto key = FromBase64(PlayerPrefsHelper::ReadString(fmt::format("UI_CUSM_Room_{}_Key", i), ""));
        const std::string time = PlayerPrefsHelper::ReadString(fmt::format("UI_CUSM_Room_{}_Time", i), "");
        // An entry that can't be decoded, or lacks its key or time, is skipped, and the next ones
        // are still read.
        if (key && !key->empty() && !time.empty())
            seen[*key] = ReadStoredTime(time);
    }
    return seen;
}

} // namespace

/// Rooms that aren't there any more are forgotten.
void ChatRooms::StorePrivateSeen()
{
    std::int32_t i = 0;
    Map<std::string, ServerTime> present;
    // Keeps the times of rooms in privateRooms, so a room must be added there before its time is
    // stored.
    for (const Room& room : privateRooms)
        if (const ServerTime* time = privateSeen.TryGet(room->GetInfo().Key()))
            present[room->GetInfo().Key()] = *time;
    privateSeen = std::move(present);
    for (const auto& [key, time] : privateSeen) {
        // Key and time share a number, which goes up after the second. When three rooms become
        // two, 0 and 1 are overwritten and the count is 2, so the old entry 2 remains but isn't
        // read.
        PlayerPrefsHelper::WriteString(fmt::format("UI_CUSM_Room_{}_Key", i), ToBase64(key));
        PlayerPrefsHelper::WriteString(fmt::format("UI_CUSM_Room_{}_Time", i++), WriteStoredTime(time));
    }
    PlayerPrefsHelper::WriteInt("UI_CUSM_RoomCount", i);
    Preferences::Save();
}

void ChatRooms::MarkAsSeen(ChatRoom& room, ServerTime until)
{
    // An earlier or equal moment ends here, which spares the writing and the recount.
    if (until <= room.GetSeen())
        return;
    room.SetSeen(until);
    if (room.GetKind() == Kind::Private) {
        privateSeen[room.GetInfo().Key()] = until;
        StorePrivateSeen();
        ++privateVersion;
    } else if (room.GetKind() == Kind::Cartel) {
        // The time of a global room isn't stored: it's lost with the room object.
        StoreCartelSeen(room, until);
        Preferences::Save();
    }
    SocialTab::Recount();
}

int ChatRooms::CountUnseenPrivate() const
{
    int count = 0;
    // Each room adds 0 or 1, so this is a number of rooms, not of messages.
    if (HasPrivateRooms())
        for (const Room& room : privateRooms)
            count += room->CountUnseen();
    return count;
}

// ---- Whose rooms they are

void ChatRooms::BeginAnew()
{
    // Rooms, times and stamp belong to the profile, so nothing of the previous one may stay. The
    // stored times are read again by Take, because privateSeen is empty.
    cartelRoom = polledCartelRoom = globalRoom = shownPrivate = nullptr;
    privateRooms.clear();
    privateSeen.clear();
    privateStamp = "0";
    ++privateVersion;
    shown.reset();
    // The new polls replace the old ones. The one for the shown room waits for SetShown.
    cartelPoll.emplace(Bind<&ChatRooms::FetchCartel>(this), Bind(&GetBackgroundPace));
    privatePoll.emplace(Bind<&ChatRooms::FetchPrivateRooms>(this), Bind(&GetBackgroundPace));
    shownPoll.reset();
}

void ChatRooms::LetGo()
{
    cartelPoll.reset();
    privatePoll.reset();
    shownPoll.reset();
}

const ChatRooms::Room& ChatRooms::CartelRoom()
{
    const MetaID cartel = CartelHelpers::GetPlayerCartelID();
    // The room stays while its cartel is the player's, or while there is neither. Otherwise a new
    // one is made, as the id of a ChatRoom can't change.
    if (cartelRoom ? cartelRoom->GetID() == cartel : !cartel.Valid())
        return cartelRoom;
    cartelRoom = cartel.Valid() ? std::make_shared<ChatRoom>(Kind::Cartel, cartel) : nullptr;
    // After leaving, the stored time no longer applies. If he joins the same cartel again,
    // FetchCartel treats what it finds there as seen.
    if (!cartelRoom)
        PlayerPrefsHelper::WriteString(seenCartelKey, "");
    else if (HasSeenCartel(*cartelRoom))
        cartelRoom->SetSeen(ReadStoredTime(PlayerPrefsHelper::ReadString(cartelSeenKey, "")));
    return cartelRoom;
}

// ---- Asking

void ChatRooms::EachFrame()
{
    if (!CanAsk())
        return;
    if (shown && shownPoll)
        shownPoll->Update();
    // CartelRoom must be called first, as it brings cartelRoom up to date. The exchange gives the
    // room of the last frame: if it's another one, the new room is asked about at once, and from
    // the next frame on at the usual pace.
    if (CartelRoom() && std::exchange(polledCartelRoom, cartelRoom) != cartelRoom)
        World::StartTask(cartelPoll->Refresh());
    else if (cartelRoom)
        cartelPoll->Update();
    if (HasPrivateRooms())
        privatePoll->Update();
}

void ChatRooms::SetShown(std::optional<Kind> kind, Room privateRoom)
{
    shown = kind;
    shownPrivate = std::move(privateRoom);
    // The poll for the previous room goes first. The cartel needs none here, because its own runs
    // in the background as well.
    shownPoll.reset();
    if (shown == Kind::Cartel)
        World::StartTask(cartelPoll->Refresh());
    else if (shown) {
        // The kind is copied, so the pace stays that of the room for which the poll was made.
        shownPoll.emplace(Bind<&ChatRooms::FetchShown>(this), Bind([kind = *shown] { return GetPace(kind); }));
        World::StartTask(shownPoll->Refresh());
    }
}

Task<> ChatRooms::Refresh(Room room)
{
    // An empty room also matches while no global room has been found, and with the global chat
    // shown FetchShown then looks for one.
    if (room && room == cartelRoom)
        co_await cartelPoll->Refresh();
    else if (shownPoll && (room == shownPrivate || room == globalRoom))
        co_await shownPoll->Refresh();
    // A private room's time and last sender, by which it counts as unseen, come with the list and
    // not with its messages.
    if (room && room->GetKind() == Kind::Private)
        co_await privatePoll->Refresh();
}

void ChatRooms::FetchAnew()
{
    // Stamp and hashes must be gone before the questions below are sent. Otherwise the server
    // could answer that nothing has changed, and messages of players just muted or unmuted would
    // stay as they were.
    privateStamp = "0";
    for (const Room& room : {cartelRoom, globalRoom, shownPrivate})
        if (room)
            room->ForgetHash();
    for (const Room& room : privateRooms)
        room->ForgetHash();
    if (shownPoll)
        World::StartTask(shownPoll->Refresh());
    World::StartTask(cartelPoll->Refresh());
    World::StartTask(privatePoll->Refresh());
}

Task<bool> ChatRooms::FetchCartel()
{
    // A copy, since cartelRoom may be another one after the wait.
    const Room room = CartelRoom();
    if (!room)
        co_return false;
    // The newest time before the answer. If that was 50, a message of 50 doesn't age the cartel's
    // data again, but one of 51 does. In an empty room each message counts as later.
    const ServerTime before = room->GetMessages().empty() ? ServerTime() : room->GetMessages().back().timeStamp;
    const bool hasNews = co_await ChatRoom::Fetch(room);
    // What the server writes there tells who has come, gone or got another rank.
    if (hasNews && std::ranges::any_of(room->GetMessages(), [before](const MetaChatMessage& each) {
            return each.timeStamp > before && each.msgType == MetaChatType::NewCartel && !each.IsTyped();
        }))
        CartelDataManager::Instance()->AgePlayerCache();
    if (room->IsKnown() && !HasSeenCartel(*room)) { // What he finds there at first isn't new.
        if (!room->GetMessages().empty())
            room->SetSeen(room->GetMessages().back().timeStamp);
        // Stores the cartel too, so this happens once for each cartel he joins. An empty room is
        // stored as well, and its first message will then be new.
        StoreCartelSeen(*room, room->GetSeen());
    }
    if (hasNews)
        SocialTab::Recount();
    co_return hasNews;
}

Task<bool> ChatRooms::FetchShown()
{
    // Read once before the waits, as the player can switch to another room meanwhile.
    const bool isGlobal = shown == Kind::Global;
    if (isGlobal && !globalRoom)
        co_await FindGlobalRoom();
    const Room room = isGlobal ? globalRoom : shownPrivate;
    if (!room)
        co_return false;
    const bool hasNews = co_await ChatRoom::Fetch(room);
    // Ends here for a private room, and for a global one that was replaced or forgotten during the
    // wait.
    if (room != globalRoom)
        co_return hasNews;
    if (room->IsGone()) {
        globalRoom = nullptr; // The next question looks for another one.
        co_return true;
    }
    // Fetched after each answer, even a failed one, but not before there is a room to keep them.
    // They don't count in the result, so the recount is done regardless of it.
    for (const MetaMessage& notice : InboxManager::Instance()->DrainMessages(MetaMessage::InBoxGroup::Chat))
        room->AddNotice(notice);
    SocialTab::Recount();
    co_return hasNews;
}

Task<> ChatRooms::FindGlobalRoom()
{
    const LanguageManager& languages = *LanguageManager::Instance();
    const auto request = std::make_shared<RequestHandleOf<CardMessageResponseGeneric>>("ChatFindChatRoom3");
    SendRequest(request,
                {.s = CardMessage::Texts{languages.GetLanguageCode(languages.GameLanguage()), languages.SystemCountryCode(),
                                         languages.SystemLanguage()}},
                {.line = Bind([request](const JsonValue& line) { request->returnParam = line.As<CardMessageResponseGeneric>(); })});
    const auto reply = co_await Replied(request);
    // On failure globalRoom stays empty, FetchShown returns false, and its next turn tries again.
    // An id that isn't valid has the same effect.
    if (reply.outcome != Outcome::Done || reply.result.s.empty())
        co_return;
    if (const MetaID id(reply.result.s.front()); id.Valid())
        globalRoom = std::make_shared<ChatRoom>(Kind::Global, id);
}

// ---- Private rooms

Task<bool> ChatRooms::FetchPrivateRooms()
{
    if (!HasPrivateRooms())
        co_return false;
    auto reply = co_await Replied(SendRecordRequest<MetaPrivateChatRoomResp>(
        "PrivateChatGetRoomsQ",
        {.s = CardMessage::Texts{privateStamp}, .i = CardMessage::Numbers{MetaConstsManager::metaConsts->chatPMMaxRoomCount}}));
    if (reply.outcome != Outcome::Done || !reply.result)
        co_return false;
    co_return Take(*std::move(reply.result));
}

bool ChatRooms::Take(MetaPrivateChatRoomResp answer)
{
    // Has to be done before the rooms are added, or they would start without their stored times.
    if (privateSeen.empty())
        privateSeen = ReadPrivateSeen();
    privateStamp = std::move(answer.timeStamp);
    bool hasNews = false;
    for (MetaPrivateChatRoom& info : answer.rooms) {
        const std::string key = info.Key();
        const auto known = std::ranges::find(privateRooms, key, [](const Room& each) { return each->GetInfo().Key(); });
        // A disabled room isn't added, but one that is already known stays and gets its new state
        // below.
        if (key.empty() || (known == privateRooms.end() && info.roomStatus == PrivateChatRoomStatus::Disabled))
            continue;
        if (known != privateRooms.end()) {
            // The comparison must come before the move, which empties info.
            hasNews |= (*known)->GetInfo() != info;
            (*known)->SetInfo(std::move(info));
            continue;
        }
        hasNews = true;
        // A stored time wins. Without one, an owner's new room starts as seen up to now, while a
        // room opened by somebody else starts unseen. The time is read here because the next line
        // moves info away.
        const auto [seen, isNew] = privateSeen.try_emplace(key, info.owner ? info.timeStamp : ServerTime());
        privateRooms.emplace_back(std::make_shared<ChatRoom>(std::move(info)))->SetSeen(seen->second);
    }
    // Rooms that the answer leaves out stay. Without a change, order and version stay too.
    if (!hasNews)
        return false;
    // The room with the latest message comes first.
    std::ranges::stable_sort(privateRooms, std::ranges::greater(), [](const Room& each) { return each->GetInfo().timeStamp; });
    ++privateVersion;
    SocialTab::Recount();
    return true;
}

Task<Outcome> ChatRooms::Leave(Room room)
{
    {
        const UIHelper::ServerWaitScope wait;
        const MetaPrivateChatRoom& info = room->GetInfo();
        const auto request = std::make_shared<RequestHandleOf<bool>>("PrivateChatLeave");
        // What the line says isn't read: that it comes is enough to set the result, which is
        // checked below.
        SendRequest(request,
                    {.s = CardMessage::Texts(), .i = CardMessage::Numbers{static_cast<std::int32_t>(info.roomType), 0}, .u = info.uids},
                    {.line = Bind([request](const JsonValue&) { request->returnParam = true; })});
        const auto reply = co_await Replied(request);
        // A failure is passed on without a word here, whereas a refusal is told to the player.
        if (reply.outcome == Outcome::Failed)
            co_return Outcome::Failed;
        if (reply.outcome == Outcome::Declined || !reply.result) {
            TellThatDeclined();
            co_return Outcome::Declined;
        }
    }
    Remove(room->GetInfo().Key());
    co_return Outcome::Done;
}

void ChatRooms::Remove(const std::string& key)
{
    // Asks the server nothing: Leave and RequestPrivateChatAssignRoom call this after it has
    // agreed. The room has to go before StorePrivateSeen, which goes by the rooms that are left.
    std::erase_if(privateRooms, [&](const Room& each) { return each->GetInfo().Key() == key; });
    privateSeen.erase(key);
    StorePrivateSeen();
    ++privateVersion;
    SocialTab::Recount();
}

#include "frontend/chat/ChatRooms.described.h"
