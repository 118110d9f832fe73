/*
 * Answers questions about content packs from the tuning constants and words the messages of a
 * download. The region map is parsed on first use and kept in regionContentMap, which
 * RegionContentPacks and AllContentPacks share, until OnTweakLoaded drops it because the constants
 * may have changed. The same method passes the patch settings on. Before a large download, the
 * size check may put a question to the player and hands back a handle to wait on.
 */
#include "content/AssetManager.h"
#include "content/ContentApplySession.h"
#include "content/GameAssetManager.h"
#include "content/ProgressData.h"
#include "content/patch/PatchSettings.h"
#include "engine/platform/Device.h"
#include "engine/platform/MessageBox.h"
#include "server/BundleVersion.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

constexpr float megabyte = 1024 * 1024;

// Counts 1024 * 1024 bytes as one megabyte, so 1572864 bytes are formatted as 1.5. The fixed
// "en-US" keeps the player's language out of it.
std::string FormatMegabytes(std::int64_t bytes, std::string_view pattern)
{
    return FormatFPNumber(float(bytes) / megabyte, pattern, "en-US");
}

} // namespace

// Throws std::out_of_range if the constants list no boot pack. The reference points into the
// constants.
const std::string& GameAssetManager::CommonContentPack()
{
    return MetaConstsManager::metaConsts->bootContentPacks.at(0);
}

// An entry such as "eu:a+b" gives the region "eu" the packs "a" and "b", and "eu:" gives it none.
// References handed out here, and by RegionContentPacks, end when OnTweakLoaded resets the map. A
// bad entry throws before anything is stored, so the next call parses again.
const Map<std::string, std::vector<std::string>>& GameAssetManager::RegionContentMap()
{
    if (regionContentMap)
        return *regionContentMap;
    Map<std::string, std::vector<std::string>> regions;
    for (const std::string& entry : MetaConstsManager::metaConsts->regionContentPacks) {
        const std::size_t colon = entry.find(':');
        std::vector<std::string> packs;
        // Without a colon, npos + 1 wraps to 0 and the whole entry is split. That does no harm, as
        // the check below then throws.
        for (const auto pack : std::views::split(std::string_view(entry).substr(colon + 1), '+'))
            packs.emplace_back(pack.begin(), pack.end());
        if (colon == std::string::npos || !regions.try_emplace(entry.substr(0, colon), std::move(packs)).second)
            throw std::invalid_argument(fmt::format("\"{}\" is no region with its packs, or its second.", entry));
    }
    return regionContentMap.emplace(std::move(regions));
}

const std::vector<std::string>& GameAssetManager::RegionContentPacks(const std::string& region)
{
    // Lives as long as the program, so that an unknown region can be answered with a reference
    // too.
    static const std::vector<std::string> none;
    const auto* packs = RegionContentMap().TryGet(region);
    return packs ? *packs : none;
}

std::vector<std::string> GameAssetManager::AllContentPacks()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // A set, since regions may share packs with each other and with the boot and anim lists; each
    // name comes out once.
    Set<std::string> all;
    const auto add = [&](const std::vector<std::string>& packs) {
        for (const std::string& pack : packs)
            all.insert(pack);
    };
    for (const auto& [region, packs] : RegionContentMap())
        add(packs);
    add(consts.bootContentPacks);
    add(consts.animContentPacks);
    return {all.begin(), all.end()};
}

std::shared_ptr<RequestHandle> GameAssetManager::BindAssetAddressMaps()
{
    if (const auto session = ContentApplySession::OpenContentApplySession(std::string(bundleVersion), {"cadr"}))
        return session->BindContentAddresses();
    // Callers wait on a handle in either case, so without a session they get one that is already
    // complete.
    const auto nothing = std::make_shared<RequestHandle>("BindContentAddresses"); // This build patches nothing.
    nothing->Complete();
    return nothing;
}

// True if the download may go on without a question. The limit itself is too much: on mobile data
// a size equal to maxSize gives false.
bool GameAssetManager::CarrierDataSizeCheck(std::int64_t totalSize, std::int64_t maxSize)
{
    return totalSize < maxSize || Device::GetNetwork() != Network::Mobile;
}

