/*
 * Shows the player's private rooms as a list, one of them in a chat window, or the locked view
 * while he hasn't opted in. OpenRoom switches between list and window, and Update picks what is
 * visible from the profile's status and `opened`. `opened` exists while a room is in view and
 * holds the way back; the room itself stays in the chat window, so he can return to it after
 * looking at another page. ChangeStatus asks him, sends the new status and refreshes the rooms.
 */
#include "frontend/chat/XUIPanelSocialFoldout_Private.h"

#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/Obtain.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/chat/XUIChatPrivateRoom.h"
#include "frontend/chat/XUIChatWindow.h"
#include "frontend/social/foldout/SocialTab.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/UIColourContainers.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

const SocialTab tab(SocialPage::Private, {.title = "TX_CHAT_Private_TabTitle_v2", .sprite = "Private", .count = [] {
                                              return UINotifyCounts{.alert = ChatRooms::Instance()->CountUnseenPrivate()};
                                          }});

// Any status but OptIn counts as locked.
bool IsLocked()
{
    return ProfileManager::Instance()->GetProfile().pmStatus != PrivateChatStatus::OptIn;
}

} // namespace

/// The way back leads to the list meanwhile.
struct XUIPanelSocialFoldout_Private::Opened {
    // `back` is kept because the destructor has to hand the same callback to
    // PopBackButtonDelegate. Either menu may be missing, and is then passed over.
    explicit Opened(XUIPanelSocialFoldout_Private& page) : back(Bind<&XUIPanelSocialFoldout_Private::LeaveRoom>(&page))
    {
        if (MenuController* menus = MenuController::NullableInstance())
            menus->PushBackButtonDelegate(back);
        if (MenuOverlay_TopStrip* top = MenuOverlay_TopStrip::GetInstance())
            strip = top->PushState(TextManager::Msg("TX_TOPSTRIP_Back"),
                                   Bind(&page, [](XUIPanelSocialFoldout_Private& self, UIControl&) { self.LeaveRoom(); }));
    }
    ~Opened()
    {
        if (MenuController* menus = MenuController::NullableInstance())
            menus->PopBackButtonDelegate(back);
    }
    // A copy would pop the delegate a second time.
    Opened(const Opened&) = delete;

    const Callback<void()> back;
    MenuOverlay_TopStrip::Hold strip;
};

void XUIPanelSocialFoldout_Private::WhenBound()
{
    buttonLockPM->WhenClicked(Bind([] { World::StartTask(ChangeStatus(PrivateChatStatus::OptOut)); }));
    buttonUnlockPM->WhenClicked(Bind([] { World::StartTask(ChangeStatus(PrivateChatStatus::OptIn)); }));
}

void XUIPanelSocialFoldout_Private::OnGainFocus()
{
    World::StartTask(ChatRooms::Instance()->RefreshPrivateRooms());
    OpenRoom(chatWindowUI->GetRoom()); // He may only have looked at another page.
    RefreshColours();
}

void XUIPanelSocialFoldout_Private::OnLoseFocus()
{
    // Takes the way back off, but leaves the room in the window for OnGainFocus to open again.
    opened = nullptr;
    ChatRooms::Instance()->SetShown(std::nullopt);
}

void XUIPanelSocialFoldout_Private::OpenRoom(const std::shared_ptr<ChatRoom>& room)
{
    // If the new Opened were simply assigned over the old one, it would push its delegate before
    // the old one had popped its own.
    opened = nullptr; // What is open already goes first.
    if (room)
        opened = std::make_shared<Opened>(*this);
    chatWindowUI->GetSceneObject().SetActive(room != nullptr);
    chatWindowUI->Show(room, {.maxLength = GetMaxPrivateMessageLength(), .placeholder = TextManager::Msg("TX_CHAT_EnterTextPrompt")});
    ChatRooms& rooms = *ChatRooms::Instance();
    rooms.SetShown(room ? std::optional(ChatRoom::Kind::Private) : std::nullopt, room);
    if (room)
        rooms.MarkAsSeen(*room, room->GetInfo().timeStamp);
    // Forgets which list was shown, so that it's filled again when it's next in view. Update goes
    // by `opened`, which has to be right by now.
    shownVersion = -1;
    Update();
}

