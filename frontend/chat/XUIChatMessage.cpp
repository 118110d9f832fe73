/*
 * Fills a chat row from a message, and turns touches into replies, menus, translations and answers
 * to requests. Populate copies the message, derives its look, drops what belonged to the previous
 * message and calls the methods that show the parts. Colours are apart: Populate only forgets
 * which ones are shown, and ShowColours has to be called afterwards. What waits for the server
 * runs in coroutines with copies of their own, because the row may show another message before
 * they end.
 */
#include "frontend/chat/XUIChatMessage.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/FriendlyIDData.h"
#include "engine/World.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/cartels/MenuMode_Cartel.h"
#include "frontend/chat/ChatMessageMenu.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/chat/SeekerInvites.h"
#include "frontend/chat/TranslationManager.h"
#include "frontend/events/raid/BossNews.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/social/news/LockedModes.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIColourContainers.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUIPanelNameStatus.h"

using enum UIElement::VisibilityType;
using Option = ModalDialog_PopupMenu::Option;

namespace
{

/// Lets somebody into the cartel who has asked for it, or not.
Task<> Answer(std::shared_ptr<ChatRoom> room, MetaID request, bool isAccepted)
{
    {
        // The block ends the wait scope with the reply, so the player isn't held up by the refresh
        // below.
        const UIHelper::ServerWaitScope wait;
        // The decision goes out as a number, 1 for yes and 0 for no.
        const Reply answer = co_await Replied(
            SendRequest("CartelActionRequest", {.i = CardMessage::Numbers{isAccepted}, .u = CardMessage::Ids{std::move(request)}}));
        CartelHelpers::JoinClanGracefulFailed(answer); // Somebody else was quicker, or his rank is another one.
    }
    // Runs after a failure too, so that the room shows how things stand on the server now.
    co_await ChatRooms::Instance()->Refresh(room);
}

// Takes copies of the message and the callback, as the row may be refilled meanwhile. The callback
// may be unset, and is called only if the invitation went through.
Task<> Invite(MetaChatMessage message, Callback<void()> onInvited)
{
    if (co_await InviteSeeker(std::move(message)) == Outcome::Done && onInvited)
        onInvited();
}

/// "4/3/26 5:09 PM"
std::string FormatDate(ServerTime time)
{
    // The day comes before the month. On 4 March 2026 at 17:09 local time, day is that midnight,
    // hour is 17 and minute is 9, which gives "4/3/26 5:09 PM". Nine minutes past midnight has
    // hour 0, which make12 turns into 12, so it reads "12:09 AM".
    const DateTime local = time.LocalTime();
    const auto day = std::chrono::floor<std::chrono::days>(local);
    const std::chrono::year_month_day date(day);
    const auto hour = std::chrono::duration_cast<std::chrono::hours>(local - day);
    const auto minute = std::chrono::duration_cast<std::chrono::minutes>(local - day - hour);
    return fmt::format("{}/{}/{:02} {}:{:02} {}", unsigned(date.day()), unsigned(date.month()), int(date.year()) % 100,
                       std::chrono::make12(hour).count(), minute.count(), std::chrono::is_pm(hour) ? "PM" : "AM");
}

} // namespace

void XUIChatMessage::WhenBound()
{
    nameStatus = infoUI->GetSceneObject().GetComponentInChildren<XUIPanelNameStatus>(true);
    buttonMenu->WhenClicked(Bind<&XUIChatMessage::OpenMenu>(this));
    buttonPanel->WhenClicked(Bind<&XUIChatMessage::OnClickPanel>(this));
    buttonPanel->SetLongEventHandler(Bind(this, [](XUIChatMessage& self, UIControl&) { self.Reply(); }));
    // This handler gets the control, which OnPositive hands on to the link handler.
    buttonPositive->SetEventHandler(Bind<&XUIChatMessage::OnPositive>(this));
    buttonPositive->InstallEventHandlers();
    buttonNegative->WhenClicked(Bind<&XUIChatMessage::OnNegative>(this));
}

// ---- What it shows

void XUIChatMessage::Populate(const std::shared_ptr<ChatRoom>& newRoom, const MetaChatMessage& newMessage)
{
    // Keeps a translation that is being shown when the list fills its rows again with the same
    // messages. Because of this return, the time and the state of the buttons have to be refreshed
    // through their own methods.
    if (room == newRoom && message == newMessage)
        return;
    room = newRoom;
    message = newMessage;
    // Has to come before the Show methods, which read the look instead of working it out again.
    look = ChatMessageLook::Of(message);
    translation.clear();
    isTranslated = false;
    // An empty optional equals neither true nor false, so the next ShowColours sets the colours
    // even if the row keeps its place.
    shownAlternative.reset();
    link = nullptr;

    infoUI->GetSceneObject().RequireComponent<UIElement>().SetVisibility(look.sender ? Visible : Collapsed);
    uiElementNameLine->SetVisibility(look.sender ? Visible : Collapsed);
    if (look.sender)
        infoUI->Populate(*look.sender);
    buttonMenu->SetVisibility(message.msgType == MetaChatType::AdminChat ? Collapsed : Visible);
    uiElementText->SetMaxHeight(MetaConstsManager::metaConsts->chatMaximumMessageTextHeight);
    ShowText();
    ShowTime();
    ShowCard();
    ShowButtons();
}

