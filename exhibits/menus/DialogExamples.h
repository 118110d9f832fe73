// DialogExamples.h: a menu beside an element, whose options show the small dialogs.
#pragma once

class UIElement;

void ShowDialogExamples(UIElement& element);
