/*
 * Starts the range as a game session and, while it runs, takes the back button for itself until
 * the component is disabled. A press starts a routine that pauses the game, waits for the player's
 * answer, and then either lets him go on or sends him to the map.
 */
#include "exhibits/range/RangeVisit.h"

#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "player/ServerDialog.h"
#include "ui/text/TextManager.h"

void RangeExit::EachFrame()
{
    // The menus may reach this mode later than the component starts, so each frame looks again
    // until the delegate can be put on, once.
    if (isListening || !MenuController::NullableInstance() || MenuController::GetMode() != MenuModes::inGame)
        return;
    isListening = true;
    MenuController::Instance()->PushBackButtonDelegate(Bind<&RangeExit::Ask>(this));
}

void RangeExit::WhenDisabled()
{
    // The flag is cleared even if the menus are gone already, and a delegate that was never put on
    // is not taken off.
    if (std::exchange(isListening, false) && MenuController::NullableInstance())
        MenuController::Instance()->PopBackButtonDelegate(Bind<&RangeExit::Ask>(this));
}

void RangeExit::Ask()
{
    StartRoutine(AskToGoOn());
}

Task<> RangeExit::AskToGoOn()
{
    PauseManager::PauseGame(true, false);
    const int answer = co_await AskPlayer(TextManager::Msg("TX_RANGE_Title"), TextManager::Msg("TX_RANGE_Pause"),
                                          {TextManager::Msg("TX_RANGE_GoOn"), TextManager::Msg("TX_RANGE_Leave")});
    PauseManager::PauseGame(false, false);
    // Answer 0 is the first button, which goes on. The mode may also have changed while the dialog
    // was open.
    if (answer == 0 || MenuController::GetMode() != MenuModes::inGame)
        co_return;
    GameSessionController::SetNextSession(MenuController::CreateUISession("Mission UI"));
    MenuController::TransitionToMode(MenuModes::map);
}

void VisitRange()
{
    GameSessionController::SetNextSession(std::make_shared<GameSession>("Range"));
    MenuController::TransitionToMode(MenuModes::inGame);
}

#include "exhibits/range/RangeVisit.described.h"
