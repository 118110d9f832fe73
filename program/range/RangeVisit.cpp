#include "program/range/RangeVisit.h"

#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "player/ServerDialog.h"
#include "ui/text/TextManager.h"

namespace
{

/// While the player is in a level. It has no screen of its own.
class MenuMode_Range final : public MenuMode
{
public:
    void Begin(int prevMode) override
    {
        DoInitTransitions();
        MenuMode::Begin(prevMode);
        MenuController::Instance()->PushBackButtonDelegate(Bind(&MenuMode_Range::Pause));
    }
    void End(int nextMode) override
    {
        MenuController::Instance()->PopBackButtonDelegate(Bind(&MenuMode_Range::Pause));
        MenuMode::End(nextMode);
    }

    /// The next visit begins anew.
    Task<> ProcessExit_Async() override
    {
        const auto session = GameSessionController::ActiveSession();
        GameSessionController::ReleaseSession(true);
        if (session)
            co_await session;
    }

private:
    static void Pause() { World::StartTask(AskToGoOn()); }

    static Task<> AskToGoOn()
    {
        PauseManager::PauseGame(true, false);
        const int answer = co_await AskPlayer(TextManager::Msg("TX_RANGE_Title"), TextManager::Msg("TX_RANGE_Pause"),
                                              {TextManager::Msg("TX_RANGE_GoOn"), TextManager::Msg("TX_RANGE_Leave")});
        PauseManager::PauseGame(false, false);
        if (answer == 0 || MenuController::GetMode() != MenuModes::inGame) // There may have been a restart meanwhile.
            co_return;
        GameSessionController::SetNextSession(MenuController::CreateUISession("Mission UI"));
        MenuController::TransitionToMode(MenuModes::map);
    }
};

const MenuModeRegistration<MenuMode_Range> inGame(MenuModes::inGame);

} // namespace

void VisitRange()
{
    GameSessionController::SetNextSession(std::make_shared<GameSession>("Range"));
    MenuController::TransitionToMode(MenuModes::inGame);
}
