// MemberMenu.h: what a member of the player's cartel can do with another one, as far as his rank lets him.
#pragma once

#include "frontend/cartels/CartelData.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"

/// Ranks and expulsion. Empty for himself, and in cartels that aren't his.
std::vector<ModalDialog_PopupMenu::Option> ListRankOptions(const CartelData& cartel, const MetaCartelMember& member);
