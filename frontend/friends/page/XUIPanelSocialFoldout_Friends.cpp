/*
 * Switches between the three tabs of the friends' page and keeps the open one and the badges up to
 * date. PopulateAsync validates the caches and picks a tab, and OnGainFocus shows it. While the
 * page has the focus, each friendsChanged event fills the open tab again through OnFriendsChanged.
 * Update compares the server's second with the last one it saw, so that its work is done once a
 * second or once a minute and not on every call.
 */
#include "frontend/friends/page/XUIPanelSocialFoldout_Friends.h"

#include "engine/World.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/friends/page/XUIPageFriends.h"
#include "frontend/friends/page/XUIPageRewards.h"
#include "frontend/friends/page/XUIPageShare.h"
#include "frontend/social/foldout/SocialTab.h"
#include "server/ServerClock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"

namespace
{

// The lambda puts off the call of Instance until a count is wanted, so this constant can be built
// at program start without the manager.
const SocialTab tab(SocialPage::Friends, {.title = "TX_FRIENDS_Friends_TabTitle",
                                          .sprite = "Friends",
                                          .isShown = &FriendManager::GetIsFriendSystemEnabled,
                                          .count = [] { return FriendManager::Instance()->GetNotifyCount(); }});

} // namespace

void XUIPanelSocialFoldout_Friends::WhenBound()
{
    for (const auto& [button, page] : {std::pair(buttonPageShare, ActiveTab::Share), std::pair(buttonPageFriends, ActiveTab::Friends),
                                       std::pair(buttonPageRewards, ActiveTab::Rewards)})
        button->GetButton().WhenClicked(Bind(this, [page](XUIPanelSocialFoldout_Friends& self) { self.SelectTab(page); }));
    // The button lies on the rewards page but leads to another tab, which only this panel can
    // open.
    pageRewards->buttonAddFriends->WhenClicked(Bind<&XUIPanelSocialFoldout_Friends::SelectTab_AddFriends>(this));
}

void XUIPanelSocialFoldout_Friends::WhenCreated()
{
    XUIPanelPageBase::WhenCreated();
    // Stays subscribed while unfocused as well, which is why OnFriendsChanged tests isShown.
    FriendManager::friendsChanged->Add(Bind<&XUIPanelSocialFoldout_Friends::OnFriendsChanged>(this));
}

void XUIPanelSocialFoldout_Friends::WhenDestroyed()
{
    // Has to name the same method and object as the Add; an entry left behind would call a panel
    // that no longer exists.
    FriendManager::friendsChanged->Remove(Bind<&XUIPanelSocialFoldout_Friends::OnFriendsChanged>(this));
}

// Requests go before gifts: with one request and five gifts to send, Friends opens. With neither,
// Share opens, but only under the same condition that makes its button visible.
XUIPanelSocialFoldout_Friends::ActiveTab XUIPanelSocialFoldout_Friends::ChooseTab() const
{
    if (FriendManager::GetNotifyCount_FriendRequests() > 0)
        return ActiveTab::Friends;
    if (FriendManager::GetNotifyCount_GiftsToSend() > 0)
        return ActiveTab::Rewards;
    return FriendManager::GetIsInviteSystemEnabled() ? ActiveTab::Share : ActiveTab::Friends;
}

Task<> XUIPanelSocialFoldout_Friends::PopulateAsync()
{
    FriendManager& manager = *FriendManager::Instance();
    co_await manager.ValidateFriendCache();
    co_await manager.ValidateCandidateCache();
    buttonPageShare->SetVisibility(FriendManager::GetIsInviteSystemEnabled() ? UIElement::VisibilityType::Visible
                                                                             : UIElement::VisibilityType::Collapsed);
    // Comes after both waits, so that the counts in ChooseTab are read once the caches have been
    // validated.
    activeTab = ChooseTab();
}

void XUIPanelSocialFoldout_Friends::OnGainFocus()
{
    isShown = true;
    // Makes the next Update count as the first one, whatever second was seen before the focus was
    // lost.
    shownSecond = -1;
    FriendManager::SetNotifyState_VisitPage(false);
    ShowTab();
}

void XUIPanelSocialFoldout_Friends::OnLoseFocus()
{
    isShown = false;
    HideTab();
}

void XUIPanelSocialFoldout_Friends::Shutdown()
{
    // HideTab does nothing for the share page, so its parts are released here.
    pageShare->CleanUp();
}

void XUIPanelSocialFoldout_Friends::SelectTab(ActiveTab newTab)
{
    if (newTab == activeTab)
        return;
    // HideTab goes by activeTab, so it must run before the new value is stored, or the wrong page
    // would be hidden.
    HideTab();
    activeTab = newTab;
    ShowTab();
}

void XUIPanelSocialFoldout_Friends::SelectTab_AddFriends()
{
    SelectTab(ActiveTab::Friends);
    // SelectTab returns early if Friends is already open, and the scrolling still takes place.
    // Otherwise ShowTab has activated the page before its routine starts.
    pageFriends->StartRoutine(pageFriends->ScrollToCandidates());
}

void XUIPanelSocialFoldout_Friends::ShowTab()
{
    using enum ActiveTab;
    buttonPageShare->ShowHighlighted(activeTab == Share);
    buttonPageFriends->ShowHighlighted(activeTab == Friends);
    buttonPageRewards->ShowHighlighted(activeTab == Rewards);
    pageShare->GetSceneObject().SetActive(activeTab == Share);
    pageFriends->GetSceneObject().SetActive(activeTab == Friends);
    pageRewards->GetSceneObject().SetActive(activeTab == Rewards);
    // Fills the page once it is active. Without the focus this does nothing, and OnGainFocus
    // catches up on it.
    OnFriendsChanged();
}

void XUIPanelSocialFoldout_Friends::HideTab() const
{
    if (activeTab == ActiveTab::Friends)
        pageFriends->Hide();
    else if (activeTab == ActiveTab::Rewards)
        pageRewards->Hide();
}

void XUIPanelSocialFoldout_Friends::OnFriendsChanged()
{
    if (!isShown)
        return;
    if (activeTab == ActiveTab::Share)
        pageShare->Show();
    else if (activeTab == ActiveTab::Friends)
        pageFriends->Show();
    else if (activeTab == ActiveTab::Rewards)
        pageRewards->Show();
    ShowBadges();
}

void XUIPanelSocialFoldout_Friends::ShowBadges() const
{
    buttonPageFriends->GetNotifyIcon()->Show({.alert = FriendManager::GetNotifyCount_FriendRequests()});
    buttonPageRewards->GetNotifyIcon()->Show({.alert = FriendManager::GetNotifyCount_GiftsToSend()});
}

void XUIPanelSocialFoldout_Friends::Update()
{
    constexpr std::int64_t minute = 60;

    const std::int64_t second = UnixTimeSeconds(ServerClock::GetServerTime());
    const std::int64_t before = std::exchange(shownSecond, second);
    if (before == second)
        return;
    ShowBadges();
    if (activeTab == ActiveTab::Rewards)
        pageRewards->RefreshState();
    // Going from second 119 to 120 changes the minute from 1 to 2 and goes on; 120 to 121 stops
    // here. The test for a negative value keeps the first call after gaining focus from counting
    // as a new minute, since ShowTab has only just filled the rows.
    if (before / minute == second / minute || before < 0)
        return;
    pageFriends->RefreshTimes();
    pageRewards->RefreshTimes();
}

#include "frontend/friends/page/XUIPanelSocialFoldout_Friends.described.h"
