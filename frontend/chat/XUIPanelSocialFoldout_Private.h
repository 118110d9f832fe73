// XUIPanelSocialFoldout_Private.h: the page of the social fold-out with the player's private rooms. A touch opens one.
#pragma once

#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/pages/XUIPanelPageBase.h"
#include "ui/widgets/panels/ListedRows.h"

class ChatRoom;
class UIElement;
class UIPanel;
class UITextBlock;
class XUIButtonHelper;
class XUIChatWindow;
enum class PrivateChatStatus : std::int32_t;

/// Who has switched private messages off only sees how to switch them on.
class XUIPanelSocialFoldout_Private final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(XUIPanelSocialFoldout_Private)

public:
    void OnGainFocus() override;
    void OnLoseFocus() override;
    void Update() override;
    void RefreshColours() override;
    void Shutdown() override;

    /// Null for the list of them.
    void OpenRoom(const std::shared_ptr<ChatRoom>& room);

    Ref<UIElement> uiElementRooms;
    Ref<UIPanel> uiStackPanelRooms;
    Ref<UIElement> uiTextBlockEmpty;
    Ref<XUIButtonHelper> buttonLockPM;
    Ref<XUIChatWindow> chatWindowUI;
    Ref<UIElement> uiElementLocked;    ///< the following
    Ref<UITextBlock> uiTextBlockInfo1; ///< the title
    Ref<UITextBlock> uiTextBlockInfo2;
    Ref<UITextBlock> uiTextBlockInfo3;
    Ref<XUIButtonHelper> buttonUnlockPM;

protected:
    void WhenBound() override;

private:
    struct Opened;

    void ShowRooms();
    void LeaveRoom() { OpenRoom(nullptr); }
    static Task<> ChangeStatus(PrivateChatStatus status);

    ListedRows rows;
    int shownVersion = -1;
    std::int64_t shownMinute = 0;
    std::shared_ptr<Opened> opened; ///< null for the list
};
