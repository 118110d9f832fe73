// Balloons.h: balloons that rise, and where they come from.
#pragma once

#include "engine/Component.h"
#include "exhibits/range/Hittable.h"

/// Rises, and ends at some height or when it is hit.
class Balloon : public Component, public Hittable
{
    REFLECTED_OBJECT(Balloon)

public:
    float height = 12; ///< in metres
    float secondsToRise = 8;

    void WhenStarted() override;
    bool Hit(const Ray& line) override;

private:
    void End();
};

/// Makes copies of its templates where it stands, one after the other.
class Dispenser : public Component
{
    REFLECTED_OBJECT(Dispenser)

public:
    std::vector<Ref<SceneObject>> originals;
    float secondsBetween = 1.5f;

    /// How much of the time to the next one has passed, from 0 to 1.
    float GetProgress() const;

    void WhenStarted() override;

private:
    Task<> Dispense();

    double lastTime = 0; ///< when it made the last one
};

/// Fills the image beside it until the next balloon rises.
class BalloonClock final : public Component
{
    REFLECTED_OBJECT(BalloonClock)

public:
    void EachFrame() override;
};
