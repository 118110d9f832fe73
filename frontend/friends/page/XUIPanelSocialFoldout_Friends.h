// XUIPanelSocialFoldout_Friends.h: the page of the social fold-out with the player's friends.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIButtonSecondaryA;
class XUIPageFriends;
class XUIPageRewards;
class XUIPageShare;

class XUIPanelSocialFoldout_Friends final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(XUIPanelSocialFoldout_Friends)

public:
    // None holds until PopulateAsync has chosen; no page is active or filled for it.
    enum class ActiveTab { Share, Friends, Rewards, None };
    // Does nothing for the tab that is already open, so a second click doesn't build its rows
    // anew.
    void SelectTab(ActiveTab tab);
    /// Where he finds others to ask.
    void SelectTab_AddFriends();
    ActiveTab GetTab() const { return activeTab; }

    // Only picks the tab; OnGainFocus shows it.
    Task<> PopulateAsync() override;
    void OnGainFocus() override;
    void OnLoseFocus() override;
    void Update() override;
    void Shutdown() override;

    Ref<XUIButtonSecondaryA> buttonPageShare;
    Ref<XUIButtonSecondaryA> buttonPageFriends;
    Ref<XUIButtonSecondaryA> buttonPageRewards;
    Ref<XUIPageShare> pageShare;
    Ref<XUIPageFriends> pageFriends;
    Ref<XUIPageRewards> pageRewards;

    void WhenCreated() override;
    void WhenDestroyed() override;

protected:
    void WhenBound() override;

private:
    ActiveTab ChooseTab() const;
    void ShowTab();
    void HideTab() const;
    void OnFriendsChanged();
    void ShowBadges() const;

    ActiveTab activeTab = ActiveTab::None;
    // True from OnGainFocus to OnLoseFocus. Changes to the friends outside that time are ignored,
    // because gaining focus fills the tab anyway.
    bool isShown = false;
    // Unix second of the last Update, or -1 if there was none since the page gained focus.
    std::int64_t shownSecond = -1;
};
