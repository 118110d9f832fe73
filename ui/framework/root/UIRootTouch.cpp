// How touches reach the elements of a root.

#include "ui/framework/root/UIRoot.h"

void UIRoot::ProcessInputs() {}

void UIRoot::LetGoOfTouches()
{
    inputControl = nullptr;
}
