// XUIPanelSocialFoldout_Global.h: the page of the social fold-out on which all players of a language write to each other.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class ChatRoom;
class XUIChatWindow;

/// MetaConsts::chatGlobalRoomType may make it a room in which cartels only look for members, and players for a cartel.
class XUIPanelSocialFoldout_Global final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(XUIPanelSocialFoldout_Global)

public:
    void OnGainFocus() override;
    void OnLoseFocus() override;
    void Update() override;
    void RefreshColours() override;
    void Shutdown() override;

    Ref<XUIChatWindow> chatWindowUI;

protected:
    void WhenBound() override;

private:
    void ShowRoom();
    void ShowRecruitButton();
    void Recruit();
    static Task<> RecruitAsync(std::shared_ptr<ChatRoom> room);

    bool isShown = false;         ///< the window has what belongs there
    std::int64_t shownSecond = 0; ///< of the button's countdown
};
