/*
 * Keeps a working copy of a cartel while the player types, steps with arrows and picks emblem
 * parts, and sends it when he presses the button. One of the two PopulateFor methods has to fill
 * that copy before the page is shown; isNew then decides whether the name can be typed and which
 * request is sent. Apply() checks the texts, asks for confirmation and hands the copy to Found()
 * or Change(), which run apart from the widget. The emblem member is the unpacked form of
 * working.icon, and the two are changed together.
 */
#include "frontend/cartels/edit/XUICartelEdit.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/cartels/MenuMode_Cartel.h"
#include "frontend/cartels/XUICartelIcon.h"
#include "frontend/cartels/edit/XUIEmblemPicker.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/PlayerNames.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/BadWordChecker.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float usualWaitDelay = -1;
constexpr const char* defaultName = "TX_CARTEL_Create_DefaultName";
constexpr const char* defaultMotto = "TX_CARTEL_Create_DefaultDescription";

const MetaConsts& Consts()
{
    return *MetaConstsManager::metaConsts;
}

/// "TX_CARTEL_BlankName" for its title, message and button.
void Explain(const std::string& key, const std::string& message)
{
    ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = key + "_Title",
                                                            .prompts = {message},
                                                            .positivePrompt = key + "_ButtonText",
                                                            .fader = DialogBasePayload::FaderType::Dark});
}
void Explain(const std::string& key)
{
    Explain(key, key + "_Message");
}

Task<bool> Confirm(const std::string& key)
{
    return ModalDialog_GenericConfirmation::Ask({.title = key + "_Title",
                                                 .prompts = {key + "_Message"},
                                                 .positivePrompt = "TX_GENERIC_OK",
                                                 .negativePrompt = "TX_GENERIC_CANCEL",
                                                 .fader = DialogBasePayload::FaderType::Dark});
}

/// New players can't change everything yet.
bool HasPlayedFor(std::int32_t days)
{
    // Spans of 24 hours count, not calendar days: with 3, a first login at noon on Monday lets him
    // through at noon on Thursday.
    return ProfileManager::Instance()->GetProfile().firstLogin.SpanFromServer() >= std::chrono::days(days);
}
void ExplainBlock(const std::string& key, std::int32_t days)
{
    // The text names the full limit, not the days that are left.
    Explain(key, TextManager::Msg(key + "_Message", {{"<VALUE>", FormatNumber(days)}}));
}
void ExplainTypeBlock()
{
    ExplainBlock("TX_CARTEL_Create_CantEditType", Consts().cartelEditTypeBlockInDays);
}
void ExplainMinTrophiesBlock()
{
    ExplainBlock("TX_CARTEL_Create_CantEditMinTrophies", Consts().cartelEditMinTrophiesBlockInDays);
}

/// The name is only for a new one.
std::shared_ptr<RequestHandle> Send(const MetaCartel& cartel, bool isNew)
{
    // The order is part of the request: name, motto, languages for a new cartel, and motto,
    // languages for a change. The languages are chosen from 64-bit values and go as text, apart
    // from the numbers.
    CardMessage::Texts texts{cartel.motto.SendString(), std::to_string(cartel.languages)};
    if (isNew)
        texts.insert(texts.begin(), cartel.name.SendString());
    return SendRequest(
        isNew ? "CreateCartel4" : "ChangeCartelDetails4",
        {.s = std::move(texts), .i = CardMessage::Numbers{cartel.icon, static_cast<std::int32_t>(cartel.access), cartel.minTrophies}});
}

Task<> Found(MetaCartel cartel)
{
    // If another change of his own cartel is still under way, this one ends without sending
    // anything.
    if (OwnCartelChange::IsUnderWay())
        co_return;
    // Lives to the end of the coroutine, so it covers the request and all that follows from it.
    const OwnCartelChange change;
    Outcome outcome = Outcome::Failed;
    {
        const UIHelper::ServerWaitScope wait(usualWaitDelay);
        const Reply reply = co_await Replied(Send(cartel, true));
        outcome = reply.outcome;
        if (CartelHelpers::CreateClanGracefulFailed(reply))
            co_return;
    }
    if (outcome != Outcome::Done)
        co_return;
    OwnCartelChange::SetDone();
    // Founding a cartel fulfils the lesson on joining one, too.
    if (auto& lessons = *TutorialManager::Instance(); lessons.GetActiveTutorialID() == "joinClan")
        lessons.ConsumeAndClear("joinClan");
    ForgetCartelJoinRequest();
    if (auto* hub = AnalyticsDataManager::NullableInstance())
        hub->LogClanChange({.newClanId = CartelHelpers::GetPlayerCartelID().Text(), .action = "create"});
    co_await CartelHelpers::OnCartelChanged();
    MenuMode_Cartel::ShowForCartel(CartelHelpers::GetPlayerCartelID(), false, true);
}

