/*
 * Notes when and from where a mode began, and what it was asked for.
 */
#include "flow/logic/LogicMode.h"

#include "engine/Time.h"
#include "engine/TypeName.h"

float LogicMode::ModeTimeElapsed() const
{
    return static_cast<float>(Time::RealtimeSinceStart() - modeStartTime);
}

std::string LogicMode::ClassName() const
{
    return TypeName(typeid(*this));
}

void LogicMode::CallBegin(int prevMode)
{
    previousModeID = prevMode;
    // Set before DoBegin, so that Begin can already ask for the elapsed time.
    modeStartTime = Time::RealtimeSinceStart();
    DoBegin(prevMode);
}

bool LogicMode::CallCanChange(int nextMode)
{
    nextModeID = nextMode;
    return Change(nextMode);
}
