/*
 * Shows one message of the post box and passes the player's answers on. Populate stores the
 * message and its look, compares the look with the previous one and redraws just the parts that
 * differ: picture, texts, or the mark and colours of a new message. The buttons work on the stored
 * message and look, so Populate must have run before they can be pressed. Accepting and rejecting
 * go to MessageActions, while a text message's link goes to onFollowLink.
 */
#include "frontend/social/inbox/XUIPanelInboxItem.h"

#include "cards/FriendlyIDData.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/social/inbox/MessageActions.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIColourContainers.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

void ShowButton(XUIButtonHelper& button, bool isShown)
{
    button.SetVisibility(isShown ? Visible : Collapsed);
}

} // namespace

void XUIPanelInboxItem::WhenBound()
{
    buttonPositive->SetEventHandler(Bind(this, [](XUIPanelInboxItem& self, UIControl& control) {
        const MetaMessage touched = self.message; // Whoever follows the link may close the page.
        // Comes before the link is followed, while this panel and its look are sure to be there
        // still.
        AcceptMessage(touched, *self.look, DescribeTouch(*self.buttonPositive));
        if (touched.msgType == MetaMessageType::MsgTypeNewText && !touched.Text(3).empty() && self.onFollowLink)
            self.onFollowLink(touched, control);
    }));
    buttonPositive->InstallEventHandlers();
    buttonNegative->WhenClicked(Bind(this, [](XUIPanelInboxItem& self) { RejectMessage(self.message); }));
}

void XUIPanelInboxItem::Populate(const MetaMessage& newMessage, MessageLook newLook, bool newIsNew)
{
    message = newMessage;
    // The old look is kept for the comparisons below. On the first call there is none, so
    // everything is drawn.
    const std::optional<MessageLook> old = std::exchange(look, std::move(newLook));
    // A countdown that moves on changes the texts alone, so the picture isn't built again for it.
    if (!old || old->card != look->card || old->sprite != look->sprite)
        ShowPicture();
    if (!old || !old->HasSameTexts(*look))
        ShowTexts();
    // The first call must pass here even if isNew already has the right value, because the mark
    // and colours haven't been set yet.
    if (!old || isNew != newIsNew) {
        isNew = newIsNew;
        uiElementNew->SetVisibility(isNew ? Visible : Hidden);
        RefreshColours();
    }
}

void XUIPanelInboxItem::RefreshColours() const
{
    constexpr float alphaOfOld = 0.45f;
    const UIColourContainerChat* scheme = GetChatColourScheme();
    // Without a colour scheme the elements keep the colours they have.
    if (!scheme)
        return;
    const UIColourContainerChatType& colours = scheme->typeDefault;
    // Just the border fades for an old message; its texts keep their full colours.
    uiBorderBody->SetVertexColour(SetAlpha(colours.colourForeground, isNew ? 1 : alphaOfOld));
    uiTextBlockTitle->SetFontColour(colours.colourName);
    uiTextBlockTime->SetFontColour(colours.colourName);
    uiTextBlockInfo->SetFontColour(colours.colourText);
}

void XUIPanelInboxItem::ShowPicture()
{
    constexpr float cardHeight = 92; // In layout units.
    // True with neither card nor sprite, too, which leads to the mystery card below. If both are
    // set, the card wins.
    const bool hasCard = !look->card.empty() || look->sprite.empty();
    // Made when first needed and then kept, so an item that shows nothing but sprites never
    // creates one.
    if (hasCard && !miniCard) {
        miniCard = &XUIMiniCard::Create(uiElementMiniCard->GetTransform());
        miniCard->SetSizeFromHeight(cardHeight);
    }
    uiElementMiniCard->SetVisibility(hasCard ? Visible : Collapsed);
    uiImagePicture->SetVisibility(hasCard ? Collapsed : Visible);
    if (!look->card.empty()) {
        miniCard->Populate(FriendlyIDData(look->card));
        miniCard->HideNew();
        miniCard->HideFooter();
        miniCard->HideXP();
        miniCard->HideCount(); // There isn't room for more than the picture.
        miniCard->EnablePreviewOnClick(XUIMiniCard::DisplayFlags::None);
        miniCard->EnablePreviewOnPressureTouch(XUIMiniCard::DisplayFlags::None);
    } else if (hasCard) {
        miniCard->PopulateAsMystery();
        miniCard->DisableClick();
    } else {
        SafeUI::SetSprite(uiImagePicture, look->sprite);
    }
}

void XUIPanelInboxItem::ShowTexts() const
{
    SafeUI::ShowText(uiTextBlockTitle, look->title);
    SafeUI::ShowText(uiTextBlockInfo, look->body);
    SafeUI::ShowText(uiTextBlockTime, look->times);
    // The countdown gets a clock icon in front. An empty one stays empty, so that no lone clock is
    // shown.
    SafeUI::ShowText(uiTextBlockCountdown, look->countdown.empty() ? "" : fmt::format("<?MET_Icon_Clock:c> {}", look->countdown));
    buttonPositive->SetText(look->positive);
    buttonPositive->EnableButton(look->isPositiveEnabled);
    // While a countdown runs the button is collapsed, not merely disabled. One that is disabled
    // for another reason, such as a message already read, stays in sight.
    ShowButton(*buttonPositive, !look->positive.empty() && look->countdown.empty());
    ShowButton(*buttonNegative, !look->negative.empty());
}

#include "frontend/social/inbox/XUIPanelInboxItem.described.h"
