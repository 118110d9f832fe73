// LastShotFreeze.h: lets time come to a stand behind the kill camera, so that the player sees the last hit beside the mission's result.
#pragma once

/// Changes the speed of the whole game.
class LastShotFreeze
{
public:
    /// In each frame in which the mission is over and the camera shows, with the seconds to the impact. A victim that transforms first does
    /// so at the usual speed. Whether time comes to a stand by now.
    bool Update(float timeToImpact, bool isTransforming);
    /// Time runs again. Nothing if it never stood still.
    void End();

private:
    enum class State { Flight, Transforming, Frozen, Over };

    State state = State::Flight;
    float secondsToTransform = 0;
};
