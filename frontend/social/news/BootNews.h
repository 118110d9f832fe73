// BootNews.h: after a boot the news open by themselves on the map, if there are some that the player hasn't read. If
// the game has begun with daily rewards, they wait until he comes back there. What he has won in events is told there, too.
#pragma once

#include "core/IGameFlow.h"
#include "core/MenuModes.h"
#include "core/Singletons.h"

class BootNews final : public MonoSingletonAuto<BootNews>, public IGameFlow
{
    REFLECTED_OBJECT(BootNews)

public:
    /// False for tests that want to touch the map at once.
    static inline Global<bool> isEnabled = true;

    void OnCreate() override;
    Task<> OnBootStart(int bootCount) override;

private:
    void OnScreenBegan(MenuModes mode);
    static Task<> Offer();

    bool isFirstScreen = true;
    bool isPostponed = false;
};
