// XUIPanelInboxItem.h: a message in the post box.
#pragma once

#include "engine/Callback.h"
#include "frontend/social/inbox/MessageLook.h"
#include "player/PostRequests.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIControl;
class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIMiniCard;

class XUIPanelInboxItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelInboxItem)

public:
    /// Changes only what is another than before.
    void Populate(const MetaMessage& newMessage, MessageLook newLook, bool isNew);
    void RefreshColours() const;

    /// The player has touched the first button of a text that leads somewhere.
    Callback<void(const MetaMessage& message, UIControl& button)> onFollowLink;

    Ref<UIBorder> uiBorderBody;
    Ref<UIElement> uiElementNew; ///< he sees it for the first time
    Ref<UIElement> uiElementMiniCard;
    Ref<UIImage> uiImagePicture;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockInfo;
    Ref<UITextBlock> uiTextBlockTime;
    Ref<UITextBlock> uiTextBlockCountdown;
    Ref<XUIButtonHelper> buttonPositive;
    Ref<XUIButtonHelper> buttonNegative;

protected:
    void WhenBound() override;

private:
    void ShowPicture();
    void ShowTexts() const;

    MetaMessage message;
    std::optional<MessageLook> look; ///< nothing before it's filled
    bool isNew = false;
    Ref<XUIMiniCard> miniCard; ///< null for one without a card
};
