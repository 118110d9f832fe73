// XUIChatPrivateRoom.h: a private room in the list of them: with whom the player talks there, and what was said last.
#pragma once

#include "engine/Callback.h"
#include "frontend/chat/ChatRoom.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIControl;
class UITextBlock;
class XUIButtonHelper;
class XUINotifyIcon;
class XUIPanelPlayerInfo;

/// Its template is UIPrefabContainer::prefabChatPrivateRoom.
class XUIChatPrivateRoom final : public Widget
{
    REFLECTED_OBJECT(XUIChatPrivateRoom)

public:
    void Populate(std::shared_ptr<ChatRoom> newRoom);
    void ShowTime() const;
    void RefreshColours() const;

    Callback<void(const std::shared_ptr<ChatRoom>& room)> onOpen;

    Ref<UIBorder> uiBorderBackground;
    Ref<UITextBlock> uiTextBlockMessage;
    Ref<UITextBlock> uiTextBlockTime;
    Ref<XUIPanelPlayerInfo> infoUI;
    Ref<XUINotifyIcon> notifyIcon;
    Ref<XUIButtonHelper> buttonPanel;
    Ref<XUIButtonHelper> buttonMenu;

protected:
    void WhenBound() override;

private:
    void OpenMenu();

    std::shared_ptr<ChatRoom> room;
};
