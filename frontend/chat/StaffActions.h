// StaffActions.h: what our own people can do about players, cartels and what these write. The server checks whether they may.
#pragma once

#include "frontend/chat/ChatRoom.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"

/// About a message and who has written it, by the player's permits. The element is where further menus open.
std::vector<ModalDialog_PopupMenu::Option> ListStaffMenu(const std::shared_ptr<ChatRoom>& room, const MetaChatMessage& message,
                                                         UIElement& element);

// ---- One by one. Each asks first.

Task<> GiveGift(MetaID player);
Task<> BanPlayer(MetaID player, std::string name, Ref<UIElement> element);
/// Asks for a name, and keeps a copy of all that stands there.
Task<> TakeSnapshot(std::shared_ptr<ChatRoom> room);
