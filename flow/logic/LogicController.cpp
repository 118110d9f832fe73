/*
 * Keeps modes in a table by number and takes its owner from one to the next. A separate shared
 * pointer holds the current mode, so changes to the table don't touch one that is running. A
 * change ends the current mode, stores the new number, then looks the new mode up and begins it.
 * The functions differ in whether they ask first, raise an event and remember the previous number.
 */
#include "flow/logic/LogicController.h"

#include <fmt/format.h>

#include "engine/TypeName.h"

namespace
{

// Makes a mode of callbacks. A missing one does nothing, and a missing change callback agrees.
class HandlerMode final : public LogicMode
{
public:
    explicit HandlerMode(LogicModeHandlers handlers) : handlers(std::move(handlers)) {}

    void Begin(int prevMode) override
    {
        if (handlers.begin)
            handlers.begin(prevMode);
    }
    void Update() override
    {
        if (handlers.update)
            handlers.update();
    }
    void LateUpdate() override
    {
        if (handlers.lateUpdate)
            handlers.lateUpdate();
    }
    void End(int nextMode) override
    {
        if (handlers.end)
            handlers.end(nextMode);
    }
    bool Change(int nextMode) override { return !handlers.change || handlers.change(nextMode); }
    void Shutdown() override
    {
        if (handlers.shutdown)
            handlers.shutdown();
    }

private:
    const LogicModeHandlers handlers;
};

} // namespace

bool LogicControllerBase::RegisterLogicMode(int mode, std::shared_ptr<LogicMode> modeObject)
{
    if (logicModes.contains(mode))
        return false;
    // The mode isn't in the table yet and gets its number afterwards, so OnRegister can't rely on
    // ModeID.
    modeObject->OnRegister();
    modeObject->modeID = mode;
    logicModes[mode] = std::move(modeObject);
    return true;
}

bool LogicControllerBase::RegisterLogicMode(int mode, LogicModeHandlers handlers)
{
    return RegisterLogicMode(mode, std::make_shared<HandlerMode>(std::move(handlers)));
}

bool LogicControllerBase::ReplaceLogicMode(int mode, std::shared_ptr<LogicMode> modeObject)
{
    const auto found = logicModes.find(mode);
    if (found == logicModes.end())
        return false;
    // If this is the current mode, currentLogicMode still holds the old object, which goes on
    // getting updates and its End after OnDeregister.
    found->second->OnDeregister();
    modeObject->OnRegister();
    modeObject->modeID = mode;
    logicModes[mode] = std::move(modeObject);
    return true;
}

bool LogicControllerBase::ReplaceLogicMode(int mode, LogicModeHandlers handlers)
{
    return ReplaceLogicMode(mode, std::make_shared<HandlerMode>(std::move(handlers)));
}

bool LogicControllerBase::DeRegisterLogicMode(int mode)
{
    const auto found = logicModes.find(mode);
    if (found == logicModes.end())
        return false;
    found->second->OnDeregister();
    logicModes.erase(mode);
    return true;
}

bool LogicControllerBase::SetLogicMode(int newMode)
{
    // AskAndEnd comes last because it ends the current mode: a test after it could refuse a change
    // that has half happened.
    if (newMode == currentMode || !IsKnown(newMode) || !AskAndEnd(newMode))
        return false;
    previousMode = std::exchange(currentMode, newMode);
    // Between End and Begin. From 4 to 5, listeners find 5 in CurrentMode(), but RawLogicMode() is
    // still the mode that has ended.
    RaiseEvent(previousMode);
    BeginMode(newMode, previousMode);
    return true;
}

// Raises no event. To begin mode 4 again, it is asked, gets 4 in both End and Begin, and
// PreviousMode() becomes 4.
bool LogicControllerBase::ChangeLogicMode(int newMode, bool canChangeToSameMode)
{
    if ((newMode == currentMode && !canChangeToSameMode) || !IsKnown(newMode) || !AskAndEnd(newMode))
        return false;
    previousMode = std::exchange(currentMode, newMode);
    BeginMode(newMode, previousMode);
    return true;
}

// Looks into the table without IsKnown, and leaves previousMode alone: with previous 2 and current
// 4, forcing 5 gives End 5 and Begin 4, while PreviousMode() stays 2.
bool LogicControllerBase::ForceLogicMode(int newMode)
{
    if (newMode == currentMode || !logicModes.contains(newMode))
        return false;
    if (const auto mode = currentLogicMode)
        mode->CallEnd(newMode);
    const int oldMode = std::exchange(currentMode, newMode);
    RaiseEvent(oldMode);
    BeginMode(newMode, oldMode);
    return true;
}

bool LogicControllerBase::ForceLogicMode_Alias(int newMode, int aliasPreviousMode)
{
    if (newMode == currentMode || !logicModes.contains(newMode))
        return false;
    if (const auto mode = currentLogicMode)
        mode->CallEnd(newMode);
    currentMode = newMode;
    BeginMode(newMode, aliasPreviousMode);
    return true;
}

bool LogicControllerBase::SetNoMode()
{
    // The current mode is asked about -1 as the next one, and can refuse.
    if (currentMode == -1 || !AskAndEnd(-1))
        return false;
    currentLogicMode = nullptr;
    currentMode = -1;
    return true;
}

void LogicControllerBase::ResetLogicMode()
{
    if (const auto mode = currentLogicMode)
        mode->CallEnd(currentMode);
    RestartLogicMode();
}

void LogicControllerBase::RestartLogicMode()
{
    if (const auto mode = currentLogicMode)
        mode->CallBegin(currentMode);
}

void LogicControllerBase::UpdateController()
{
    if (const auto mode = currentLogicMode)
        mode->Update();
}

void LogicControllerBase::LateUpdateController()
{
    if (const auto mode = currentLogicMode)
        mode->LateUpdate();
}

void LogicControllerBase::Shutdown()
{
    // Goes through a copy, so that a mode may change the table in its Shutdown. End isn't called.
    for (const auto& [mode, object] : Map(logicModes))
        object->Shutdown();
    currentLogicMode = nullptr;
}

LogicMode* LogicControllerBase::RawLogicMode(int mode) const
{
    const auto found = logicModes.find(mode);
    return found == logicModes.end() ? nullptr : found->second.get();
}

std::string LogicControllerBase::ToString() const
{
    return fmt::format("{} : {} : {}", TypeName(typeid(*this)), currentMode, currentLogicMode ? currentLogicMode->ClassName() : "");
}

bool LogicControllerBase::AskAndEnd(int newMode)
{
    const auto mode = currentLogicMode;
    if (mode && !mode->CallCanChange(newMode))
        return false;
    if (mode)
        mode->CallEnd(newMode);
    return true;
}

void LogicControllerBase::BeginMode(int newMode, int prevMode)
{
    // The local pointer keeps the mode alive when its Begin asks for another change, which
    // overwrites currentLogicMode.
    const auto mode = currentLogicMode = logicModes.at(newMode);
    mode->CallBegin(prevMode);
}

void LogicControllerBase::RaiseEvent(int oldMode)
{
    if (raiseEvents)
        LogicModeChangedEvent(*this, oldMode, currentMode).Broadcast();
}

#include "flow/logic/LogicController.described.h"
