// ChatMessageMenu.h: what can be done about a message in a chat, and about who has written it.
#pragma once

#include "frontend/chat/ChatRoom.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"

/// It concerns this message, whatever the row shows by the time the player chooses.
struct ChatMessageSubject {
    std::shared_ptr<ChatRoom> room;
    MetaChatMessage message;
    std::string name;      ///< of the sender, as the row has it
    std::string shownText; ///< without markup, for the clipboard
    Ref<UIElement> row;
};

/// The row adds what only it can do. Nothing for what the game itself has written.
std::vector<ModalDialog_PopupMenu::Option> ListChatMessageMenu(const ChatMessageSubject& subject);
/// Whether the player may answer there: not while it's hidden from him, and not to himself.
bool CanReplyTo(const ChatRoom& room, const MetaChatMessage& message);
/// What he may write in is hidden from him, for what he has done.
bool IsHiddenFromPlayer(ChatRoom::Kind kind);
