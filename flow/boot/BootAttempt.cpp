/*
 * Runs one attempt at the boot: login, patches, data files, and what depends on them.
 * RunBootAttempt calls the other functions in order. Those that return Task<bool> yield true for
 * failure, which it turns into a BootStage and returns early. Slow work that can overlap, such as
 * the address maps, the language request and the loadout check, is started early and awaited
 * further down. The progress object of the boot screen is handed through all of it.
 */
#include "flow/boot/BootAttempt.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/loadouts/LoadoutCards.h"
#include "content/AssetManager.h"
#include "content/ContentApplySession.h"
#include "content/GameAssetManager.h"
#include "core/EventManager.h"
#include "core/FlowAnalytics.h"
#include "core/Restart.h"
#include "engine/graphics/Camera.h"
#include "flow/boot/BootNotices.h"
#include "flow/boot/BootSteps.h"
#include "flow/boot/ConsentCheck.h"
#include "flow/boot/GameFlow.h"
#include "flow/boot/GameFlowController.h"
#include "flow/boot/ProjectGlobals.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "flow/screens/BootUI.h"
#include "flow/sessions/GameSession.h"
#include "flow/transitions/TransitionManager.h"
#include "platform/NotificationConsent.h"
#include "player/AccountRequests.h"
#include "player/ErrorManager.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "scripting/miniscript/MiniScriptManager.h"
#include "server/BundleVersion.h"
#include "server/GameServer.h"
#include "tuning/MetaConsts.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextManager.h"

namespace
{

constexpr std::array bootFileGroups{ProfileManager::idBoot1, ProfileManager::idBoot2, ProfileManager::idBoot3, ProfileManager::idBoot4};

/// Of the parts of the bar.
void SetWeights(IProgress& progress)
{
    // If a mission comes next, the two parts get half the weight each and the session adds its own
    // keys. Otherwise LUI has the full weight and GSX none.
    const bool isMissionNext = GameFlow::CheckBootToTutorial();
    progress.SetContextWeight("LUI", isMissionNext ? 0.5f : 1);
    progress.SetContextWeight("GSX", isMissionNext ? 0.5f : 0);
    if (isMissionNext)
        GameSession::AddProgressKeys(progress);
}

// ---- The login

/// Variants of texts that the server tries out.
void RemapABTestMsgKeys()
{
    const std::vector<MetaABTestString>& pairs = MetaConstsManager::metaConsts->abMsgKeys;
    // The list is flat, a key followed by its replacement, so an odd count can't be paired and
    // nothing is remapped. For example A, B, C, D gives the keys A, C and the values B, D.
    if (pairs.empty() || pairs.size() % 2 != 0)
        return;
    std::vector<std::string> keys, values;
    for (std::size_t i = 0; i < pairs.size(); i += 2) {
        keys.push_back(pairs[i].Value());
        values.push_back(pairs[i + 1].Value());
    }
    TextManager::SetMsgKeyRemaps(keys, values);
    AnalyticsDataManager::Instance()->UpdateMsgKeyRemaps(keys, values);
}

void AddTapRemaps()
{
    // The text is looked up each time the token is met, not once here, so it follows whatever
    // TextManager holds at that moment.
    for (const auto& [token, key] : {std::pair{"<TAP>", "TX_TAP"}, {"<Tap>", "TX_Tap"}, {"<tap>", "TX_tap"}})
        TextManager::RegisterTokenDelegate(token, Bind([key](std::string_view, std::string_view) { return TextManager::Msg(key); }));
}

void ApplyConstants()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    AssetManager::Instance()->asyncLoading = consts.asyncLoading;
    GameServer::SetSvrUrlInd(consts.svrUrlInd);
    RemapABTestMsgKeys();
    AddTapRemaps();
}

std::string GetRegion()
{
    const std::string region = BootSteps::profileRegion();
    return region.empty() ? MetaConstsManager::metaConsts->defaultRegion : region;
}

Task<bool> LogIn(bool isColdBoot, std::shared_ptr<IProgress> progress)
{
    const std::vector<std::string> groups(bootFileGroups.begin(), bootFileGroups.end());
    ProfileManager::Instance()->bootFileGroups = groups;
    // Groups are made known to the bar before any of them loads, since groupLoaded below sets them
    // to 1 by name. Those of postPatchFileGroups are added here too, but are only completed in
    // LoadPostPatchFileGroups.
    for (const std::string& group : groups)
        progress->AddProgressGroup("SVR", group);
    for (const std::string& group : *BootSteps::postPatchFileGroups)
        progress->AddProgressGroup("SVR", group);
    ErrorManager::Instance()->RegisterServerRetryHandler();
    // The callbacks do their work when they are called, so GetRegion reads the region and the
    // constants as they are then, not as they are before the login. They hold progress by shared
    // pointer, which keeps it alive for as long as they exist.
    co_return co_await ServerBoot::BootServer(
        {.groupLoaded = Bind([progress](const std::string& group) { progress->SetProgress(group, 1); }),
         .laterFiles = Bind([] { return std::vector{GetRegion() + ".JSON", MiniScriptManager::GetDataFile(BootSteps::offersScript)}; }),
         .canRejoinPvP = Bind([isColdBoot] { return ScreenSteps::isMatchOpen(isColdBoot); })});
}

