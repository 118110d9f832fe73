/*
 * Runs the page of the global room, which is an open chat or, for any chatGlobalRoomType but 1, a
 * place with a recruiting button instead of the line. ShowRoom gives the window the present room,
 * and Update does so again when ChatRooms has another one. For recruiting, Update also keeps the
 * button's text and countdown right, and a press goes through Recruit to RecruitAsync. The
 * cooldown is read from the cached cartel or the profile, so after a cartel's request the cartel
 * is fetched again.
 */
#include "frontend/chat/XUIPanelSocialFoldout_Global.h"

#include "engine/World.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/chat/ChatMessageMenu.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/chat/XUIChatWindow.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/foldout/SocialTab.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

template<int type>
bool HasRoom()
{
    return MetaConstsManager::metaConsts->chatGlobalRoomType == type;
}

// Types other than 1 all count as recruiting here, while the tabs ask for exactly 1 or 2: with 2
// the recruiting tab appears, with 3 neither does.
bool IsForRecruiting()
{
    return !HasRoom<1>();
}

/// What the game has to say there is only taken from the post when the player looks.
UINotifyCounts CountNotices()
{
    return {.alertState = std::ranges::any_of(inboxStore->GetMessages(MetaMessage::InBoxGroup::Chat), &IsShown)};
}

// With any other room there is no tab.
const SocialTab chat(SocialPage::Global, {.title = "TX_CHAT_Global_TabTitle_v2",
                                          .sprite = "Chat",
                                          .shortTitle = "TX_CHAT_Global_ShortTitle",
                                          .isShown = &HasRoom<1>,
                                          .count = &CountNotices});
const SocialTab recruiting(SocialPage::Global,
                           {.title = "TX_CHAT_Recruit_TabTitle", .sprite = "Invite", .isShown = &HasRoom<2>, .count = &CountNotices});

/// What holds there.
MetaChatMessage MakeNotice()
{
    // The keys are put together: in an open chat the title's is TX_CHATMESSAGE_FirstTime_Title.
    // The fixed ID is what the window lists the row by, so it's the same in each listing.
    const char* key = IsForRecruiting() ? "TX_CHATMESSAGE_Recruit_FirstTime_" : "TX_CHATMESSAGE_FirstTime_";
    return {.internalID = MetaID("notice"),
            .timeStamp = ServerTime::FromSeconds(1),
            .msgType = MetaChatType::AdminChat,
            .strs = {{std::string(key) + "Title"}, {std::string(key) + "Body"}}};
}

/// How long he has to wait until his cartel, or he himself, can ask again.
ServerTime::Span GetCooldown()
{
    if (!CartelHelpers::GetIsPlayerCartelValid())
        return ProfileManager::Instance()->GetMiscCardTimeSpan("miscCrown_InviteMe");
    // Zero for a cartel that isn't cached doesn't mean that he can ask; ShowRecruitButton looks
    // for the cartel itself.
    const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
    return cartel ? cartel->GetMiscCardTimeSpan("miscCrown_ClnRecruit") : ServerTime::Span::zero();
}

} // namespace

void XUIPanelSocialFoldout_Global::WhenBound()
{
    // On this page the button has to be there, though XUIChatWindow can do without it.
    chatWindowUI->buttonRestrictedEnterMessage->WhenClicked(Bind<&XUIPanelSocialFoldout_Global::Recruit>(this));
}

void XUIPanelSocialFoldout_Global::OnGainFocus()
{
    ChatRooms::Instance()->SetShown(ChatRoom::Kind::Global);
    if (CartelHelpers::GetIsPlayerCartelValid())
        World::StartTask(CartelDataManager::Instance()->FetchPlayerCartel()); // Its members may invite others.
    ShowRoom();
}

void XUIPanelSocialFoldout_Global::OnLoseFocus()
{
    ChatRooms::Instance()->SetShown(std::nullopt);
}

void XUIPanelSocialFoldout_Global::ShowRoom()
{
    chatWindowUI->Show(ChatRooms::Instance()->GlobalRoom(), {.maxLength = GetMaxMessageLength(),
                                                             .placeholder = TextManager::Msg("TX_CHAT_EnterTextPrompt"),
                                                             .notice = MakeNotice(),
                                                             .canWrite = !IsForRecruiting()});
    // No real second is -1, so the button is worked out at the next call and not only when the
    // second changes.
    shownSecond = -1;
}

void XUIPanelSocialFoldout_Global::Update()
{
    if (chatWindowUI->GetRoom() != ChatRooms::Instance()->GlobalRoom())
        ShowRoom();
    if (IsForRecruiting())
        ShowRecruitButton();
}

void XUIPanelSocialFoldout_Global::RefreshColours()
{
    chatWindowUI->RefreshColours();
}

void XUIPanelSocialFoldout_Global::Shutdown()
{
    chatWindowUI->OnLeaveUI();
}

// ---- Where cartels and players only find each other

void XUIPanelSocialFoldout_Global::ShowRecruitButton()
{
    const std::int64_t second = UnixTimeSeconds(ServerClock::GetServerTime());
    if (std::exchange(shownSecond, second) == second)
        return;
    XUIButtonHelper& button = *chatWindowUI->buttonRestrictedEnterMessage;
    if (IsHiddenFromPlayer(ChatRoom::Kind::Global)) {
        button.SetText(TextManager::Msg("TX_CHAT_Blocked"));
        button.DisableButton();
        return;
    }
    // A negative cooldown is raised to zero, so that the two tests below can't both fail. With 90
    // s left the text is the _Cooldown one and the button is off; with -5 s it's the plain text
    // and the button is on, provided there is a room and, for a member, a cached cartel.
    const ServerTime::Span left = std::max(GetCooldown(), ServerTime::Span::zero());
    const bool isInCartel = CartelHelpers::GetIsPlayerCartelValid();
    const std::string key = isInCartel ? "TX_CHAT_Cartel_Recruit" : "TX_CHAT_Cartel_SeekCartel";
    button.SetText(left > ServerTime::Span::zero() ? TextManager::Msg(key + "_Cooldown", {{"<T>", FormatTimeShort(left)}})
                                                   : TextManager::Msg(key));
    button.EnableButton(left == ServerTime::Span::zero() && chatWindowUI->GetRoom() &&
                        (!isInCartel || CartelDataManager::Instance()->GetCachedPlayerCartel()));
}

void XUIPanelSocialFoldout_Global::Recruit()
{
    // The button is worked out once a second at most, so the room may have gone since.
    if (chatWindowUI->GetRoom())
        World::StartTask(RecruitAsync(chatWindowUI->GetRoom()));
}

Task<> XUIPanelSocialFoldout_Global::RecruitAsync(std::shared_ptr<ChatRoom> room)
{
    // Kept from before the wait, so that what follows the reply fits the request that was sent,
    // even if he has joined or left a cartel meanwhile.
    const bool isInCartel = CartelHelpers::GetIsPlayerCartelValid();
    const UIHelper::ServerWaitScope wait(-1);
    const Reply reply =
        co_await Replied(SendRequest(isInCartel ? "ChatCartelRecruit" : "ChatSeekCartel", {.u = CardMessage::Ids{room->GetID()}}));
    if (CartelHelpers::JoinClanGracefulFailed(reply) || reply.outcome != Outcome::Done)
        co_return;
    co_await ChatRooms::Instance()->Refresh(room);
    if (isInCartel)
        co_await CartelDataManager::Instance()->FetchPlayerCartel(true); // It has the time of the next one.
}

#include "frontend/chat/XUIPanelSocialFoldout_Global.described.h"
