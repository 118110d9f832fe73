// XUIPanelFriendItem.h: a row about a player on the friends' page: a friend, somebody who asks or is asked, or somebody who could be.
#pragma once

#include "engine/Callback.h"
#include "player/FriendRequests.h"
#include "ui/framework/lookup/Widget.h"

class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUICountdown;
class XUIPanelPlayerInfo;
struct PlayerMenuSubject;

class XUIPanelFriendItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelFriendItem)

public:
    enum class Usage { Unknown, Candidate, Request, Friend, Gift };

    void PopulateForCandidate(const MetaFriendCandidate& data);
    void PopulateForRequest(const MetaCashFriend& data) { Populate(Usage::Request, data); }
    void PopulateForFriend(const MetaCashFriend& data) { Populate(Usage::Friend, data); }
    void PopulateForGift(const MetaCashFriend& data) { Populate(Usage::Gift, data); }
    /// Since a minute has passed: when he got his last present.
    void RefreshTimes() const;

    const MetaID& GetProfileID() const { return player.profileID; }
    /// What the owner does about him: see the buttons. Never for a row without a valid id.
    TRANSIENT Callback<void(const MetaID& player)> onClickAdd, onClickRemove, onClickAction;

    Ref<XUIButtonHelper> buttonMenu;
    Ref<XUIButtonHelper> buttonName;   ///< lies over his name, and does the same
    Ref<XUIButtonHelper> buttonAdd;    ///< accepts him
    Ref<XUIButtonHelper> buttonRemove; ///< declines him, or takes back what was asked
    Ref<XUIButtonHelper> buttonAction; ///< invites him, or sends him a present
    Ref<XUICountdown> countdown;       ///< until the next one
    Ref<XUIPanelPlayerInfo> playerInfoUI;
    Ref<UIElement> uiElementRequested; ///< marks who waits for an answer
    Ref<UIElement> uiElementCommodity;
    Ref<UIImage> uiImageCommodity;
    Ref<UITextBlock> uiTextBlockCommodity;
    Ref<UITextBlock> uiTextBlockTextTop;
    Ref<UITextBlock> uiTextBlockTextBottom;

protected:
    void WhenBound() override;

private:
    void Populate(Usage newUsage, const MetaCashFriend& data);
    void ShowPlayer() const;
    void ShowCommodity(std::string_view commodity, std::int64_t value) const;
    void ShowGift();
    void ShowMenu();
    PlayerMenuSubject GetSubject() const;

    Usage usage = Usage::Unknown;
    MetaCashFriend player; ///< of a candidate only who he is
};
