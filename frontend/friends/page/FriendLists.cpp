/*
 * Picks friends by status from the shared data and orders them for the page's rows, by name as the
 * game's culture compares them. The results are copies, so sorting leaves the shared list as it
 * is.
 */
#include "frontend/friends/page/FriendLists.h"

#include "flow/menus/MenuController.h"
#include "frontend/friends/page/XUIPanelFriendItem.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/text/GameCulture.h"
#include "ui/widgets/panels/ListedRows.h"

namespace
{

template<class Player>
void Sort(std::vector<Player>& list)
{
    // Stable, so that players of the same name keep their order from the data and don't change
    // places between refreshes.
    std::ranges::stable_sort(list,
                             [](const Player& a, const Player& b) { return CompareStringsForGameCulture(a.name.text, b.name.text) < 0; });
}

} // namespace

std::vector<MetaCashFriend> ListFriends(std::initializer_list<FriendManager::Status> statuses)
{
    std::vector<MetaCashFriend> list;
    if (const std::shared_ptr<const MetaCashFriends> data = *cashFriendData)
        std::ranges::copy_if(data->cashFriends, std::back_inserter(list), [&](const MetaCashFriend& each) {
            return std::ranges::find(statuses, FriendManager::GetFriendStatus(each)) != statuses.end();
        });
    Sort(list);
    // Has to follow the sort, whose order it keeps within both groups: Ann, Bob, Cid, Dan with
    // requests from Bob and Dan become Bob, Dan, Ann, Cid.
    std::ranges::stable_partition(list, &MetaCashFriend::requested); // They wait for an answer.
    return list;
}

void SortByName(std::vector<MetaFriendCandidate>& list)
{
    Sort(list);
}

std::string GetFriendKey(const MetaCashFriend& player)
{
    return player.profileID.Text();
}

void ClearRows(ListedRows& rows, UIPanel& parent)
{
    // Showing an empty list is what clears the rows, so there is nobody to fill a row for.
    rows.Show<XUIPanelFriendItem>(std::vector<MetaCashFriend>(), parent, *MenuController::uiPrefabs()->prefabPanelFriendItem, &GetFriendKey,
                                  [](XUIPanelFriendItem&, const MetaCashFriend&) {});
}