Task<> Change(MetaCartel cartel)
{
    {
        // The wait covers the new fetch as well. The message below is for success only, and comes
        // after the wait has ended.
        const UIHelper::ServerWaitScope wait(usualWaitDelay);
        const Reply reply = co_await Replied(Send(cartel, false));
        if (CartelHelpers::CreateClanGracefulFailed(reply) || reply.outcome != Outcome::Done)
            co_return;
        co_await CartelDataManager::Instance()->FetchPlayerCartel(true);
    }
    Explain("TX_CARTEL_Create_DetailsUpdated");
}

} // namespace

void XUICartelEdit::WhenBound()
{
    name.line = buttonName;
    motto.line = buttonMotto;
    // The previous button steps by -1 and the next one by 1. A disabled button still answers a
    // click, with the reason that explain gives; the languages have no such block and pass null.
    const auto connect = [this](XUIButtonHelper& previous, XUIButtonHelper& next, void (XUICartelEdit::*step)(int), void (*explain)()) {
        for (const auto& [button, direction] : {std::pair(&previous, -1), std::pair(&next, 1)}) {
            button->WhenClicked(Bind(this, [step, direction](XUICartelEdit& self) { (self.*step)(direction); }));
            if (explain)
                button->SetDisabledEventHandler(Bind([explain](UIControl&) { explain(); }));
        }
    };
    connect(*buttonTypePrevious, *buttonTypeNext, &XUICartelEdit::StepType, &ExplainTypeBlock);
    connect(*buttonMinTrophyPrevious, *buttonMinTrophyNext, &XUICartelEdit::StepMinTrophies, &ExplainMinTrophiesBlock);
    connect(*buttonLanguagePrevious, *buttonLanguageNext, &XUICartelEdit::StepLanguage, nullptr);
    buttonAction->onClick = Bind<&XUICartelEdit::OnClickAction>(this);

    // Each picker writes one member of emblem. The codex is then packed anew from the whole
    // emblem, so the other parts stay as they were.
    const auto choose = [this](XUIEmblemPicker& picker, std::int32_t CartelEmblem::* part) {
        picker.onSelect = Bind(this, [part](XUICartelEdit& self, std::int32_t index) {
            self.emblem.*part = index;
            self.working.icon = self.emblem.GetCodex();
            self.cartelIcon->Show(self.working.icon);
        });
    };
    choose(*pickerBaseColour, &CartelEmblem::baseColour);
    choose(*pickerPatternColour, &CartelEmblem::patternColour);
    choose(*pickerSignColour, &CartelEmblem::signColour);
    choose(*pickerFrameColour, &CartelEmblem::frameColour);
    choose(*pickerPattern, &CartelEmblem::pattern);
    choose(*pickerSign, &CartelEmblem::sign);
}

void XUICartelEdit::PopulateForNewCartel(const std::string& costToCreate)
{
    // Has to be set before Populate(), which chooses by it between the line to type in and the
    // fixed name.
    isNew = true;
    working = {.minTrophies = Consts().cartelCreateMinPlayerTrophy};
    Populate();
    uiTextBlockActionTag->SetText(TextManager::Msg("TX_CARTEL_Create_CreateTag"));
    if (!buttonAction->Show({.cost = costToCreate, .heading = TextManager::Msg("TX_CARTEL_Create_CreatePrompt")}))
        buttonAction->ShowText(TextManager::Msg("TX_CARTEL_Create_CreatePrompt")); // It costs nothing.
}

void XUICartelEdit::PopulateForEditing(const CartelData& cartel)
{
    isNew = false;
    // A copy, so what he changes here doesn't touch the cartel that was passed in.
    working = cartel.cartel;
    Populate();
    buttonAction->ShowText(TextManager::Msg("TX_CARTEL_Create_SaveButton"));
}

void XUICartelEdit::Populate()
{
    buttonName->GetSceneObject().SetActive(isNew);
    uiTextBlockFixedName->SetVisibility(isNew ? Hidden : Visible);
    // The name is a player's text, so its tags are escaped and not read as markup.
    uiTextBlockFixedName->SetText(UITextBlock::EscapeTags(working.name.text, true));
    uiTextBlockActionTag->SetVisibility(isNew ? Visible : Hidden);
    ShowTexts();
    ShowChoices();
    FillPickers();
    cartelIcon->Show(working.icon);
}

