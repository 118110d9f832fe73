/*
 * Runs the queued sessions one at a time, in the order in which they came. ScheduleApplySession
 * starts Run if it isn't running, and Run ends with the queue. The handle connects the two: the
 * caller waits on it until Run clears it.
 */
#include "content/ContentApplyScheduler.h"

#include "content/ContentApplySession.h"
#include "content/GameAssetManager.h"
#include "content/ProgressData.h"

std::shared_ptr<ZubYieldInstruction> ContentApplyScheduler::ScheduleApplySession(std::shared_ptr<ContentApplySession> session)
{
    auto handle = std::make_shared<ZubYieldInstruction>(session->ToString());
    handle->SetWaiting();
    applyQueue.push_back({std::move(session), handle});
    if (!scheduleTask.IsRunning())
        scheduleTask = GameAssetManager::Instance()->StartRoutine(Run());
    return handle;
}

Task<> ContentApplyScheduler::Run()
{
    while (!applyQueue.empty()) {
        const ScheduleItem item = std::move(applyQueue.front());
        applyQueue.pop_front();
        try {
            co_await Apply(item.contentApply);
        } catch (const std::exception&) {
            Log::Exception("[ASSET]");
        }
        // Reached after an exception too, so no caller waits for ever.
        item.contentYield->ClearWaiting();
        co_await NextFrame{};
    }
}

Task<> ContentApplyScheduler::Apply(std::shared_ptr<ContentApplySession> session)
{
    co_await session->EnumeratePackSizes();
    if (!session->Error())
        co_await session->UpdatePatches(std::make_shared<ProgressData>());
    // Also after an error, for the packs that are usable nevertheless.
    session->BindContentBesides(session->PackIDs());
}
