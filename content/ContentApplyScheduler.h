// ContentApplyScheduler.h: updates content packs one session after the other, for those who need packs but don't show how they come.
#pragma once

#include <deque>
#include <memory>

#include "engine/Task.h"

class ContentApplySession;
class ZubYieldInstruction;

/// GameAssetManager has one.
class ContentApplyScheduler : public std::enable_shared_from_this<ContentApplyScheduler>
{
public:
    /// The handle waits until the session's packs are there, and bound beside all that were bound before, or until that has failed.
    std::shared_ptr<ZubYieldInstruction> ScheduleApplySession(std::shared_ptr<ContentApplySession> session);

private:
    struct ScheduleItem {
        std::shared_ptr<ContentApplySession> contentApply;
        std::shared_ptr<ZubYieldInstruction> contentYield;
    };

    Task<> Run();
    static Task<> Apply(std::shared_ptr<ContentApplySession> session);

    std::deque<ScheduleItem> applyQueue;
    TaskHandle scheduleTask;
};