void XUICartelEdit::Show()
{
    // After Hide() this alone isn't enough: the pickers and the icon are empty until the page is
    // populated again.
    GetSceneObject().SetActive(true);
}

void XUICartelEdit::Hide()
{
    buttonName->StopTyping();
    buttonMotto->StopTyping();
    cartelIcon->CleanUp();
    for (const Ref<XUIEmblemPicker>& picker :
         {pickerBaseColour, pickerPatternColour, pickerSignColour, pickerFrameColour, pickerPattern, pickerSign})
        picker->CleanUp();
    GetSceneObject().SetActive(false);
}

// ---- The emblem

void XUICartelEdit::FillPickers()
{
    emblem = CartelEmblem(working.icon);
    const std::vector<Color>& colours = CartelEmblem::GetColours();
    const auto fillColours = [&](XUIEmblemPicker& picker, std::int32_t selection) {
        // It may refer to locals, because Populate() calls it only before it returns and doesn't
        // keep it.
        picker.Populate(static_cast<std::int32_t>(colours.size()), selection, Bind([&](XUIEmblemChoice& choice, std::int32_t index) {
                            SafeUI::SetColour(choice.uiBorderItem, colours[static_cast<std::size_t>(index)]);
                        }));
    };
    fillColours(*pickerBaseColour, emblem.baseColour);
    fillColours(*pickerPatternColour, emblem.patternColour);
    fillColours(*pickerSignColour, emblem.signColour);
    fillColours(*pickerFrameColour, emblem.frameColour);
    pickerPattern->Populate(CartelEmblem::GetPatternCount(), emblem.pattern,
                            Bind([](XUIEmblemChoice& choice, std::int32_t index) { choice.cartelIcon->ShowPartial(index, false); }));
    pickerSign->Populate(CartelEmblem::GetSignCount(), emblem.sign,
                         Bind([](XUIEmblemChoice& choice, std::int32_t index) { choice.cartelIcon->ShowPartial(index, true); }));
}

// ---- Texts

void XUICartelEdit::ShowTexts()
{
    ShowEntry(name, working.name.text, defaultName, Consts().cartelMaxNameLength);
    ShowEntry(motto, working.motto.text, defaultMotto, Consts().cartelMaxMottoLength);
}

void XUICartelEdit::ShowEntry(Entry& entry, const std::string& text, const char* placeholder, std::int32_t maxLength)
{
    // Also the text to come back to if the line is left empty.
    entry.kept = text;
    entry.line->Show({.text = text,
                      .placeholder = TextManager::Msg(placeholder),
                      .maxLength = maxLength,
                      .maxWordLength = Consts().languageTextEntryMaxWordLength});
}

void XUICartelEdit::EachFrame()
{
    FollowTyping(name, defaultName, Consts().cartelMaxNameLength);
    FollowTyping(motto, defaultMotto, Consts().cartelMaxMottoLength);
}

void XUICartelEdit::FollowTyping(Entry& entry, const char* placeholder, std::int32_t maxLength)
{
    const bool isTyping = entry.line->IsTyping();
    // Goes on just in the frame in which typing has ended: true before and false now. The exchange
    // comes first in the condition, so that wasTyping is brought up to date in each frame.
    if (!std::exchange(entry.wasTyping, isTyping) || isTyping)
        return;
    // An emptied line gets its last text back: with "Lions" kept, clearing the line shows "Lions"
    // again. Any other text becomes the one to keep.
    if (entry.line->GetText().empty())
        ShowEntry(entry, entry.kept, placeholder, maxLength);
    else
        entry.kept = entry.line->GetText();
}

// ---- What the player chooses with arrows

void XUICartelEdit::ShowChoices()
{
    uiTextBlockType->SetText(TextManager::Msg(std::string(GetCartelAccessibilityAsManagedText(working.access))));
    uiTextBlockMinTrophy->SetText(FormatNumber(working.minTrophies));
    uiTextBlockLanguage->SetText(CartelHelpers::GetResolvedSingleLanguageName(working.languages));
    const bool canChangeType = HasPlayedFor(Consts().cartelEditTypeBlockInDays);
    buttonTypePrevious->EnableButton(canChangeType);
    buttonTypeNext->EnableButton(canChangeType);
    const bool canChangeTrophies = HasPlayedFor(Consts().cartelEditMinTrophiesBlockInDays);
    buttonMinTrophyPrevious->EnableButton(canChangeTrophies);
    buttonMinTrophyNext->EnableButton(canChangeTrophies);
}

