/*
 * Shows the messages of one ChatRoom as rows and sends what the player writes. Show takes the room
 * and its Setup; from then on EachFrame compares the room's version and the player's cartel with
 * those in `shown`, and lists the messages again if they differ. KeepPlace runs after that and
 * either holds the list at its end or keeps the row he reads where it was. Send checks the text
 * and hands it to SendAsync, which clears the line once the server has taken it.
 */
#include "frontend/chat/XUIChatWindow.h"

#include "core/ScopedFlag.h"
#include "engine/World.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/chat/ChatBan.h"
#include "frontend/chat/ChatMessageMenu.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/chat/XUIChatMessage.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIColourContainers.h"
#include "ui/shell/Colours.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

using enum UIElement::VisibilityType;

void XUIChatWindow::WhenBound()
{
    buttonEnterMessage->onReturn = Bind<&XUIChatWindow::Send>(this);
    buttonSend->WhenClicked(Bind<&XUIChatWindow::Send>(this));
}

// isSame and keepsText have to be worked out while `room` is still the old one. Null counts as a
// room for all, so a text typed in a global room survives the time between its closing and the
// next one; going to or from a cartel's or a private room empties the line.
void XUIChatWindow::Show(std::shared_ptr<ChatRoom> newRoom, Setup newSetup)
{
    const auto isForAll = [](const std::shared_ptr<ChatRoom>& each) { return !each || each->GetKind() == ChatRoom::Kind::Global; };
    const bool isSame = room == newRoom;
    const bool keepsText = isSame || (isForAll(room) && isForAll(newRoom)); // The server may close one, and open another.
    room = std::move(newRoom);
    setup = std::move(newSetup);
    shown = {};
    if (!isSame) {
        beginning.clear();
        GoToEnd();
    }
    const bool isHidden = room && IsHiddenFromPlayer(room->GetKind());
    uiElementMessageArea->SetVisibility(setup.canWrite ? Visible : Collapsed);
    if (buttonRestrictedEnterMessage)
        buttonRestrictedEnterMessage->SetVisibility(setup.canWrite ? Collapsed : Visible);
    buttonSend->EnableButton(room && !isHidden);
    // In a hidden room the line is emptied and can't be typed in. The ban is asked about last, and
    // only where he could write otherwise.
    buttonEnterMessage->Show(
        {.text = keepsText && !isHidden ? buttonEnterMessage->GetText() : "",
         .placeholder = isHidden ? TextManager::Msg("TX_CHAT_Blocked") : setup.placeholder,
         .maxLength = setup.maxLength,
         .maxWordLength = MetaConstsManager::metaConsts->languageTextEntryMaxWordLength,
         .richText = ProfileManager::Instance()->GetProfile().IsStaff(),
         .mayBegin = Bind(this, [isHidden](XUIChatWindow& self) { return self.room && !isHidden && !TellIfBannedFromChat(); })});
    ShowMessages();
    RefreshColours();
}

void XUIChatWindow::WhenEnabled()
{
    GoToEnd();
}

XUIChatMessage& XUIChatWindow::GetRow(std::size_t index) const
{
    return rows.GetRow<XUIChatMessage>(index);
}

void XUIChatWindow::OnLeaveUI()
{
    for (std::size_t i = 0; i < rows.GetCount(); ++i)
        GetRow(i).OnLeaveUI();
}

void XUIChatWindow::RefreshColours() const
{
    for (std::size_t i = 0; i < rows.GetCount(); ++i)
        GetRow(i).ShowColours(i % 2 == 0, true);
    if (const UIColourContainerChat* scheme = GetChatColourScheme())
        buttonEnterMessage->SetColours(scheme->colourMessageWindow, scheme->colourMessageText);
}

// ---- Following the room

XUIChatWindow::State XUIChatWindow::GetState() const
{
    const auto& cartels = *CartelDataManager::Instance();
    return {.version = room ? room->GetVersion() : 0,
            .cartel = cartels.GetCachedPlayerCartel(),
            .member = cartels.GetCachedPlayerCartelMember()};
}

void XUIChatWindow::EachFrame()
{
    if (shown != GetState())
        ShowMessages();
    const auto minute = UnixTimeSeconds(ServerClock::GetServerTime()) / 60;
    if (std::exchange(shownMinute, minute) != minute)
        for (std::size_t i = 0; i < rows.GetCount(); ++i)
            GetRow(i).ShowTime();
    KeepPlace();
}

void XUIChatWindow::ShowMessages()
{
    shown = GetState();
    std::vector<const MetaChatMessage*> messages;
    if (room && setup.notice)
        messages.push_back(&*setup.notice);
    ServerTime newest;
    if (room)
        for (const MetaChatMessage& message : room->GetMessages() | std::views::filter(&IsForPlayer)) {
            // The time is taken before the type is looked at, so a message without a row counts as
            // seen as well.
            newest = message.timeStamp;
            if (message.msgType != MetaChatType::CartelRequestCards) // These have no row.
                messages.push_back(&message);
        }
    Callback<void(const std::string&)> onReply;
    if (setup.canWrite)
        onReply = Bind<&XUIChatWindow::BeginReply>(this);
    std::size_t index = 0;
    rows.Show<XUIChatMessage>(
        messages, *uiStackPanelMessages, *MenuController::uiPrefabs()->prefabChatMessageItem,
        [](const MetaChatMessage* each) { return each->internalID.Text(); },
        [&](XUIChatMessage& row, const MetaChatMessage* each) {
            row.onReply = onReply;
            if (!row.onInvited)
                row.onInvited = Bind(this, [](XUIChatWindow& self) { self.shown = {}; });
            row.Populate(room, *each);
            if (each->msgType == MetaChatType::SeekCartel)
                row.ShowButtons();
            row.ShowColours(index++ % 2 == 0);
        });
    if (room)
        ChatRooms::Instance()->MarkAsSeen(*room, std::max(newest, room->GetInfo().timeStamp));
}