void XUIPanelSocialFoldout_Private::Update()
{
    const bool isLocked = IsLocked();
    const auto isThere = [](const std::shared_ptr<ChatRoom>& room) {
        return std::ranges::count(ChatRooms::Instance()->PrivateRooms(), room) > 0;
    };
    // An open room is left as soon as private chat is locked or the room has dropped out of
    // PrivateRooms, even while he reads it.
    if (opened && (isLocked || !isThere(chatWindowUI->GetRoom()))) {
        LeaveRoom();
        return;
    }
    uiElementLocked->SetVisibility(isLocked ? Visible : Collapsed);
    uiElementRooms->SetVisibility(isLocked || opened ? Collapsed : Visible);
    // Returns before shownVersion is touched, so that changes made while the list is hidden are
    // still found later.
    if (isLocked || opened)
        return;
    const std::int64_t minute = UnixTimeSeconds(ServerClock::GetServerTime()) / 60;
    const bool isNextMinute = std::exchange(shownMinute, minute) != minute;
    // exchange gives the version shown until now: after OpenRoom that is -1, so against a version
    // of 4 the rooms are listed. If just the minute has changed, say from 119 s (1) to 120 s (2),
    // only the times are renewed.
    if (std::exchange(shownVersion, ChatRooms::Instance()->GetPrivateVersion()) != ChatRooms::Instance()->GetPrivateVersion())
        ShowRooms();
    else if (isNextMinute)
        for (std::size_t i = 0; i < rows.GetCount(); ++i)
            rows.GetRow<XUIChatPrivateRoom>(i).ShowTime();
}

void XUIPanelSocialFoldout_Private::ShowRooms()
{
    const auto& rooms = ChatRooms::Instance()->PrivateRooms();
    rows.Show<XUIChatPrivateRoom>(
        rooms, *uiStackPanelRooms, *MenuController::uiPrefabs()->prefabChatPrivateRoom,
        [](const std::shared_ptr<ChatRoom>& each) { return each->GetInfo().Key(); },
        [this](XUIChatPrivateRoom& row, const std::shared_ptr<ChatRoom>& each) {
            row.onOpen =
                Bind(this, [](XUIPanelSocialFoldout_Private& self, const std::shared_ptr<ChatRoom>& room) { self.OpenRoom(room); });
            row.Populate(each);
        });
    uiTextBlockEmpty->SetVisibility(rooms.empty() ? Visible : Collapsed);
}

// The text keys are made from the status: OptIn gives TX_CHAT_PMOptIn_Title and so on. If he
// cancels, nothing is sent. Once a request has gone out the rooms are refreshed whatever its
// outcome.
Task<> XUIPanelSocialFoldout_Private::ChangeStatus(PrivateChatStatus status)
{
    const std::string key = status == PrivateChatStatus::OptIn ? "TX_CHAT_PMOptIn" : "TX_CHAT_PMOptOut";
    if (!co_await ModalDialog_GenericConfirmation::Ask({.title = key + "_Title",
                                                        .prompts = {key + "_Prompt"},
                                                        .positivePrompt = key + "_ButtonText_OK",
                                                        .negativePrompt = key + "_ButtonText_Cancel",
                                                        .fader = DialogBasePayload::FaderType::Dark}))
        co_return;
    // Begins after the question, so that the wait doesn't include the time he takes to answer.
    const UIHelper::ServerWaitScope wait;
    const Reply reply =
        co_await Replied(SendRequest("PrivateChatSetPMStatus", {.i = CardMessage::Numbers{static_cast<std::int32_t>(status)}}));
    if (reply.outcome == Outcome::Declined) // Otherwise the reply has the profile, which the page follows.
        TellThatDeclined();
    co_await ChatRooms::Instance()->RefreshPrivateRooms();
}

void XUIPanelSocialFoldout_Private::RefreshColours()
{
    for (std::size_t i = 0; i < rows.GetCount(); ++i)
        rows.GetRow<XUIChatPrivateRoom>(i).RefreshColours();
    chatWindowUI->RefreshColours();
    // Without a scheme the three texts keep the colours they have.
    if (const UIColourContainerChat* scheme = GetChatColourScheme()) {
        uiTextBlockInfo1->SetFontColour(scheme->colourWindowTitle);
        uiTextBlockInfo2->SetFontColour(scheme->colourWindowText);
        uiTextBlockInfo3->SetFontColour(scheme->colourWindowText);
    }
}

void XUIPanelSocialFoldout_Private::Shutdown()
{
    chatWindowUI->OnLeaveUI();
    // Goes by the window's room and not by `opened`, which OnLoseFocus may have cleared already.
    if (chatWindowUI->GetRoom())
        LeaveRoom();
}

#include "frontend/chat/XUIPanelSocialFoldout_Private.described.h"
