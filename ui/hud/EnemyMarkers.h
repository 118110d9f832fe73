// EnemyMarkers.h: the markers of a mission's enemies.
#pragma once

#include <vector>

#include "engine/Math.h"
#include "engine/Ref.h"

class AIBrain;
class EnemyHUD;
class Transform;

/// They are used again until the mission ends.
class EnemyMarkers
{
public:
    /// Nothing if he has one.
    void Attach(AIBrain& brain, Transform& at, Vector3 offset);
    void Detach(AIBrain& brain);
    /// All of them, and those that come.
    void Show(bool show);
    void Release();

private:
    EnemyHUD* Find(const AIBrain* owner);

    std::vector<Ref<EnemyHUD>> markers;
    bool areShown = true;
};
