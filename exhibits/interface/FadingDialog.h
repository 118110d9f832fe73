// FadingDialog.h: a dialog that fades in over what it covers, and out again.
#pragma once

#include "engine/Component.h"

class UIFader;
class UIScaler;

/// Stands on the object of the dialog, which is active only while something of it shows. A UIFader and a UIScaler in it do the work.
class FadingDialog final : public Component
{
    REFLECTED_OBJECT(FadingDialog)

public:
    float seconds = 0.25f;

    void Show(bool shows);

private:
    void End();
};
