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

    /// Switches off all components, the singletons last and those made first at the very end.
    void WhenQuitting() override;

private:
    Task<> QuitAfterDrawing();

    static inline Global<bool> isQuitting = false;
};
