/*
 * Sends one message to chosen members of the player's cartel, and keeps texts that he wants to use
 * again. Write() fetches the cartel and shows the dialog, and Populate() fills it from preferences
 * and the cartel's members. Changes of the text or the recipients lead to Refresh(), which
 * switches the buttons; Send() checks the same conditions again before SendAsync() waits for the
 * server. The toggles of the rows are the only record of who is chosen, while the kept texts are
 * in clipboard and go to preferences with each change.
 */
#include "frontend/chat/ModalDialog_MessageCartel.h"

#include "data/PlayerPrefsHelper.h"
#include "engine/World.h"
#include "engine/platform/Preferences.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/chat/ChatBan.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ChatRules.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/GameCulture.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"
#include "ui/widgets/options/XUIOptionPanelText.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"

namespace
{

constexpr const char* clipboardKey = "UI_MessageCartel_Clipboard";
constexpr const char* pushKey = "UI_MessageCartel_OptionPushNotify";

std::string FormatTitle(const char* key, std::size_t value, std::size_t max)
{
    return TextManager::Msg(
        key, {{"<VALUE>", FormatNumber(static_cast<std::int64_t>(value))}, {"<MAX>", FormatNumber(static_cast<std::int64_t>(max))}});
}

std::size_t GetMaxClipboardSize()
{
    // A negative limit would become a huge number as std::size_t, so it counts as 0, with which no
    // text can be kept.
    return static_cast<std::size_t>(std::max(MetaConstsManager::metaConsts->cartelMaxClipboardSize, 0));
}

bool CanNotify()
{
    constexpr std::int32_t cartelAlerts = 16;
    // One bit of a mask: with 24 it is set, as 24 & 16 is 16, and with 8 it isn't.
    return MetaConstsManager::metaConsts->serverNotifsEnabled & cartelAlerts;
}

} // namespace