// ---- The content

const std::string appVersion(bundleVersion);

/// Null if this build patches nothing.
std::shared_ptr<ContentApplySession> OpenBootPatches(IProgress& progress)
{
    // Only the packs of the player's region and the common one are patched during the boot.
    // UpdateContent later binds all packs.
    std::vector<std::string> packs = GameAssetManager::Instance()->RegionContentPacks(GetRegion());
    packs.push_back(GameAssetManager::CommonContentPack());
    const auto session = ContentApplySession::OpenContentApplySession(appVersion, packs);
    if (session)
        for (const std::string& pack : session->PacksToUpdate())
            progress.AddProgressGroup("DLC", pack);
    return session;
}

/// True if it failed, which the player is told then.
Task<bool> ApplyBootPatches(std::shared_ptr<ContentApplySession> session, std::shared_ptr<IProgress> progress)
{
    // The sizes must be there before the loop: they give each pack its share of the bar, and their
    // sum goes to the data size check ahead of the download. An error here skips both the check
    // and the download.
    co_await session->EnumeratePackSizes();
    if (!session->Error()) {
        std::int64_t total = 0;
        for (const auto& [pack, size] : session->Sizes()) {
            progress->SetGroupDataSize(pack, size);
            total += size;
        }
        co_await GameAssetManager::CarrierDataSizeCheck(total, false);
        co_await session->UpdatePatches(progress);
    }
    if (!session->Error())
        co_return false;
    // PatchError takes a std::exception, so a stored one is thrown again to get hold of it, and an
    // error without one gets a general message. Anything not derived from std::exception isn't
    // caught here and leaves the attempt as an exception.
    try {
        if (const std::exception_ptr error = session->Exception())
            std::rethrow_exception(error);
        throw std::runtime_error("The content can't be patched.");
    } catch (const std::exception& problem) {
        ErrorManager::Instance()->PatchError(problem, true);
    }
    co_return true;
}

/// The addresses are on their way already.
Task<bool> UpdateContent(std::shared_ptr<ContentApplySession> patches, std::shared_ptr<RequestHandle> addresses,
                         std::shared_ptr<IProgress> progress)
{
    // Without packs to update, the && stops early and the boot goes straight on to the addresses.
    // If patching fails, nothing is bound.
    if (patches && !patches->PacksToUpdate().empty() && co_await ApplyBootPatches(patches, progress))
        co_return true;
    // Started by RunBootAttempt before the patches, and awaited here so that the address maps have
    // been dealt with before all packs are bound.
    co_await addresses;
    const std::vector<std::string> packs = GameAssetManager::Instance()->AllContentPacks();
    if (const auto all = ContentApplySession::OpenContentApplySession(appVersion, packs))
        all->BindContent(packs, false);
    co_return false;
}

// ---- What needs both

Task<bool> LoadPostPatchFileGroups(std::shared_ptr<IProgress> progress)
{
    // Loops over a copy, because the function is suspended at each co_await and a change to the
    // shared list meanwhile would invalidate the iteration. The first group that fails ends the
    // loop, and the later ones aren't loaded.
    for (const std::string& group : std::vector<std::string>(*BootSteps::postPatchFileGroups)) {
        if (co_await ServerBoot::ResolveDataFileProvider(group)->FinalizeAsync())
            co_return true;
        progress->SetProgress(group, 1);
    }
    co_return false;
}

/// The server writes to the player in the language of his game. Null if it knows that.
std::shared_ptr<RequestHandle> SyncLanguage()
{
    const LanguageInfo* language = LanguageManager::Instance()->GetGameLanguageInfo();
    if (!language)
        return nullptr;
    // The profile holds the language as a single bit: index 3 gives 8. The mask keeps the shift
    // within 0 to 63, as a shift by 64 or more is undefined, and the unsigned 1 lets bit 63 be
    // reached without signed overflow.
    const std::int64_t bit = std::int64_t(std::uint64_t{1} << (language->maskBitIndex & 63));
    return bit == ProfileManager::Instance()->GetProfile().language ? nullptr : RequestProfileLanguageChange(bit);
}

/// Goes on beside the boot, and ends with the attempt at the latest: the next one forgets all requests.
struct TaskOfAttempt {
    // Also runs on each early co_return after the task was started, so a failed attempt leaves
    // none behind.
    ~TaskOfAttempt() { task.Stop(); }

    const TaskHandle task;
};

