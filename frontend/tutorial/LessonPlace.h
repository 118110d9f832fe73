// LessonPlace.h: where the player is, as the lessons see it.
#pragma once

#include <string_view>

#include "core/MenuModes.h"

/// The result of a mission counts as a screen of its own.
MenuModes GetLessonScreen();
/// In which state the dialog is that stands in front, or else the screen. Empty if lessons show nothing there.
std::string_view GetLessonState();