Task<> ModalDialog_MessageCartel::Write()
{
    if (TellIfBannedFromChat())
        co_return;
    // Asked for only after the ban has been ruled out. Without a cartel nothing opens, as
    // ShowRecipients() relies on having one.
    const CartelPtr cartel = co_await CartelDataManager::Instance()->FetchPlayerCartel();
    if (cartel)
        Show<ModalDialog_MessageCartel>(&UIPrefabContainer::prefabDialogMessageCartel, {cartel},
                                        {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_MessageCartel::WhenBound()
{
    buttonClipboardAdd->WhenClicked(Bind<&ModalDialog_MessageCartel::OnAdd>(this));
    buttonRecipientsNone->WhenClicked(Bind(this, [](ModalDialog_MessageCartel& self) { self.ChooseAll(false); }));
    buttonRecipientsAll->WhenClicked(Bind(this, [](ModalDialog_MessageCartel& self) { self.ChooseAll(true); }));
    buttonStartMessage->onChange = Bind<&ModalDialog_MessageCartel::Refresh>(this);
    buttonSend->WhenClicked(Bind<&ModalDialog_MessageCartel::Send>(this));
    buttonCancel->WhenClicked(Bind<&ModalDialog_MessageCartel::HideI>(this));
}

void ModalDialog_MessageCartel::Populate()
{
    clipboard = PlayerPrefsHelper::ReadStringList(clipboardKey);
    // Only ever shortens: with ten stored texts and a limit of eight the last two go, which are
    // the oldest, as OnAdd() puts new ones in front. Without std::min, a shorter list would be
    // filled up with empty texts.
    clipboard.resize(std::min(clipboard.size(), GetMaxClipboardSize()));
    // The limit depends on the role, which may have changed since these were stored.
    for (std::string& text : clipboard)
        text = OSKHelper::ProcessText(text, {.forceUpperCase = false, .maxLength = GetMaxMessageLength()}, true);
    ShowClipboard();
    ShowRecipients();
    optionPushNotify->Populate(TextManager::Msg("TX_DIALOG_MessageCartel_OptionPushNotify"), PlayerPrefsHelper::ReadBool(pushKey, false),
                               Bind([](bool isOn) {
                                   // Stored with each switch, so the choice is kept even if no
                                   // message is sent.
                                   PlayerPrefsHelper::WriteBool(pushKey, isOn);
                                   Preferences::Save();
                               }));
    optionPushNotify->InstallEventHandlers();
    // Collapsed, it still has the stored state, which is why Send() asks CanNotify() again.
    optionPushNotify->SetVisibility(CanNotify() ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    buttonStartMessage->Show({.placeholder = TextManager::Msg("TX_CHAT_EnterTextPrompt"),
                              .maxLength = GetMaxMessageLength(),
                              .maxWordLength = MetaConstsManager::metaConsts->languageTextEntryMaxWordLength});
    // Comes last because it counts the rows and reads the text entry, both filled above.
    Refresh();
}

std::string ModalDialog_MessageCartel::GetMessage() const
{
    return GetWrittenMessage(buttonStartMessage->GetText());
}

void ModalDialog_MessageCartel::Refresh()
{
    const std::size_t count = ListRecipients().size();
    uiTextBlockRecipientsTitle->SetText(FormatTitle("TX_DIALOG_MessageCartel_Recipients_Title", count, recipients.size()));
    // The text is judged as it would be sent: one of blanks alone is empty after
    // GetWrittenMessage() and leaves both buttons off.
    const bool canSend = count > 0 && !GetMessage().empty();
    buttonSend->EnableButton(canSend);
    buttonClipboardAdd->EnableButton(canSend);
}

void ModalDialog_MessageCartel::OnPreHide()
{
    buttonStartMessage->StopTyping();
    ModalDialogPrefabBase::OnPreHide();
}

// ---- Texts that he keeps

void ModalDialog_MessageCartel::ShowClipboard()
{
    uiTextBlockClipboardTitle->SetText(FormatTitle("TX_DIALOG_MessageCartel_Clipboard_Title", clipboard.size(), GetMaxClipboardSize()));
    clipboardRows.Show<XUIOptionPanelText>(
        clipboard, *uiStackPanelClipboard, *MenuController::uiPrefabs()->prefabOptionPanelText,
        [](const std::string& each) { return each; },
        [this, i = 0](XUIOptionPanelText& row, const std::string& each) mutable {
            // The position in clipboard, by which OnChoose() and OnDelete() find the text. It is
            // right only until the list changes, so StoreClipboard() shows the rows again each
            // time.
            row.UserData_Int = i++;
            row.Populate(UITextBlock::EscapeTags(each, false), "");
            row.FormatNameText_ScaleToFit(UITextBlock::ScaleToFitType::None);
            row.EnablePanelButton(Bind<&ModalDialog_MessageCartel::OnChoose>(this));
            row.EnableDeleteButton(Bind<&ModalDialog_MessageCartel::OnDelete>(this));
        });
}

void ModalDialog_MessageCartel::StoreClipboard()
{
    ShowClipboard();
    PlayerPrefsHelper::WriteStringList(clipboardKey, clipboard);
    Preferences::Save();
}

void ModalDialog_MessageCartel::OnAdd()
{
    const std::string text = GetMessage();
    if (text.empty())
        return;
    // The erasing must come first: a text that is already kept moves to the front and needs no
    // more room. With a limit of three and A, B, C kept, adding B gives B, A, C, while D is
    // refused and leaves the list as it was.
    if (std::erase(clipboard, text) == 0 && clipboard.size() >= GetMaxClipboardSize()) {
        ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = "TX_DIALOG_MessageCartel_Title",
                                                                .prompts = {"TX_DIALOG_MessageCartel_Clipboard_FullMessage"},
                                                                .positivePrompt = "TX_GENERIC_OK",
                                                                .fader = DialogBasePayload::FaderType::Dark});
        return;
    }
    clipboard.insert(clipboard.begin(), text);
    StoreClipboard();
}

void ModalDialog_MessageCartel::OnChoose(XUIOptionPanelText& row)
{
    buttonStartMessage->Show({.text = clipboard.at(static_cast<std::size_t>(row.UserData_Int)),
                              .placeholder = TextManager::Msg("TX_CHAT_EnterTextPrompt"),
                              .maxLength = GetMaxMessageLength(),
                              .maxWordLength = MetaConstsManager::metaConsts->languageTextEntryMaxWordLength});
}

void ModalDialog_MessageCartel::OnDelete(XUIOptionPanelText& row)
{
    // Taking position 1 from A, B, C moves C from 2 to 1, so the rows need new numbers before the
    // next click.
    clipboard.erase(clipboard.begin() + row.UserData_Int);
    StoreClipboard();
}

// ---- To whom

void ModalDialog_MessageCartel::ShowRecipients()
{
    // A copy, so that erasing and sorting leave the cartel's own list alone.
    std::vector<MetaCartelMember> members = payload.cartel->members;
    // He doesn't write to himself. If he is the only member there are no rows, and Refresh() keeps
    // the sending switched off.
    std::erase_if(members, [](const MetaCartelMember& each) { return each.profileID == ProfileManager::Instance()->GetAnalID(); });
    // Stable, so that members with equal names stay in the cartel's order.
    std::ranges::stable_sort(members, [](const MetaCartelMember& a, const MetaCartelMember& b) {
        return CompareStringsForGameCulture(a.name.text, b.name.text) < 0;
    });
    for (const MetaCartelMember& member : members) {
        auto& row = Widget::Make<XUIOptionPanelToggle>(*MenuController::uiPrefabs()->prefabOptionPanelToggle,
                                                       uiStackPanelRecipients->GetTransform());
        // The row carries the id itself, so ListRecipients() needs neither the members nor their
        // order.
        row.UserData_MetaID = member.profileID;
        // Everybody is chosen at first.
        row.Populate(UITextBlock::EscapeTags(member.name.text, true), true,
                     Bind(this, [](ModalDialog_MessageCartel& self, bool) { self.Refresh(); }));
        row.InstallEventHandlers();
        recipients.emplace_back(&row);
    }
}

void ModalDialog_MessageCartel::ChooseAll(bool areChosen)
{
    // The handler is handed over again together with the new state. Refresh() follows once for all
    // rows, so the title and the buttons fit the new choice.
    for (const Ref<XUIOptionPanelToggle>& row : recipients)
        row->Populate(areChosen, Bind(this, [](ModalDialog_MessageCartel& self, bool) { self.Refresh(); }));
    Refresh();
}

std::vector<MetaID> ModalDialog_MessageCartel::ListRecipients() const
{
    std::vector<MetaID> ids;
    for (const Ref<XUIOptionPanelToggle>& row : recipients)
        if (row->GetActiveState())
            ids.push_back(row->UserData_MetaID);
    return ids;
}

// ---- Sending

void ModalDialog_MessageCartel::Send()
{
    const std::string text = GetMessage();
    std::vector<MetaID> ids = ListRecipients();
    // The busy check keeps a second click from starting another sending while one is under way.
    // Text and recipients are checked here as well, so that the rule doesn't rest on the button's
    // state alone.
    if (IsBusy() || text.empty() || ids.empty())
        return;
    // A stored "on" must not count while the option is collapsed.
    const bool notifies = CanNotify() && optionPushNotify->GetActiveState();
    // The first number tells whether to notify: 1 for yes, 0 for no. The ids are moved, as nothing
    // here needs them afterwards.
    StartRoutine(SendAsync({.s = WriteChatLine(text), .i = CardMessage::Numbers{notifies, 0}, .u = std::move(ids)}));
}

/// It stays until the message has arrived.
Task<> ModalDialog_MessageCartel::SendAsync(CardMessage message)
{
    GameFlowController::ResetInactivityTimeOut();
    buttonStartMessage->StopTyping();
    Outcome outcome = Outcome::Failed;
    {
        // The block ends the waiting before TellIfDeclined() can open a dialog on top.
        const UIHelper::ServerWaitScope wait;
        outcome = (co_await Replied(SendRequest("CartelChatPut2", std::move(message)))).outcome;
    }
    TellIfDeclined(outcome);
    // After a refusal or an error the dialog stays open with its text and recipients, so that he
    // can try again.
    if (outcome != Outcome::Done)
        co_return;
    ChatRooms& rooms = *ChatRooms::Instance();
    // Started in World and not awaited: the dialog closes at once, while the cartel's room fetches
    // what is new, including this message.
    World::StartTask(rooms.Refresh(rooms.CartelRoom()));
    HideI();
}

#include "frontend/chat/ModalDialog_MessageCartel.described.h"
