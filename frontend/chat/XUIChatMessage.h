// XUIChatMessage.h: a message in a chat. A touch opens a menu with what can be done about it, a long one answers it. If it tells of a
// boss, a touch leads there, and only its button opens the menu.
#pragma once

#include "frontend/chat/ChatMessageLook.h"
#include "frontend/chat/ChatRoom.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIControl;
class UIElement;
class XUIButtonHelper;
class XUIMiniCard;

/// Its template is UIPrefabContainer::prefabChatMessageItem. It has nothing to do in each frame, as there may be many.
class XUIChatMessage final : public Widget
{
    REFLECTED_OBJECT(XUIChatMessage)

public:
    /// Costs nothing if it shows that already.
    void Populate(const std::shared_ptr<ChatRoom>& newRoom, const MetaChatMessage& newMessage);
    /// How long it is ago, which changes once a minute. Our own people see the date.
    void ShowTime() const;
    /// Each second row looks a bit different. Anew, if there are other colours.
    void ShowColours(bool isAlternative, bool anew = false);
    /// Whether its buttons can be used may change without it.
    void ShowButtons() const;
    const MetaChatMessage& GetMessage() const { return message; }
    /// Something that the player has touched leads him away when the chat closes.
    void OnLeaveUI();

    Callback<void(const std::string& beginning)> onReply; ///< the player wants to write, and what he writes begins so
    Callback<void()> onInvited;                           ///< he has invited who looks for a cartel, which concerns other rows, too

    Ref<UIBorder> uiBorderBackground;
    Ref<UIElement> uiElementNameLine; ///< keeps the room that the sender's name takes
    Ref<UIElement> uiElementText;     ///< cuts off what is too long
    Ref<UITextBlock> uiTextBlockMessage;
    Ref<UITextBlock> uiTextBlockTime;
    Ref<UIElement> uiElementMiniCard;
    Ref<XUIPanelPlayerInfo> infoUI;
    Ref<XUIButtonHelper> buttonPanel;
    Ref<XUIButtonHelper> buttonMenu;
    Ref<XUIButtonHelper> buttonNegative;
    Ref<XUIButtonHelper> buttonPositive;

protected:
    void WhenBound() override;

private:
    void ShowCard();
    void ShowText();
    /// As the player reads it.
    std::string ToPlainText(const std::string& markedUp) const;
    void OnClickPanel();
    void OpenMenu();
    void Reply();
    void ToggleTranslation();
    static Task<> Translate(Ref<XUIChatMessage> row, MetaChatMessage message, std::string text);
    void OnPositive(UIControl& control);
    void OnNegative() const;

    std::shared_ptr<ChatRoom> room; ///< null before it's filled
    MetaChatMessage message;
    ChatMessageLook look;
    std::string translation; ///< empty while there is none
    bool isTranslated = false;
    std::optional<bool> shownAlternative; ///< nothing before it has its colours
    Ref<XUIMiniCard> miniCard;            ///< null until one is shown
    Ref<class XUIPanelNameStatus> nameStatus;
    std::shared_ptr<class CustomLinkHandler> link;
};
