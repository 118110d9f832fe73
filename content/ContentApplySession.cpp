/*
 * Finds out which packs must be updated and where they come from, runs the patches, and tells
 * AssetManager which packs to bind. OpenContentApplySession turns the settings into sources and
 * version maps; UpdatePatches then starts the patches as a routine of their own and passes on
 * their progress. Binding is a separate step for the caller, and since AssetManager::BindContent
 * replaces the whole list, BindContentBesides first gathers what must stay. The addresses of the
 * assets take their own way, through LoadAddresses.
 */
#include "content/ContentApplySession.h"

#include <fmt/format.h>

#include "content/AssetManager.h"
#include "content/CacheableDownloadHandler.h"
#include "content/GameAssetManager.h"
#include "content/PlayerPatchSettings.h"
#include "content/patch/MyPath.h"
#include "core/IProgress.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "engine/TypeName.h"
#include "engine/web/WebRequest.h"
#include "server/GameServer.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr const char* addressPack = "cadr";

void LogError(const std::exception_ptr& error)
{
    // A session can fail without an exception, and rethrowing a null pointer is undefined.
    if (!error) {
        Log::Error("[pta] : Error");
        return;
    }
    try {
        std::rethrow_exception(error);
    } catch (const PatchCancelled&) {
        Log::Warning("[pta] : Cancelled");
    } catch (const PatchExceptionNoLog&) { // Told already.
    } catch (const std::exception&) {
        Log::Exception("[pta]");
    }
}

void Report(PatchReport report)
{
    Log::Info(fmt::format("[PATCH] {} -> {} -> ", report.state, report.message));
    ContentApplySession::patchReported->Broadcast("ContentApplySession::patchReported", report);
}

void TellProgress(const ApplySession& session, IProgress* progress)
{
    // The session has one progress for all its packs, so each group shows the same value.
    for (const std::string& id : session.PackIDs())
        if (progress)
            progress->SetProgress(id, session.Progress());
}

/// Nothing if they aren't there, or don't come in time.
Task<std::optional<std::string>> FetchAddresses(std::string address)
{
    constexpr float longest = 20; ///< in seconds
    Log::Info(fmt::format("[PATCH] Content address URL {}", address));
    // Anything but http is read as a file, at once and without the cache.
    if (!MyPath::UsesHttpProtocol(address))
        co_return Files::Read(MyPath::StripFileProtocol(address));
    if (!GameServer::IsPrivate(address)) {
        Log::Error("[PATCH] Content is only fetched by https.");
        co_return std::nullopt;
    }
    const auto request = std::make_shared<WebRequest>(address);
    CacheableDownloadHandler::SetCacheable(*request);
    request->SetTimeout(longest);
    request->Send();
    co_await request;
    // After a 304 this is the body from the disk; a new body is stored there on the way.
    co_return CacheableDownloadHandler::GetData(*request);
}

} // namespace

std::shared_ptr<ContentApplySession> ContentApplySession::OpenContentApplySession(const std::string& appID,
                                                                                  const std::vector<std::string>& packIDs)
{
    // Callers get null while patching is switched off.
    if (!*patchContent)
        return nullptr;
    const PlayerPatchSettings& settings = PlayerPatchSettingsManager::Get();
    const auto isIn = [](const std::vector<std::string>& list, const std::string& id) { return std::ranges::find(list, id) != list.end(); };
    std::vector<std::string> serverRoots = MetaConstsManager::metaConsts->cdnRootURLArray;
    for (std::string& root : serverRoots)
        std::erase(root, '@');
    Map<std::string, PackSource> packs;
    // Packs named in localPackages come from the program's own folder by a file URL, all others
    // from the servers. An ID given twice makes one entry.
    for (const std::string& id : packIDs)
        packs[id] = isIn(settings.localPackages, id) ? PackSource{{AssetManager::PackageBundleURLRoot(false) + "/PATCH_CDN_ROOT_"},
                                                                  {},
                                                                  PlayerPatchSettingsManager::LocalPackCompressionVariant(id)}
                                                     : PackSource{serverRoots, serverRoots, AssetManager::compressionVariantCDN};

    // The old version is none that a pack can have, not even "000000": from there each pack is installed as a whole.
    std::vector<std::string> versions = MetaConstsManager::metaConsts->appIDOverridePatchVersionMap;
    // The setting replaces the whole list of versions and isn't added to it.
    if (!settings.autoBuildVersion.empty())
        versions = {"****|00000:" + PatchCommon::FormatVersionId(settings.autoBuildVersion)};
    // Only the digits of the ID count for the version maps: "1.20.3" becomes "1203".
    std::string digits;
    std::ranges::copy_if(appID, std::back_inserter(digits), [](char c) { return c >= '0' && c <= '9'; });
    const std::vector<std::string> maps[] = {settings.rawVersionMap, std::move(versions)};
    return std::make_shared<ContentApplySession>(ResolvePatchUpdatePaths(digits, maps), packs);
}

bool ContentApplySession::ContentPackDeployed(const std::string& packID) const
{
    // The version data is asked for each time, and first, because AssetManager remembers a pack
    // once it was found. A pack whose version file has been deleted thus counts as not deployed
    // even while it is remembered.
    return VersionDataExists(packID) && AssetManager::Instance()->ContentPackDeployed(packID, false);
}

bool ContentApplySession::RequiresUpdate(const std::string& packID) const
{
    return ContentPackRequiresUpdate(packID, PlayerPatchSettingsManager::Get().autoBuildVersion);
}

