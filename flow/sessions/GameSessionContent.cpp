/*
 * Works out which content packs a session needs and keeps them current. The list comes from the
 * session's override, or else from its mission and the mission's region. One method asks whether
 * those packs are valid and another binds what is missing before a start. A third starts a
 * coroutine and hands back the apply session, through which the caller can follow it. That
 * coroutine unloads the active session's assets, adds up the sizes, lets a size check cancel, then
 * patches and binds.
 */
#include "content/ContentApplySession.h"
#include "content/GameAssetManager.h"
#include "core/IProgress.h"
#include "core/WaitingMark.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionMission.h"
#include "player/ErrorManager.h"
#include "server/BundleVersion.h"

namespace
{

std::shared_ptr<ContentApplySession> OpenApplySession(const std::vector<std::string>& packs)
{
    return ContentApplySession::OpenContentApplySession(std::string(bundleVersion), packs);
}

} // namespace

std::vector<std::string> GameSession::SessionContentPacks() const
{
    if (overridePacks)
        return *overridePacks;
    const std::shared_ptr<SessionMission>& mission = CheckMission();
    if (!mission)
        return {};
    Set<std::string> packs;
    // A set merges both sources, so a pack named twice is listed once: "a", "b" from the mission
    // and "b", "c" from the region give three entries.
    for (const std::string& id : mission->ResolvedExtraContentPacks())
        packs.insert(id);
    for (const std::string& id : GameAssetManager::Instance()->RegionContentPacks(mission->regionHash))
        packs.insert(id);
    return {packs.begin(), packs.end()};
}

bool GameSession::ContentUpdateRequired() const
{
    const std::vector<std::string> packs = SessionContentPacks();
    const auto applySession = OpenApplySession(packs);
    return applySession && !applySession->ContentPacksValid(packs);
}

void GameSession::BindSessionContent() const
{
    std::vector<std::string> packs = SessionContentPacks();
    // Empty names are dropped first; if nothing is left, no apply session is opened at all.
    std::erase(packs, "");
    const auto applySession = packs.empty() ? nullptr : OpenApplySession(packs);
    if (applySession)
        applySession->BindMissingContent(packs);
}

std::shared_ptr<ContentApplySession> GameSession::UpdateSessionContent(const std::vector<std::string>& sessionPacks,
                                                                       std::shared_ptr<IProgress> progress) const
{
    // The override wins over the caller's list here too. If no session can be opened, no coroutine
    // starts and the caller gets null.
    auto applySession = OpenApplySession(overridePacks.value_or(sessionPacks));
    if (applySession)
        GameSessionController::Instance()->StartCoroutine(UpdateSessionContent_Async(applySession, std::move(progress)));
    return applySession;
}

Task<> GameSession::UpdateSessionContent_Async(std::shared_ptr<ContentApplySession> applySession, std::shared_ptr<IProgress> progress)
{
    const WaitingMark waiting(applySession);
    co_await GameSessionController::LoadingSession(); // No level shall be there while its packs change.
    if (const auto active = GameSessionController::ActiveSession())
        co_await active->UnloadSessionAssets(false, true);
    co_await applySession->EnumeratePackSizes();
    std::int64_t totalSize = 0;
    for (const auto& [group, size] : applySession->Sizes()) {
        if (progress)
            progress->SetGroupDataSize(group, size);
        totalSize += size;
    }
    // An error while the sizes were read skips the question and ends like a refusal. The error is
    // looked at again after the wait, as it may have come up meanwhile.
    bool isCancelled = applySession->Error();
    if (!isCancelled) {
        const auto answer = GameAssetManager::CarrierDataSizeCheck(totalSize, true);
        co_await answer;
        isCancelled = answer->returnParam == 1 || applySession->Error();
    }
    if (isCancelled) {
        applySession->SetUserError();
        if (progress)
            progress->OnUserCancel();
        co_return;
    }

    co_await applySession->UpdatePatches(progress);
    try {
        // The stored exception is thrown again so that the handlers below can tell a cancelled
        // patch, which is not reported, from other problems, which go to ErrorManager.
        if (applySession->Error() && applySession->Exception())
            std::rethrow_exception(applySession->Exception());
        applySession->BindContentBesides(applySession->PackIDs());
    } catch (const PatchCancelled&) { // Whoever has done that knows.
    } catch (const std::exception& problem) {
        ErrorManager::Instance()->PatchError(problem, false);
    }
    // Reached after success and after a handled exception alike, so the progress is closed in both
    // cases. The early return above tells it of the cancel instead.
    if (progress)
        progress->ForceComplete(true);
}
