// ScreenColours.h: gives a screen the colours of a scheme.
#pragma once

#include "engine/Component.h"
#include "engine/Task.h"

/// Stands beside the UIRoot. The screen keeps the colours of its template until the scheme is there, and if there is none.
class ScreenColours final : public Component
{
    REFLECTED_OBJECT(ScreenColours)

public:
    std::string scheme;

    void WhenStarted() override { StartRoutine(Apply()); }

private:
    Task<> Apply();
};