/// True if the system's dialog has failed.
Task<bool> AskForNotifications()
{
    constexpr int askID = 0;
    // The dialog is opened only if the first call allows it. Not being asked, and every outcome
    // other than Failed, let the boot go on.
    co_return NotificationConsent::CanShowAskPermissionNativeDialog(askID) &&
        co_await NotificationConsent::ShowAskPermissionNativeDialog(askID) == Outcome::Failed;
}

} // namespace

Task<std::optional<BootStage>> RunBootAttempt(int bootCount, int attempt)
{
    const bool isColdBoot = bootCount == 0;
    // Each event carries both counters: "0|1" is the first retry of a cold boot.
    const auto tell = [meta = fmt::format("{}|{}", bootCount, attempt)](std::string_view event) {
        FlowAnalytics::LogAnalyticsEvent(event, meta);
    };
    Log::Info(fmt::format("******** Boot Loop : bootCount : {} bootLoop : {}", bootCount, attempt));
    const Ref<BootUI> screen = GameFlowController::Instance()->bootUI;
    screen->ShowBootUI(true);
    const std::shared_ptr<IProgress> progress = screen->GetProgress();
    // Listeners hear of a start with the boot count on attempt 0, and of a retry with the attempt
    // number after that. They are awaited, so they finish before the profile is reset below.
    co_await GameFlow::Broadcast(
        Bind([=](IGameFlow& listener) { return attempt == 0 ? listener.OnBootStart(bootCount) : listener.OnBootRetry(attempt); }));
    EventManager::BroadcastEvent("OnBeginBootFlow");
    Restart::forced = false;
    GameFlowController::InitInactivityTimeOut();
    TransitionManager::ForceStopTransition();
    if (Camera* camera = GameFlowController::Instance()->bootCamera)
        camera->GetSceneObject().SetActive(false);
    ProfileManager::Instance()->BootReset();
    if (isColdBoot) {
        co_await GameFlow::Broadcast(Bind([](IGameFlow& listener) { return listener.OnEarlyTweakLoaded(); }));
        co_await BootNotices::TestDevicePerformance();
    }

    tell("startLogin");
    if (co_await LogIn(isColdBoot, progress)) {
        tell("loginFail");
        co_return BootStage::LogIn;
    }
    // Must follow the login, as the region that picks the packs comes from the profile or the
    // constants.
    const std::shared_ptr<ContentApplySession> patches = OpenBootPatches(*progress);
    const std::shared_ptr<RequestHandle> addresses = GameAssetManager::BindAssetAddressMaps();
    SetWeights(*progress);
    tell("loginComplete");
    co_await GameFlow::Broadcast(Bind([bootCount](IGameFlow& listener) { return listener.OnProfileReady(bootCount); }));
    BootSteps::loggedIn->Broadcast("BootSteps::loggedIn", ProfileManager::Instance()->ProfileCreatedDuringLogin());
    if (isColdBoot)
        co_await ConsentCheck::GDPRCheck();
    ApplyConstants();
    co_await BootNotices::ServerMaintenanceCheck();

    // The game server has time for these while the content comes.
    const std::shared_ptr<RequestHandle> language = SyncLanguage();
    // Runs beside the content update and is awaited just before "bootComplete". It is a local
    // object so that any return in between stops it.
    const TaskOfAttempt loadout{World::StartTask(ValidateSquadLoadoutAsync())};

    tell("contentCheck");
    if (patches && !patches->PacksToUpdate().empty())
        screen->SetDataStage(BootUI::DataStage::content);
    if (co_await UpdateContent(patches, addresses, progress)) {
        tell("contentError");
        co_return BootStage::ContentPatch;
    }
    screen->SetDataStage(BootUI::DataStage::loading);
    tell("contentComplete");
    // StartTask doesn't wait, so the event after it marks that this load has begun.
    World::StartTask(GameFlow::LoadForMenus(progress)); // Whoever needs it waits for it.
    tell("loadedGlobals");

    if (language)
        co_await language;
    // Null means that the server had the right language already, so there is no reply to look at.
    // A request that was sent must be answered without an error before the boot goes on.
    if (language && language->AckResponse())
        co_return BootStage::Language;
    // Stays behind UpdateContent, because these groups need the content, and before dataLoaded,
    // which promises both.
    if (co_await LoadPostPatchFileGroups(progress))
        co_return BootStage::PostPatchFiles;
    tell("loadedPostContentData");
    tell("loadedCommonComponents");
    BootSteps::dataLoaded->Broadcast("BootSteps::dataLoaded");
    if (co_await AskForNotifications())
        co_return BootStage::NotificationPrompt;
    if (co_await BootSteps::regionData())
        co_return BootStage::RegionData;
    tell("loadedRegion");
    tell("cachedBootAd"); // There is none, but who counts how far players get expects it.
    co_await loadout.task;
    tell("bootComplete");
    co_await EndOfFrame{};
    co_await EndOfFrame{};
    co_return std::nullopt;
}