// The handle is left not waiting if there is nothing to ask; otherwise it waits until the box is
// answered.
std::shared_ptr<ZubYieldInstructionOf<int>> GameAssetManager::CarrierDataSizeCheck(std::int64_t totalDownloadSize, bool canCancel)
{
    const auto handle = std::make_shared<ZubYieldInstructionOf<int>>("CarrierDataSizeCheck");
    // A limit of 50 becomes 52428800 bytes. The cast also picks the overload: a floating-point
    // argument would convert to bool just as well, and the call would be ambiguous.
    if (CarrierDataSizeCheck(totalDownloadSize, std::int64_t(MetaConstsManager::metaConsts->carrierDataCheckLimitMb * megabyte)))
        return handle;
    // Set before the box shows, so that no answer can come first and then be overwritten by the
    // waiting state.
    handle->SetWaiting();
    MessageBox box{.title = TextManager::Msg("PATCHERR_TITLE_SizeCheck"),
                   .text = TextManager::Msg("PATCHERR_BODY_SizeCheck", {{"<DATASIZE>", FormatMegabytes(totalDownloadSize, "##,0.0")}}),
                   .buttons = {TextManager::Msg("PATCHERR_BTN_SizeCheckContinue")},
                   .answered = Bind([handle](int button, const std::string&) {
                       // The answer is stored before the wait ends, because whoever waits may read
                       // it at once.
                       handle->returnParam = button;
                       handle->ClearWaiting();
                   })};
    // Added behind the continue button, which so keeps its place whether or not cancelling is
    // allowed.
    if (canCancel)
        box.buttons.push_back(TextManager::Msg("PATCHERR_BTN_SizeCheckCancel"));
    MessageBox::Show(std::move(box));
    return handle;
}

// If both experiments are on, the sizes win; if neither is, the text is empty and
// ResolveProgressText shows its placeholder.
std::string GameAssetManager::ProgressStat(const ProgressData& progressData) const
{
    const auto [total, done] = progressData.DisplaySizes();
    if (ProgressExperimentSize())
        return fmt::format("({}Mb / {}Mb)", FormatMegabytes(done, "##,0.00"), FormatMegabytes(total, "##,0.00"));
    if (ProgressExperimentPct())
        return FormatNumberAsPercentage(total > 0 ? done * 100 / total : 0);
    return {};
}

std::string GameAssetManager::ResolveProgressText(const ProgressData& progressData) const
{
    const std::string stat = ProgressStat(progressData);
    return stat.empty() ? "???" : TextManager::Msg("TX_DLC_Progress", {{"<STAT>", stat}});
}

Task<> GameAssetManager::OnProfileReady(int /*bootCount*/)
{
    progressExperiment = MetaConstsManager::metaConsts->exp07Data.Value();
    // Nothing is awaited; this makes the method the coroutine that its Task needs.
    co_return;
}

void GameAssetManager::OnTweakLoaded()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The next call of RegionContentMap parses the new constants.
    regionContentMap.reset();
    // The three sizes are multiplied by 1024, so 64 becomes 65536; the other values pass
    // unchanged.
    PatchSettings::ApplyTweakPatchSettings({.dnldChunkBufSize = consts.patchDnldChunkBufSizeKb * 1024,
                                            .unpackChunkSize = consts.patchUnpackChunkSizeKb * 1024,
                                            .fileCopyChunkSize = consts.patchFileCopyChunkSizeKb * 1024,
                                            .yieldAfterMs = consts.patchYieldAfterMs,
                                            .retryCntMax = consts.patchRetryCntMax,
                                            .retryMin = consts.patchRetryMin,
                                            .retryMax = consts.patchRetryMax,
                                            .retryGoodStep = consts.patchRetryGoodStep,
                                            .retryBadStep = consts.patchRetryBadStep,
                                            .rcOk = consts.patchRcOk,
                                            .rcErr = consts.patchRcErr,
                                            .crcCheckDnld = consts.patchCrcCheckDnld,
                                            .crcCheckFile = consts.patchCrcCheckFile});
    AssetManager::Instance()->SetNullBundleDiagnosticLevel(consts.nullBundleDiagnosticLevel);
}
