// LogicController.h: goes from one mode to the next, of which there is always one at most.
#pragma once

#include <typeinfo>

#include "core/EventManager.h"
#include "engine/Map.h"
#include "flow/logic/LogicMode.h"

/// Numbers are whatever its owner calls his modes; -1 stands for none. What a mode throws reaches the caller, and ends the change there. A
/// mode may ask for the next change while it begins or is updated.
class LogicControllerBase
{
public:
    virtual ~LogicControllerBase() = default;

    /// False, and nothing changes, if the number is taken.
    bool RegisterLogicMode(int mode, std::shared_ptr<LogicMode> modeObject);
    bool RegisterLogicMode(int mode, LogicModeHandlers handlers);
    /// False, and nothing changes, if nothing has that number. The current mode goes on until the next change, also if it is replaced.
    bool ReplaceLogicMode(int mode, std::shared_ptr<LogicMode> modeObject);
    bool ReplaceLogicMode(int mode, LogicModeHandlers handlers);
    bool DeRegisterLogicMode(int mode);

    // ---- Changes. False if nothing has that number, or if the current mode holds on.

    /// Refuses the current mode.
    bool SetLogicMode(int newMode);
    /// Can also begin the current one again.
    bool ChangeLogicMode(int newMode, bool canChangeToSameMode);
    /// Asks nobody.
    bool ForceLogicMode(int newMode);
    /// As ForceLogicMode, but the new mode takes another one for that before it.
    bool ForceLogicMode_Alias(int newMode, int aliasPreviousMode);
    /// Leaves the current one.
    bool SetNoMode();
    /// The current mode ends and begins, or only begins, again. Without one nothing happens.
    void ResetLogicMode();
    void RestartLogicMode();

    void UpdateController();
    void LateUpdateController();
    /// Afterwards no mode is updated until the next change.
    void Shutdown();

    // ---- Questions

    int CurrentMode() const { return currentMode; }
    /// That before the last change that wasn't forced.
    int PreviousMode() const { return previousMode; }
    /// The current one, or null.
    LogicMode* RawLogicMode() const { return currentLogicMode.get(); }
    LogicMode* RawLogicMode(int mode) const;
    /// The first that is exactly a T, not something derived from it. Null if there is none.
    template<class T>
    T* RawLogicMode() const
    {
        for (const auto& [mode, object] : logicModes)
            if (const LogicMode& each = *object; typeid(each) == typeid(T))
                return static_cast<T*>(object.get());
        return nullptr;
    }
    /// The current one if it is a T, or null.
    template<class T>
    T* CurrentLogicMode() const
    {
        return dynamic_cast<T*>(currentLogicMode.get());
    }
    /// How long the current mode has gone on, in seconds; 0 without one.
    float LogicModeTime() const { return currentLogicMode ? currentLogicMode->ModeTimeElapsed() : 0; }
    bool LogicModeTimeElapsed(float duration) const { return duration <= LogicModeTime(); }

    /// For the log.
    std::string ToString() const;

    /// Whether changes are told to everybody, as a LogicModeChangedEvent.
    bool raiseEvents = false;

protected:
    /// Whether one can ask for a change to it. The current mode may first have to load the next one, and refuse until that is done.
    virtual bool IsKnown(int mode) const { return logicModes.contains(mode); }

private:
    /// Whether there was nobody to ask, or he agreed and has ended.
    bool AskAndEnd(int newMode);
    void BeginMode(int newMode, int prevMode);
    void RaiseEvent(int oldMode);

    Map<int, std::shared_ptr<LogicMode>> logicModes;
    int currentMode = -1;
    int previousMode = -1;
    std::shared_ptr<LogicMode> currentLogicMode; ///< stays alive while it is, even if another one takes its number
};

class LogicModeChangedEvent final : public EventBase
{
public:
    static constexpr const char* eventID = "SYS/LogicModeChanged";

    LogicModeChangedEvent(const LogicControllerBase& controller, int oldMode, int newMode)
        : EventBase(eventID), controller(controller), oldMode(oldMode), newMode(newMode)
    {
    }

    const LogicControllerBase& controller;
    const int oldMode;
    const int newMode;
};

/// For objects that are always in some mode: add the modes, and say with which it begins.
class LogicController : public Component
{
    REFLECTED_OBJECT(LogicController)

public:
    LogicControllerBase& Modes() { return logicController; }
    const LogicControllerBase& Modes() const { return logicController; }

    void EachFrame() override { logicController.UpdateController(); }

private:
    void LetGo() override { logicController = {}; } // Its modes may be callbacks of this object.

    TRANSIENT LogicControllerBase logicController;
};