void XUIChatMessage::ShowText()
{
    if (!isTranslated) {
        uiTextBlockMessage->SetText(look.text);
        return;
    }
    // Only the part after the reply's opening was translated, so the opening is put back in front
    // as it was. The translation is plain text and has to be escaped, while look.text is marked up
    // already.
    const std::string answered = SplitReply(look.text).first;
    uiTextBlockMessage->SetText((answered.empty() ? "" : answered + replySeparator) + UITextBlock::EscapeTags(translation, false));
}

// Takes out the tags, then the zero-width space, the word joiner and the two directional isolates.
// Left in, they would go unseen into the menu's text, the translation request and the key of its
// cache.
std::string XUIChatMessage::ToPlainText(const std::string& markedUp) const
{
    std::string text = uiTextBlockMessage->StripRichTextText(markedUp);
    for (const std::string_view invisible : {"\u200B", "\u2060", "\u2068", "\u2069"}) // Those of UITextBlock::EscapeTags.
        ReplaceAll(text, invisible, "");
    return text;
}

void XUIChatMessage::ShowTime() const
{
    const bool isDate = ProfileManager::Instance()->GetProfile().IsStaff();
    // A time of one second or less counts as not set, and the field stays blank instead of showing
    // a huge age.
    const bool hasTime = message.timeStamp > ServerTime::FromSeconds(1);
    uiTextBlockTime->SetText(!hasTime ? "" : isDate ? FormatDate(message.timeStamp) : FormatMessageAge(message.timeStamp));
}

void XUIChatMessage::ShowColours(bool isAlternative, bool anew)
{
    if (shownAlternative == isAlternative && !anew)
        return;
    const UIColourContainerChat* scheme = GetChatColourScheme();
    // Returns before shownAlternative is set, so a later call tries again once there are a scheme
    // and a room.
    if (!scheme || !room)
        return;
    shownAlternative = isAlternative;
    // A message's own colour counts only if its alpha is above 0.5. At 0.4 the scheme's colour is
    // used; at 0.6 its own is, and as the background it is then drawn with an alpha of 1.
    const auto choose = [](Color own, Color usual) { return own.a > 0.5f ? own : usual; };
    const UIColourContainerChatType& colours = ChatMessageLook::GetColours(*scheme, message, look.tokens.type);
    const Color name = choose(look.tokens.textColour, colours.colourName);
    const Color ground = choose(look.tokens.panelColour, isAlternative ? colours.colourForegroundAlt : colours.colourForeground);
    uiBorderBackground->SetVertexColour(SetAlpha(ground, 1));
    uiTextBlockMessage->SetFontColour(colours.colourText);
    uiTextBlockTime->SetFontColour(name);
    buttonMenu->SetImageColour(colours.colourMenu);
    if (nameStatus)
        nameStatus->SetNameColour(name);
}

void XUIChatMessage::ShowCard()
{
    constexpr float cardHeight = 92; // In layout units.
    const bool hasCard = look.tokens.cardFID && !look.tokens.cardFID->empty();
    uiElementMiniCard->SetVisibility(hasCard ? Visible : Collapsed);
    if (!hasCard)
        return;
    // Made when the row first needs a card, then kept and filled again for later messages.
    if (!miniCard) {
        miniCard = &XUIMiniCard::Create(uiElementMiniCard->GetTransform());
        miniCard->SetSizeFromHeight(cardHeight);
    }
    miniCard->Populate(FriendlyIDData(*look.tokens.cardFID));
    miniCard->HideNew();
    miniCard->HideFooter();
    miniCard->HideXP();
    if (miniCard->GetMetaCard() && miniCard->GetMetaCard()->IsCommodityCard()) // The card itself tells how much it is.
        miniCard->HideCount();
    miniCard->EnablePreviewOnClick(XUIMiniCard::DisplayFlags::None);
    miniCard->EnablePreviewOnPressureTouch(XUIMiniCard::DisplayFlags::None);
}

void XUIChatMessage::ShowButtons() const
{
    // An empty text means that the message has no such button, so it's switched off and takes no
    // space.
    const auto show = [](XUIButtonHelper& button, const std::string& text) {
        button.SetActive(!text.empty());
        button.SetVisibility(text.empty() ? Collapsed : Visible);
        if (!text.empty())
            button.SetText(text);
    };
    show(*buttonPositive, look.positive);
    show(*buttonNegative, look.negative);
    // Asked at each call, as an invitation sent from another row can change the answer.
    if (message.msgType == MetaChatType::SeekCartel)
        buttonPositive->EnableButton(CanInviteSeeker(message));
}

// ---- What the player does with it

void XUIChatMessage::OnClickPanel()
{
    if (message.IsFoundBoss())
        GoToFoundBoss(message.Text(0));
    else
        OpenMenu();
}

