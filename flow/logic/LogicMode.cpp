#include "flow/logic/LogicMode.h"

#include <cxxabi.h>
#include <typeinfo>

#include "engine/Time.h"

float LogicMode::ModeTimeElapsed() const
{
    return static_cast<float>(Time::RealtimeSinceStart() - modeStartTime);
}

std::string LogicMode::ClassName() const
{
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr),
                                                           &std::free);
    return name ? name.get() : typeid(*this).name();
}

void LogicMode::CallBegin(int prevMode)
{
    previousModeID = prevMode;
    modeStartTime = Time::RealtimeSinceStart();
    DoBegin(prevMode);
}

bool LogicMode::CallCanChange(int nextMode)
{
    nextModeID = nextMode;
    return Change(nextMode);
}
