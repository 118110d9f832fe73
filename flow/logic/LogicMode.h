// LogicMode.h: one of several states of something, such as a screen of the menus, a phase of a match or what a weapon is doing.
//
//     class PVPMode_Countdown final : public LogicMode
//     {
//         void Begin(int prevMode) override { ... }
//         void Update() override { ... }
//     };
#pragma once

#include <limits>
#include <memory>
#include <string>

#include "engine/Callback.h"

/// Held by a std::shared_ptr. The numbers of modes are its controller's, and -1 stands for none.
class LogicMode : public std::enable_shared_from_this<LogicMode>
{
public:
    LogicMode() = default;
    LogicMode(const LogicMode&) = delete;
    virtual ~LogicMode() = default;

    // ---- What a mode overrides

    virtual void OnRegister() {}
    virtual void OnDeregister() {}
    virtual void Begin(int /*prevMode*/) {}
    /// Once in each frame while it is the current mode.
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void End(int /*nextMode*/) {}
    /// Whether the next mode may begin now.
    virtual bool Change(int /*nextMode*/) { return true; }
    /// The controller is done with all its modes.
    virtual void Shutdown() {}

    // ---- What others ask

    int ModeID() const { return modeID; }
    /// From which the change came that began this mode.
    int PreviousModeID() const { return previousModeID; }
    /// To which it was last asked to change, whether or not it did.
    int NextModeID() const { return nextModeID; }
    /// Since it last began, in seconds of real time. Endless for one that never did.
    float ModeTimeElapsed() const;
    /// As in the source.
    std::string ClassName() const;

    // ---- For who changes modes, which is mostly a LogicControllerBase

    void CallBegin(int prevMode);
    void CallEnd(int nextMode) { DoEnd(nextMode); }
    bool CallCanChange(int nextMode);

protected:
    /// Around Begin and End, for what a whole family of modes has in common.
    virtual void DoBegin(int prevMode) { Begin(prevMode); }
    virtual void DoEnd(int nextMode) { End(nextMode); }

private:
    friend class LogicControllerBase;

    int modeID = -1;
    int previousModeID = -1;
    int nextModeID = -1;
    double modeStartTime = -std::numeric_limits<double>::infinity();
};

/// A mode made of callbacks, of which any may be missing.
struct LogicModeHandlers {
    Callback<void(int prevMode)> begin = {};
    Callback<void()> update = {};
    Callback<void(int nextMode)> end = {};
    Callback<bool(int nextMode)> change = {};
    Callback<void()> lateUpdate = {};
    Callback<void()> shutdown = {};
};
