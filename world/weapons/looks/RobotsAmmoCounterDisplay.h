// RobotsAmmoCounterDisplay.h: the digits on a weapon that show how many rounds are left.
#pragma once

#include <vector>

#include "engine/Component.h"

class Renderer;
class WeaponController;

/// A weapon can have two: one on its body, and one that shows in its place while the player looks through the scope.
class RobotsAmmoCounterDisplay final : public Component
{
    REFLECTED_OBJECT(RobotsAmmoCounterDisplay)

public:
    // Below the first two lie the digits 0 to 9 and a sign for no number, below the last a lamp for many rounds and one for few.
    Ref<SceneObject> units;
    Ref<SceneObject> tens;
    Ref<SceneObject> warning;
    bool scoped = false; ///< it belongs to the scope

    void WhenEnabled() override;
    void EachFrame() override;

private:
    using Renderers = std::vector<Ref<Renderer>>;

    static Renderers Collect(const SceneObject* object);
    static void ShowOnly(const Renderers& renderers, int shown);
    void FindController();
    void CountOn();
    void ShowCount();

    Renderers unitsRend;
    Renderers tensRend;
    Renderers warningRend;
    Ref<Renderer> host; ///< what it lies on: it shows only with that
    Ref<WeaponController> controller;
    int actualAmmo = 0;
    int maxAmmo = 99; ///< 0 for a weapon without a clip
    int displayAmmo = 0;
    int warningLevel = 0;
    float timeSinceUpdate = 0; ///< in seconds
};