/// Rows lie one below the other.
UIElement* XUIChatWindow::FindAnchor(float bottom) const
{
    // Halves the range until one row is left, the last that begins above `bottom`. With rows at 0,
    // 100, 200 and 300 and a bottom of 250, row 2 is tried and taken, then row 3 is tried and
    // dropped. If none begins above it, the answer is row 0.
    std::size_t first = 0, count = rows.GetCount();
    while (count > 1) {
        const std::size_t half = count / 2;
        const auto& element = GetRow(first + half).GetSceneObject().RequireComponent<UIElement>();
        if (element.GetFinalRect().y < bottom)
            first += half;
        count -= element.GetFinalRect().y < bottom ? half : count - half;
    }
    return count == 0 ? nullptr : &GetRow(first).GetSceneObject().RequireComponent<UIElement>();
}

// Doesn't scroll by itself. A height of -1 matches no real one, so the next KeepPlace goes to the
// end, unless the viewer has the focus; `place` is set to the present position so that this
// doesn't look like a move by the player.
void XUIChatWindow::GoToEnd()
{
    isAtEnd = true;
    height = -1;
    place = uiScrollViewer->GetScrollPosition().y;
}

/// As of the last layout, which is that of the frame before.
void XUIChatWindow::KeepPlace()
{
    constexpr float nearEnd = 96; // In layout units.
    const float scale = UIManager::GetDefinitionScalar();
    const float newHeight = uiScrollViewer->GetExtentSize().height;
    const float window = uiScrollViewer->GetViewportSize().height;
    // Positions run from 0 at the top down to a negative end: 1000 of rows in a window of 600 end
    // at -400, and rows that fit end at 0.
    const float end = std::min(0.f, window - newHeight);
    const float newPlace = uiScrollViewer->GetScrollPosition().y;
    // A missing anchor is chosen anew here as well, so the branch below has one whenever the list
    // isn't at its end.
    if (newPlace != place || uiScrollViewer->HasFocus() || (!isAtEnd && !anchor)) { // The player has moved it.
        place = newPlace;
        isAtEnd = place <= end + nearEnd * scale;
        // window - place is the window's lower edge measured in the list: 600 + 100 = 700 at place
        // -100. At scale 1, a row beginning at 650 gives an anchorPlace of 50; if it's pushed down
        // to 850, the place becomes 600 - 50 - 850 = -300.
        anchor = isAtEnd ? nullptr : FindAnchor(window - place);
        anchorPlace = anchor ? (window - place - anchor->GetFinalRect().y) / scale : 0;
    } else if (!isAtEnd || newHeight != height) {
        place = isAtEnd ? end : std::clamp(window - anchorPlace * scale - anchor->GetFinalRect().y, end, 0.f);
        if (place != newPlace)
            uiScrollViewer->SetScrollPosition({0, place});
        // Read back in case the viewer has changed the value, as a difference would pass for a
        // move by the player in the next frame.
        place = uiScrollViewer->GetScrollPosition().y;
    }
    height = newHeight;
}

// ---- Writing

void XUIChatWindow::BeginReply(const std::string& newBeginning)
{
    beginning = newBeginning;
    buttonEnterMessage->Begin(beginning);
}

// Goes by GetWrittenMessage's form of the text, so a line with nothing but the beginning of a
// reply counts as empty and is cleared. While a message is under way nothing happens, and a banned
// player keeps his text.
void XUIChatWindow::Send()
{
    const std::string typed = buttonEnterMessage->GetText();
    const std::string text = GetWrittenMessage(typed);
    if (isSending || !room)
        return;
    if (text.empty() || text == GetWrittenMessage(beginning)) {
        buttonEnterMessage->Clear();
        return;
    }
    if (TellIfBannedFromChat())
        return;
    GameFlowController::ResetInactivityTimeOut();
    World::StartTask(SendAsync(room, JoinReply(text, beginning), typed));
}

/// What isn't sent stays in the line.
Task<> XUIChatWindow::SendAsync(std::shared_ptr<ChatRoom> to, std::string text, std::string typed)
{
    // By the time the server answers the window may have gone or show another room. Then the line
    // is left alone, and only the outcome is told and the room refreshed.
    const Ref<XUIChatWindow> self = this;
    Outcome outcome = Outcome::Failed;
    {
        const ScopedFlag sends(isSending);
        const UIHelper::ServerWaitScope wait;
        outcome = co_await to->Send(text);
    }
    TellIfDeclined(outcome);
    if (self && outcome == Outcome::Done && room == to) {
        beginning.clear();
        GoToEnd();
        // He may have gone on typing during the wait, and then that stays.
        if (buttonEnterMessage->GetText() == typed)
            buttonEnterMessage->Clear();
    }
    co_await ChatRooms::Instance()->Refresh(to);
}

#include "frontend/chat/XUIChatWindow.described.h"
