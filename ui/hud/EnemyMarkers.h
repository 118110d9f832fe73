// EnemyMarkers.h: the markers of a mission's enemies.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/Ref.h"

class AIBrain;
class Camera;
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
    /// His name, as another camera sees him. Null for the player's. To be called in each frame.
    void ShowName(const AIBrain& brain, std::string_view name, Camera* camera);

private:
    EnemyHUD* Find(const AIBrain* owner);

    std::vector<Ref<EnemyHUD>> markers;
    bool areShown = true;
};
