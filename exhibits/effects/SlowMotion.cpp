/*
 * Sets the time scale of one context in each frame, and 1 again once S is up.
 */
#include "exhibits/effects/SlowMotion.h"

#include "engine/input/Input.h"
#include "timeline/GameTimeManager.h"

void SlowMotion::EachFrame()
{
    GameTimeManager::Instance()->SetTimeScale(GameTimeManager::slowMoPowerTimeContextID, Input::IsHeld(KeyCode::S) ? speed : 1);
}

#include "exhibits/effects/SlowMotion.described.h"