void XUIChatMessage::OpenMenu()
{
    UIElement& element = GetSceneObject().RequireComponent<UIElement>();
    // The text is taken from the text block, so while a translation is shown the menu works with
    // that and not with the original.
    std::vector<Option> options = ListChatMessageMenu(
        {.room = room, .message = message, .name = look.name, .shownText = ToPlainText(uiTextBlockMessage->GetText()), .row = &element});
    if (message.HasTemplate() && !look.text.empty() && TranslationManager::Instance()->IsSystemEnabled())
        options.insert(options.begin(),
                       {.text = TextManager::Msg(isTranslated ? "TX_CHAT_PopupMenu_ShowOriginal" : "TX_CHAT_PopupMenu_Translate"),
                        .action = Bind<&XUIChatMessage::ToggleTranslation>(this)});
    // Inserted in front after the translation entry, so the order is reply, translation, then the
    // rest. Without an onReply handler there is no reply entry.
    if (onReply && CanReplyTo(*room, message))
        options.insert(options.begin(),
                       {.text = TextManager::Msg("TX_CHAT_PopupMenu_Reply"), .action = Bind<&XUIChatMessage::Reply>(this)});
    ModalDialog_PopupMenu::Show({.uiFocus = &element,
                                 .optionList = std::move(options),
                                 .layout = ModalDialog_PopupMenu::Layout::RightItem,
                                 .uiFadeAround = &element,
                                 .fadeAroundTopStrip = true});
}

void XUIChatMessage::Reply()
{
    // Checked here again, as a long touch comes straight to this method without the menu.
    if (onReply && CanReplyTo(*room, message))
        onReply(TextManager::Msg("TX_CHAT_PopupMenu_Reply_MsgTemplate", {{"<NAME>", look.name}}) + " ");
}

// The first use has to fetch the translation. After that, each use only swaps the two texts,
// without a request.
void XUIChatMessage::ToggleTranslation()
{
    if (translation.empty()) {
        // The opening of a reply isn't sent; ShowText puts it back.
        World::StartTask(Translate(this, message, ToPlainText(SplitReply(look.text).second)));
        return;
    }
    isTranslated = !isTranslated;
    ShowText();
}

/// By then the row may show another message, or be gone.
Task<> XUIChatMessage::Translate(Ref<XUIChatMessage> row, MetaChatMessage message, std::string text)
{
    const LanguageManager& languages = *LanguageManager::Instance();
    std::optional<std::string> translated;
    {
        // The block ends the wait before a failure is told, so the wait isn't still on while the
        // dialog is open.
        const UIHelper::ServerWaitScope wait;
        translated =
            co_await TranslationManager::Instance()->Translate(languages.GetLanguageCode(languages.GameLanguage()), std::move(text));
    }
    if (!translated)
        co_await ModalDialog_GenericConfirmation::Tell("TX_CHAT_NoTranslation_Title", "TX_CHAT_NoTranslation_Prompt");
    // A result for a message that the row no longer shows is dropped here.
    if (!translated || !row || row->message != message)
        co_return;
    row->translation = CutForeignText(*translated);
    row->isTranslated = true;
    row->ShowText();
}

void XUIChatMessage::OnPositive(UIControl& control)
{
    switch (message.msgType) {
    case MetaChatType::CartelRecruit:
        // The chat is closed first, as it would otherwise lie over the cartel's menu.
        MenuOverlay_SocialFoldout::HideChatWindow();
        MenuMode_Cartel::ShowForCartel(message.cartelID);
        break;
    case MetaChatType::SeekCartel:
        World::StartTask(Invite(message, onInvited));
        break;
    case MetaChatType::CartelJoinRequest:
        World::StartTask(Answer(room, message.internalID, true));
        break;
    case MetaChatType::AdminChat:
        // The fourth text is the link. Without one, a touch does nothing.
        if (message.Text(3).empty())
            break;
        if (auto* hub = AnalyticsDataManager::NullableInstance())
            hub->LogInbox_Clicked(message.Text(3));
        // Held by a member, because the response may come after this method has returned, and
        // OnLeaveUI needs the handler. The chat stays open if TellIfLocked has told the player
        // that the target is locked.
        link = std::make_shared<CustomLinkHandler>();
        link->Init(message.Text(3), &control, Bind([](LinkResponse response) {
                       if (!TellIfLocked(response))
                           MenuOverlay_SocialFoldout::HideChatWindow();
                   }),
                   CustomLinkHandler::Authors::Everybody);
        break;
    default:
        break;
    }
}

void XUIChatMessage::OnNegative() const
{
    if (message.msgType == MetaChatType::CartelJoinRequest)
        World::StartTask(Answer(room, message.internalID, false));
}

// The member is emptied first, so a second call does nothing, and the local pointer keeps the
// handler alive until its own OnLeaveUI has returned.
void XUIChatMessage::OnLeaveUI()
{
    if (const auto followed = std::exchange(link, nullptr))
        followed->OnLeaveUI();
}

#include "frontend/chat/XUIChatMessage.described.h"
