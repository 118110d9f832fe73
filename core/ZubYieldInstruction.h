// ZubYieldInstruction.h: what an asynchronous operation hands to its caller to wait for.
#pragma once

#include <string>

#include "engine/Task.h"

/// The operation marks it as waiting when it begins and clears the mark when it ends; one handle may serve several rounds. Held as a
/// std::shared_ptr, which a task can await.
class ZubYieldInstruction : public WaitHandle
{
public:
    explicit ZubYieldInstruction(std::string id = "????") : iid(std::move(id)) {}

    void SetYieldInstructionID(std::string id) { iid = std::move(id); }
    virtual void SetWaiting() { asyncOpWaiting = true; }
    virtual void ClearWaiting() { asyncOpWaiting = false; }
    bool KeepWaiting() const override { return asyncOpWaiting; }

    /// For messages: the kind of handle and its id.
    virtual std::string ToString() const { return std::string(LogPrefix()) + " : " + iid; }

    float progress = 0; ///< for the callers of operations that tell it

protected:
    virtual std::string_view LogPrefix() const { return "YI"; }

private:
    friend class WaitingMark;

    std::string iid;
    bool asyncOpWaiting = false;
    int marks = 0; ///< of operations that still run
};

/// Brings a result, which the operation sets before it clears the mark.
template<class T>
class ZubYieldInstructionOf : public ZubYieldInstruction
{
public:
    explicit ZubYieldInstructionOf(const std::string& id, bool waiting = false) : ZubYieldInstruction("YieldInstructionParam : " + id)
    {
        if (waiting)
            SetWaiting();
    }

    T returnParam{};
};
