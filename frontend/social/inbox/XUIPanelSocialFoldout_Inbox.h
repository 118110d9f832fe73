// XUIPanelSocialFoldout_Inbox.h: the page of the social fold-out with the player's post, the newest first.
#pragma once

#include "core/UnixTime.h"
#include "player/PostRequests.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/widgets/pages/XUIPanelPageBase.h"
#include "ui/widgets/panels/ListedRows.h"

class UIPanel;
class UITextBlock;

class XUIPanelSocialFoldout_Inbox final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(XUIPanelSocialFoldout_Inbox)

public:
    std::vector<MetaMessage::InBoxGroup> groupList{MetaMessage::InBoxGroup::Default, MetaMessage::InBoxGroup::Rewards};

    Task<> PopulateAsync() override;
    void OnGainFocus() override;
    void Update() override;
    void RefreshColours() override;
    void Shutdown() override;

    Ref<UITextBlock> uiTextBlockEmpty;
    Ref<UIPanel> uiStackPanelMessages;

private:
    void ShowMessages();
    void MarkAsSeen() const;
    void FollowLink(const MetaMessage& message, UIControl& button);

    ListedRows rows;
    std::vector<MetaID> newMessages; ///< those that he sees for the first time, until the fold-out closes
    int shownVersion = -1;           ///< of the InboxStore
    std::int64_t shownSecond = 0;
    CustomLinkHandler links;
};
