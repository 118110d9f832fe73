// XUIChatWindow.h: the messages of a room, the newest below, and the line in which the player writes.
//
//     chatWindow->Show(ChatRooms::Instance()->CartelRoom(), {.maxLength = GetMaxMessageLength()});
#pragma once

#include "frontend/cartels/CartelData.h"
#include "frontend/chat/ChatRoom.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/panels/ListedRows.h"

class UIPanel;
class UIScrollViewer;
class XUIButtonHelper;
class XUIChatMessage;
class XUITextEntry;

/// It follows its room while it's shown, which counts as having seen what is there. The list stays at its end when something comes, unless
/// the player reads further up.
class XUIChatWindow final : public Widget
{
    REFLECTED_OBJECT(XUIChatWindow)

public:
    struct Setup {
        int maxLength = 0;                          ///< of what he writes, in code points
        std::string placeholder = {};               ///< in the line, while nothing is typed
        std::optional<MetaChatMessage> notice = {}; ///< stands before all others
        bool canWrite = true;                       ///< otherwise there is a button in place of the line
    };
    /// Null for none: then it's empty. What he has typed stays if it's the same room.
    void Show(std::shared_ptr<ChatRoom> newRoom, Setup newSetup);
    void RefreshColours() const;
    /// It closes: whoever has followed a link there leaves now.
    void OnLeaveUI();
    const std::shared_ptr<ChatRoom>& GetRoom() const { return room; }
    std::size_t CountRows() const { return rows.GetCount(); }
    XUIChatMessage& GetRow(std::size_t index) const;

    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIPanel> uiStackPanelMessages;
    Ref<UIElement> uiElementMessageArea;
    Ref<XUITextEntry> buttonEnterMessage;
    Ref<XUIButtonHelper> buttonSend;
    /// In place of the line, for a room in which players can only say certain things.
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonRestrictedEnterMessage;

    void EachFrame() override;
    void WhenEnabled() override;

protected:
    void WhenBound() override;

private:
    /// What is to be shown depends on these. Nothing changes in them, another one comes.
    struct State {
        int version = -1;
        CartelPtr cartel;
        std::shared_ptr<const MetaCartelMember> member;

        bool operator==(const State&) const = default;
    };
    State GetState() const;
    void ShowMessages();
    void GoToEnd();
    void KeepPlace();
    UIElement* FindAnchor(float bottom) const;

    void BeginReply(const std::string& newBeginning);
    void Send();
    Task<> SendAsync(std::shared_ptr<ChatRoom> to, std::string text, std::string typed);

    std::shared_ptr<ChatRoom> room;
    Setup setup;
    ListedRows rows;
    State shown;
    std::int64_t shownMinute = 0;
    std::string beginning; ///< of an answer, as it was there before he typed
    bool isSending = false;

    // Where the list is, in scaled units.
    bool isAtEnd = true;
    float height = 0;      ///< of all rows
    float place = 0;       ///< as it was left here; another one is the player's work
    Ref<UIElement> anchor; ///< the last row that he sees, if he isn't at the end
    float anchorPlace = 0; ///< how far its upper edge is from the lower one of the window, in layout units
};
