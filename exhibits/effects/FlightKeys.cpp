/*
 * Polls keys to launch a rocket and to add, refresh or remove a display of scores. Each is held in
 * a Ref, and a new one is made only while that is null.
 */
#include "exhibits/effects/FlightKeys.h"

#include "devtools/DebugZub.h"
#include "devtools/ParticleFlight.h"
#include "devtools/ScoringFuncDisp.h"
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/input/Input.h"

void FlightKeys::EachFrame()
{
    if (Input::WentDown(KeyCode::F) && !flying)
        flying = &World::Instantiate(*rocket, &GetTransform()).RequireComponent<psController2>();
    else if (flying)
        for (const Vector3 place : {GetTransform().GetPosition(), flying->GetEnd()})
            DebugZub::DrawDebugCross(place, {0.4f, 1, 0.5f, 1}, 0.25f);

    const bool isMadeUp = Input::WentDown(KeyCode::C), isReal = Input::WentDown(KeyCode::V);
    if ((isMadeUp || isReal) && !scores)
        scores = &GetSceneObject().AddComponent<ScoringFuncDisp>();
    else if (isMadeUp)
        scores->refresh = true;
    // Not part of the chain above, since V also has to act in the frame that adds the display. C
    // only adds it then.
    if (isReal)
        scores->refresh2 = true;
    if (Input::WentDown(KeyCode::X))
        World::Destroy(scores);
}

#include "exhibits/effects/FlightKeys.described.h"
