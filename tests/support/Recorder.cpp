/*
 * Appends the calls of every recorder to one shared text, which TakeCalls empties, and runs a
 * test's function within the call it chose.
 */
#include "tests/support/Recorder.h"

std::string Recorder::TakeCalls()
{
    return std::exchange(*calls, {});
}

void Recorder::During(std::string call, std::function<void()> function)
{
    duringCall = std::move(call);
    during = std::move(function);
}

void Recorder::Record(std::string_view call)
{
    *calls += fmt::format("{}{}:{}", calls->empty() ? "" : " ", label.empty() ? GetName() : label, call);
    // The call is written first, so whatever the function sets off comes after it in the text.
    if (call == duringCall)
        during();
}

#include "tests/support/Recorder.described.h"
