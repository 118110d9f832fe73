// Marksman.h: the player of the shooting range.
#pragma once

#include "engine/Component.h"

struct Ray;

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
