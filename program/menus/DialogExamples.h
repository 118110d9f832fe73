// DialogExamples.h: a menu beside an element, whose options show the small dialogs.
#pragma once

#include "engine/Callback.h"

class UIElement;

/// One of them lets the player change his name. Then the callback is called.
void ShowDialogExamples(UIElement& element, const Callback<void()>& onProfileRenamed);
