// The last mode of the menus before the game boots again: it ends all that goes on in them.
#include "core/EventManager.h"
#include "core/SceneManager.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/transitions/TransitionManager.h"

namespace
{

/// The menus end all the same, so those that run for too long are stopped.
Task<> WaitForRoutines(Ref<CoroutineManager> routines)
{
    const double start = Time::unscaledTime;
    for (const int limit : {10, MenuController::exitPatience}) {
        while (routines->RunningCoroutines() > 0 && Time::unscaledTime < start + limit)
            co_await NextFrame{};
        if (routines->RunningCoroutines() == 0)
            co_return;
        Log::Error(fmt::format("[ERR] Waiting for resources to finish ({})s.", limit));
        routines->TraceRunningCoroutines();
    }
    routines->StopRoutines();
}

Task<> EndMenus()
{
    for (const char* sound :
         {"Music/Menu", "Music/Mission_GetReady", "Music/Mission_Complete", "Music/Mission_Fail", "Amb/Island", "Amb/Rain"})
        Sound::Stop(sound);
    const ControlEventBlock noControlEvents;
    const Ref<MenuController> menus = MenuController::Instance();
    co_await WaitForRoutines(&menus->GetCoroutineManager());
    co_await WaitForRoutines(&GameSessionController::Instance()->GetCoroutineManager()); // A screen may have begun to load a mission.
    TransitionManager::StartTransitionOutAndHold(TransitionManager::Type::fade);
    while (!TransitionManager::TransitionComplete())
        co_await NextFrame{};
    if (const auto session = GameSessionController::ReleaseSession(true))
        co_await session;
    Zub::SceneManager::FlushPartitions();
    menus->Shutdown();
    EventManager::BroadcastEvent("OnFrontEndExit", menus);
}

/// Belongs to no object, as the menus are released once they are inactive.
Task<> Leave()
{
    const Ref<MenuController> menus = MenuController::Instance();
    try {
        co_await EndMenus();
    } catch (const std::exception&) {
        Log::Exception("The end of the menus"); // The game boots again all the same.
    }
    if (!menus)
        co_return; // Somebody was quicker, and the next ones may be there.
    GameFlowController::ShowDefaultCamera(true);
    MenuController::Activate(false);
}

class MenuMode_Exit final : public MenuMode
{
public:
    void Begin(int prevMode) override
    {
        MenuController::Instance()->DisableGenericTransition();
        if (prevMode != static_cast<int>(MenuModes::exit))
            World::StartTask(Leave());
    }
};

const MenuModeRegistration<MenuMode_Exit> registration(MenuModes::exit);

} // namespace
