// ZubApplication.h: ends the program in order.
#pragma once

#include "core/Singletons.h"

class ZubApplication : public MonoSingletonAuto<ZubApplication>
{
    REFLECTED_OBJECT(ZubApplication)

public:
    static bool IsQuitting() { return isQuitting; }

    static void Quit();
    /// After the frame was drawn.
    static void QuitEndOfFrame();

    void WhenCreated() override;
    void WhenQuitting() override;

private:
    /// All components, the singletons last and those made first at the very end. They have saved what they wanted to by then.
    void SwitchOff();
    Task<> QuitAfterDrawing();

    static inline Global<bool> isQuitting = false;
};
