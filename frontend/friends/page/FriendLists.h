// FriendLists.h: which friends the tabs of the friends' page list, in what order.
#pragma once

#include "frontend/friends/FriendManager.h"

class ListedRows;
class UIPanel;

/// By their names.
std::vector<MetaCashFriend> ListFriends(std::initializer_list<FriendManager::Status> statuses);
void SortByName(std::vector<MetaFriendCandidate>& list);

/// By which rows know them again.
std::string GetFriendKey(const MetaCashFriend& player);
void ClearRows(ListedRows& rows, UIPanel& parent);
