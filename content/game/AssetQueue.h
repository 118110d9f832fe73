// AssetQueue.h: loads and unloads that take place in the order in which they were asked for.
#pragma once

#include <deque>
#include <memory>

#include "engine/Task.h"

class ZubYieldInstruction;

class AssetQueue : public std::enable_shared_from_this<AssetQueue>
{
public:
    /// Begins within the call if nothing else is on its way. The handle waits until all that was added with it has ended, be it with an
    /// error, which is logged.
    void Add(std::shared_ptr<ZubYieldInstruction> handle, Task<> work);

private:
    struct Entry {
        std::shared_ptr<ZubYieldInstruction> handle;
        Task<> work;
    };

    Task<> Run();

    std::deque<Entry> entries;
    bool isRunning = false;
};
