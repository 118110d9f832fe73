/*
 * Fills the general options and decides which of them the player gets to see. Sound and spend
 * limit are written to the settings at once, the language waits until the options are left, and
 * availability goes to the server. Populate sets values and handlers, while ShowRows judges
 * visibility from permits, constants and the current menu, and runs again after a download. Tasks
 * that may outlast the page are started through World and test their page before touching it.
 */
#include "frontend/settings/Page_Settings.h"

#include "content/ContentApplySession.h"
#include "content/GameAssetManager.h"
#include "core/MenuModes.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/Obtain.h"
#include "frontend/chat/ChatMutes.h"
#include "frontend/chat/ModalDialog_ChatMutes.h"
#include "frontend/chat/ModalDialog_Unban.h"
#include "frontend/settings/ModalDialog_Notifications.h"
#include "platform/NotificationConsent.h"
#include "platform/SettingsManager.h"
#include "player/AccountRequests.h"
#include "player/Profile.h"
#include "player/ProfileManager.h"
#include "server/BundleVersion.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_ContentDownload.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/options/XUIOptionPanelButton.h"
#include "ui/widgets/options/XUIOptionPanelCyclic.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"

namespace
{

// The one commodity whose limit is read, shown and written here; the three uses must agree.
constexpr const char* limitedCommodity = "commodityHard";

/// That the game can be played in, in the order in which the server wants them offered.
std::vector<std::string> GetLanguages()
{
    // Walks the server's list, not the dictionary, to keep its order. Names that the game doesn't
    // know or doesn't support are dropped.
    const auto& known = LanguageManager::Instance()->LanguageDic();
    std::vector<std::string> names;
    for (const std::string& name : MetaConstsManager::metaConsts->languageSortedAvailableList)
        if (const LanguageInfo* language = known.TryGet(name); language && language->isSupported2)
            names.push_back(name);
    return names;
}

// The name is taken by value, since the task goes on after the caller's string may have gone. A
// refusal leaves the language as it is.
Task<> AskForLanguage(std::string language)
{
    if (!co_await ModalDialog_GenericConfirmation::Ask({.title = "TX_OPTION_Language_Change_Title",
                                                        .prompts = {"TX_OPTION_Language_Change_Prompt"},
                                                        .positivePrompt = "TX_OPTION_Language_Change_ButtonText",
                                                        .negativePrompt = "TX_OPTION_Language_Change_ButtonText2",
                                                        .fader = DialogBasePayload::FaderType::Dark}))
        co_return;
    LanguageManager::Instance()->SetLanguageAndStore(language);
    // The language must be stored before this, so that the restart finds it.
    MenuController::ForceRestart();
}

// An empty result stands for several cases: nothing to update, an invalid list from the server, or
// no session. ShowRows disables the download button for all of them.
std::vector<std::string> GetPacksToDownload()
{
    std::vector<std::string> packs;
    try {
        packs = GameAssetManager::Instance()->AllContentPacks();
    } catch (const std::invalid_argument& problem) {
        Log::Warning(problem.what()); // Of the server's list.
        return {};
    }
    const auto session = ContentApplySession::OpenContentApplySession(std::string(bundleVersion), packs);
    return session ? session->ContentPacksToUpdate(packs) : std::vector<std::string>();
}

// Passes on both switches together, read from the settings. Handlers therefore have to store their
// new value before calling it.
void UpdateAudio()
{
    SettingsManager& settings = *SettingsManager::Instance();
    MenuController::UpdateAudioState(settings.GetEnableMusic(), settings.GetEnableSFX());
}

Task<> OpenNotifications()
{
    constexpr int askID = 1;
    // The system's dialog appears just when the game lacks permission; if it ends in anything but
    // Done, the choice of kinds isn't opened.
    if (NotificationConsent::HasGameGivenNotificationPermission() ||
        co_await NotificationConsent::ShowAskPermissionNativeDialog(askID) == Outcome::Done)
        ModalDialog_Notifications::Open();
}

} // namespace

void Page_Settings::Populate()
{
    SettingsManager& settings = *SettingsManager::Instance();
    PopulateLanguages();
    Fill(optionDownload, Bind<&Page_Settings::OnClickDownload>(this));
    Fill(optionMusic, settings.GetEnableMusic(), Bind([](bool isOn) {
             SettingsManager::Instance()->SetEnableMusic(isOn);
             UpdateAudio();
         }));
    Fill(optionSFX, settings.GetEnableSFX(), Bind([](bool isOn) {
             SettingsManager::Instance()->SetEnableSFX(isOn);
             UpdateAudio();
         }));
    Fill(optionNotifications, Bind([] { World::StartTask(OpenNotifications()); }));
    Fill(optionChatMutes, Bind(&ModalDialog_ChatMutes::Open));
    Fill(optionUnban, Bind([] { World::StartTask(ModalDialog_Unban::Present()); }));
    PopulateSpendLimit();
    PopulateOutOfOffice();
}

