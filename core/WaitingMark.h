// WaitingMark.h: marks a handle as waiting for as long as this lives, so that whoever waits goes on however the operation ends. Of several
// operations with one handle, the last to end counts.
#pragma once

#include "core/ZubYieldInstruction.h"

class WaitingMark
{
public:
    explicit WaitingMark(std::shared_ptr<ZubYieldInstruction> marked) : handle(std::move(marked))
    {
        ++handle->marks;
        handle->SetWaiting();
    }
    ~WaitingMark()
    {
        if (--handle->marks == 0)
            handle->ClearWaiting();
    }
    WaitingMark(const WaitingMark&) = delete;
    WaitingMark& operator=(const WaitingMark&) = delete;

private:
    std::shared_ptr<ZubYieldInstruction> handle;
};
