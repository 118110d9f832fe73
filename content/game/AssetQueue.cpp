/*
 * Runs tasks one at a time, in the order of Add; a std::exception in one is logged and the next
 * still runs.
 */
#include "content/game/AssetQueue.h"

#include "content/GameAssetManager.h"
#include "core/ZubYieldInstruction.h"

void AssetQueue::Add(std::shared_ptr<ZubYieldInstruction> handle, Task<> work)
{
    handle->SetWaiting();
    entries.push_back({std::move(handle), std::move(work)});
    if (!std::exchange(isRunning, true))
        GameAssetManager::Instance()->StartRoutine(Run());
}

Task<> AssetQueue::Run()
{
    while (!entries.empty()) {
        Entry entry = std::move(entries.front());
        entries.pop_front();
        try {
            co_await std::move(entry.work);
        } catch (const std::exception&) {
            Log::Exception(entry.handle->ToString());
        }
        // A factory that was asked to load and then to unload has two entries with one handle,
        // which must wait for the second.
        if (std::ranges::find(entries, entry.handle, &Entry::handle) == entries.end())
            entry.handle->ClearWaiting();
    }
    isRunning = false;
}