void XUICartelEdit::StepType(int /*direction*/)
{
    using enum MetaCartelAccess;
    // The page switches between two values, so both arrows do the same.
    working.access = working.access == AnyoneCanJoin ? InviteOnly : AnyoneCanJoin;
    ShowChoices();
}

void XUICartelEdit::StepMinTrophies(int direction)
{
    const std::int32_t step = Consts().cartelCreateMinTrophyStep;
    const std::int32_t lowest = Consts().cartelCreateMinPlayerTrophy, highest = Consts().cartelCreateMaxPlayerTrophy;
    // A remainder can't be taken by 0.
    if (step <= 0)
        return;
    std::int32_t& trophies = working.minTrophies;
    const std::int32_t rest = trophies % step;
    // A value between two steps goes to the nearest multiple on that side first: with a step of
    // 100, 250 goes up to 300 or down to 200, while 200 goes down to 100.
    if (direction > 0)
        trophies += step - rest;
    else
        trophies -= rest != 0 ? rest : step;
    // Past either end it comes round to the other: with a step of 100 and 1000 as the highest, a
    // step up from 1000 gives 1100 and so the lowest.
    if (trophies < lowest)
        trophies = highest;
    else if (trophies > highest)
        trophies = lowest;
    ShowChoices();
}

void XUICartelEdit::StepLanguage(int direction)
{
    const std::vector<std::int64_t> choices = CartelHelpers::GetLanguageChoices();
    const auto present = std::ranges::find(choices, CartelHelpers::ResolveSingleLanguage(working.languages)) - choices.begin();
    const auto count = std::ssize(choices);
    // Comes round at both ends. Adding count keeps the remainder from being negative: of 5
    // choices, a step back from the first gives (0 - 1 + 5) % 5 = 4, the last.
    working.languages = choices[static_cast<std::size_t>((present + direction + count) % count)];
    ShowChoices();
}

// ---- Telling the server

void XUICartelEdit::OnClickAction()
{
    // A second press while a check or a question is still open does nothing. The request itself
    // isn't covered by this, as Apply() ends once it has started it.
    if (!applying.IsRunning())
        applying = StartRoutine(Apply());
}

Task<bool> XUICartelEdit::CheckTexts()
{
    // Typing is ended before the texts are taken from the lines.
    buttonName->StopTyping();
    buttonMotto->StopTyping();
    if (isNew)
        working.name.text = TrimWhiteSpace(buttonName->GetText());
    working.motto.text = TrimWhiteSpace(buttonMotto->GetText());
    ShowTexts();
    if (working.name.text.empty() || working.motto.text.empty()) {
        Explain(working.name.text.empty() ? "TX_CARTEL_BlankName" : "TX_CARTEL_BlankMotto");
        co_return false;
    }
    // One at a time: if both have bad words, the motto's turn comes with the next press. The
    // cleaned text goes into working and is shown, but isn't sent until he presses again.
    for (const auto& [text, key] :
         {std::pair(&working.name.text, "TX_CARTEL_InvalidName"), std::pair(&working.motto.text, "TX_CARTEL_InvalidMotto")}) {
        // The name of an existing cartel isn't sent, so it isn't checked. The pointer tells which
        // of the two texts this is.
        if ((text == &working.name.text && !isNew) || !BadWordChecker::Contains(*text))
            continue;
        *text = BadWordChecker::Replace(*text);
        ShowTexts();
        co_await ModalDialog_GenericConfirmation::Tell(key, std::string(key) + "Desc");
        co_return false;
    }
    co_return true;
}

/// The request goes on without the page, which may close.
Task<> XUICartelEdit::Apply()
{
    if (!co_await CheckTexts())
        co_return;
    // Each refusal ends it before anything is sent, and working keeps what he has made.
    if (working.access == MetaCartelAccess::InviteOnly && !co_await Confirm("TX_CARTEL_Create_InviteOnly"))
        co_return;
    if (working.minTrophies > 0 && !co_await Confirm("TX_CARTEL_Create_MinTrophies"))
        co_return;
    // Both take the cartel by value, so what he changes on the page from now on doesn't reach the
    // request.
    World::StartTask(isNew ? Found(working) : Change(working));
}

#include "frontend/cartels/edit/XUICartelEdit.described.h"