void Page_Settings::ShowRows()
{
    // A single language leaves nothing to choose.
    Show(optionLanguage, GetLanguages().size() > 1);
    const bool isOnMap = MenuController::GetMode() == MenuModes::map;
    Show(optionDownload, isOnMap);
    // Working out the packs opens a content session, so it is done on the map alone, where the row
    // can be seen.
    if (optionDownload && isOnMap)
        optionDownload->EnableButton(!GetPacksToDownload().empty());
    Show(optionNotifications, SettingsManager::GetAllowPersonalisedNotifications());
    Show(optionChatMutes, GetIsMuteSystemEnabled());
    Show(optionUnban, ProfileManager::CheckPermit(MetaUserPermitIndex::UnbanUsers));
    // A limit of 0 hides the row, as does an empty list of choices.
    Show(optionGoldSpendLimit, SettingsManager::Instance()->GetSpendLimit(limitedCommodity) > 0 &&
                                   !MetaConstsManager::metaConsts->confirmationCommodityGoldSpendOptions.empty());
    Show(optionOutOfOffice, ProfileManager::CheckPermit(MetaUserPermitIndex::SetAvailability));
}

// ---- The language

void Page_Settings::PopulateLanguages()
{
    const std::vector<std::string> names = GetLanguages();
    std::vector<std::string> labels;
    for (const std::string& name : names)
        labels.push_back(TextManager::Msg("TX_LANGUAGE_" + name));
    // If the game's language isn't on offer, the first entry is shown instead.
    const auto current = std::ranges::find(names, LanguageManager::Instance()->GameLanguage());
    // There is no change handler: the row merely remembers the choice, and CheckForLanguageChange
    // looks at it later. The names are the values, the labels just what is displayed.
    Fill(optionLanguage, current == names.end() ? 0 : int(current - names.begin()),
         XUIOptionPanelCyclic::Setup{.list = names, .displayList = labels});
}

void Page_Settings::CheckForLanguageChange() const
{
    if (optionLanguage && optionLanguage->GetHasChanged())
        World::StartTask(AskForLanguage(optionLanguage->GetActiveInList()));
}

// ---- Downloads

void Page_Settings::OnClickDownload()
{
    // Download is a member and uses the page after its wait, so it runs as the page's own routine
    // and not through World.
    StartRoutine(Download());
}

Task<> Page_Settings::Download()
{
    co_await ModalDialog_ContentDownload::Ask(GetPacksToDownload());
    // Looks for packs anew, so the button goes grey once nothing is left to fetch.
    ShowRows();
}

// ---- From which price on he is asked

void Page_Settings::PopulateSpendLimit()
{
    const std::vector<std::int32_t>& choices = MetaConstsManager::metaConsts->confirmationCommodityGoldSpendOptions;
    // Without choices there would be no nearest one to select.
    if (choices.empty())
        return;
    std::vector<std::string> ids, labels;
    for (const std::int32_t choice : choices) {
        ids.push_back(ToText(choice));
        labels.push_back(FormatNumber(choice));
    }
    const std::int64_t limit = SettingsManager::Instance()->GetSpendLimit(limitedCommodity);
    // The stored limit need not be among the choices. With 100, 500 and 1000, a limit of 400 lies
    // 300, 100 and 600 away and selects index 1. On a tie the earlier choice wins: 300 selects
    // 100. Opening the page doesn't change the limit; the handler does.
    const auto nearest = std::ranges::min_element(choices, {}, [&](std::int32_t choice) { return std::abs(choice - limit); });
    Fill(optionGoldSpendLimit, int(nearest - choices.begin()),
         XUIOptionPanelCyclic::Setup{
             .list = ids,
             .displayList = labels,
             .onChange = Bind([choices](int index) { SettingsManager::Instance()->SetSpendLimit(limitedCommodity, choices.at(index)); }),
             .isCyclic = false});
}

// ---- Whether players may write to one of us

void Page_Settings::PopulateOutOfOffice()
{
    // The profile is the source, which lets SaveOutOfOffice undo a toggle that the server didn't
    // accept by calling this again.
    Fill(optionOutOfOffice, ProfileManager::Instance()->GetProfile().notAvailable, Bind<&Page_Settings::OnChangeOutOfOffice>(this));
}

void Page_Settings::OnChangeOutOfOffice(bool isOut)
{
    World::StartTask(SaveOutOfOffice(this, isOut));
}

/// The answer counts, also if he has left by then.
Task<> Page_Settings::SaveOutOfOffice(Ref<Page_Settings> page, bool isOut)
{
    {
        const UIHelper::ServerWaitScope wait;
        const Reply reply = co_await Replied(RequestProfileNotAvailable(isOut));
        // A refusal by the server is told to the player; other failures show here just in the
        // toggle going back.
        if (reply.outcome == Outcome::Declined)
            TellThatDeclined();
    }
    if (page)
        page->PopulateOutOfOffice();
}

#include "frontend/settings/Page_Settings.described.h"
