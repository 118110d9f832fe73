// StepPrompt.h: what a step of the lessons shows on a screen.
#pragma once

#include <optional>
#include <string_view>

#include "core/MenuModes.h"
#include "frontend/tutorial/TutorialPrompt.h"

class TutorialManager;

/// Of the step that goes on, while the screen, or the dialog in front of it, is in that state. Nothing if it has nothing to say there, and
/// nothing to point at.
std::optional<TutorialPrompt> MakeStepPrompt(const TutorialManager& lessons, std::string_view state, MenuModes screen);
