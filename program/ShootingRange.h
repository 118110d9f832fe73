// ShootingRange.h: what moves in the sample scene, sample/scenes/Range.json. A good place to see how components are written.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

struct Ray;

/// What the air does to the light.
class Weather : public Component
{
    REFLECTED_OBJECT(Weather)

public:
    Color shade = Color::black; ///< the light where the sun doesn't reach
    Color haze = Color::white;
    float sight = 100; ///< in metres, where the haze hides everything

    void WhenEnabled() override;
};

/// Turns without end.
class Spinner : public Component
{
    REFLECTED_OBJECT(Spinner)

public:
    Vector3 degreesPerSecond;

    void EachFrame() override;
};

/// What a shot can hit.
class Hittable
{
public:
    /// False if it doesn't count.
    virtual bool Hit() = 0;

protected:
    ~Hittable() = default;
};

/// Lies flat, stands up for a while, and falls again: earlier if it is hit.
class PopUpTarget : public Component, public Hittable
{
    REFLECTED_OBJECT(PopUpTarget)

public:
    float secondsDown = 2;
    float secondsUp = 4;

    void WhenStarted() override;
    bool Hit() override;

private:
    Task<> StandUpAndFall();
    void Tip(float degrees);
    void SetAngle(float degrees);

    bool standing = false;
    float angle = 90;
};

/// Rises, and ends at some height or when it is hit.
class Balloon : public Component, public Hittable
{
    REFLECTED_OBJECT(Balloon)

public:
    float height = 12; ///< in metres
    float secondsToRise = 8;

    void WhenStarted() override;
    bool Hit() override;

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

    void WhenStarted() override;

private:
    Task<> Dispense();
};

/// Shoots where the mouse points to, seen from the camera beside it, and keeps the score.
class Marksman : public Component
{
    REFLECTED_OBJECT(Marksman)

public:
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

    /// Hits the first thing along the line, if that is Hittable.
    void Shoot(const Ray& line);
    int GetScore() const { return score; }

private:
    void DrawScore();

    int score = 0;
};