std::vector<std::string> ContentApplySession::ContentPacksToUpdate(const std::vector<std::string>& content) const
{
    // Missing packs go before outdated ones, and each group keeps the order of the input. If a is
    // outdated, b missing and c current, {a, b, c} gives {b, a}.
    std::vector<std::string> missing, old;
    for (const std::string& id : content) {
        if (!ContentPackDeployed(id))
            missing.push_back(id);
        else if (RequiresUpdate(id))
            old.push_back(id);
    }
    missing.insert(missing.end(), old.begin(), old.end());
    return missing;
}

Task<> ContentApplySession::UpdatePatches(std::shared_ptr<IProgress> progress)
{
    // Each pack of the session gets its group, even if nothing has to be updated.
    for (const std::string& id : PackIDs())
        if (progress)
            progress->AddProgressGroup("DLC", id);
    const std::vector<std::string> packs = PacksToUpdate();
    if (packs.empty())
        co_return;
    // Names and kind are settled before the patches run, so the reports of begin and end agree.
    const std::string ids = fmt::format("{}", fmt::join(packs, "+"));
    const bool isWhole = ContainsZeroPatch();
    const double begin = Time::RealtimeSinceStart();
    Report({"begin2", ids, isWhole});

    // Who stops waiting doesn't stop the patches: for that there is Abort.
    const TaskHandle patches = GameAssetManager::Instance()->StartRoutine(ApplyPatches());
    while (patches.IsRunning()) {
        TellProgress(*this, progress.get());
        co_await NextFrame{};
    }
    // Once more, because the routine may have moved on after the last look inside the loop.
    TellProgress(*this, progress.get());
    const std::exception_ptr error = Exception();
    // Either sign alone means failure. It is reported and logged but not thrown, so whoever awaits
    // this has to ask Error() afterwards.
    if (!error && !Error()) {
        Report({"end2", ids, isWhole, static_cast<float>(Time::RealtimeSinceStart() - begin)});
        co_return;
    }
    Report({"error2", fmt::format("{} {}", ids, error ? TypeName(error) : "null"), isWhole});
    LogError(error);
}

void ContentApplySession::BindContent(const std::vector<std::string>& packIDs, bool local) const
{
    std::vector<std::string> packs;
    // Local packs need no version data, but outdated ones are left out in both cases. AssetManager
    // binds just what is left.
    std::ranges::copy_if(packIDs, std::back_inserter(packs),
                         [&](const std::string& id) { return (local || VersionDataExists(id)) && !RequiresUpdate(id); });
    AssetManager::Instance()->BindContent(packs, local);
}

void ContentApplySession::BindContentBesides(const std::vector<std::string>& packIDs) const
{
    AssetManager& manager = *AssetManager::Instance();
    Set<std::string> packs;
    // What is in the current list stays, even if it is outdated by now, so that no assets in use
    // vanish from the list. Packs bound earlier and those asked for must be up to date. With an
    // outdated a in the list, b bound before and c asked for, both current, all three are bound.
    if (const AssetList* list = manager.FileList())
        for (const std::string& id : list->assetInfo.packListIDs)
            if (VersionDataExists(id))
                packs.insert(id);
    for (const auto* ids : {&manager.BoundContentPackages(), &packIDs})
        for (const std::string& id : *ids)
            if (VersionDataExists(id) && !RequiresUpdate(id))
                packs.insert(id);
    // A copy is passed on, because BindContent appends to the very vector that
    // BoundContentPackages refers to.
    manager.BindContent({packs.begin(), packs.end()}, false);
}

void ContentApplySession::BindMissingContent(const std::vector<std::string>& packIDs) const
{
    const AssetList* const list = AssetManager::Instance()->FileList();
    // Before anything is bound there is no list, and each pack counts as missing.
    const auto isMissing = [list](const std::string& id) { return !list || std::ranges::count(list->assetInfo.packListIDs, id) == 0; };
    // If all are in the list, nothing is read or bound again. One that is missing is enough to
    // bind the whole set anew.
    if (std::ranges::any_of(packIDs, isMissing))
        BindContentBesides(packIDs);
}

std::shared_ptr<RequestHandle> ContentApplySession::BindContentAddresses()
{
    // The caller gets the handle at once and waits on it; the routine shares it and completes it.
    const auto handle = std::make_shared<RequestHandle>("BindContentAddresses");
    GameAssetManager::Instance()->StartRoutine(LoadAddresses(handle));
    return handle;
}

Task<> ContentApplySession::LoadAddresses(std::shared_ptr<RequestHandle> handle) const
{
    try {
        std::optional<std::string> text;
        std::string address;
        // The servers are asked in turn until one delivers; an empty URL marks the end of their
        // list.
        for (std::size_t server = 0; !text && !(address = ContentURL(addressPack, server)).empty(); ++server)
            text = co_await FetchAddresses(address + AssetAddressMap::fileName);
        // Only when every server has failed are old copies good enough. They are looked up under
        // the same addresses as above, since the cache files are named after them.
        for (std::size_t server = 0; !text && !(address = ContentURL(addressPack, server)).empty(); ++server)
            text = CacheableDownloadHandler::LoadFromCache(address + AssetAddressMap::fileName);
        if (!text)
            throw std::runtime_error("The addresses of the assets can't be had.");
        // If the text can't be parsed, nothing is bound, and addresses from an earlier call stay
        // in use.
        AssetManager::Instance()->BindAssetAddresses(AssetAddressMap::Parse(*text));
    } catch (const std::exception&) {
        Log::Exception("[PATCH]"); // The game can do without some assets, but not wait for ever.
    }
    handle->Complete();
}
