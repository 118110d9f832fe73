// Marksman.h: the player of the shooting range.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"
#include "ui/render/text/UITextBlock.h"

/// Shoots where the mouse points to, seen from the camera beside it, and keeps the score. Without one it lets the player's figure do what
/// his keys say, as long as there is no HUD.
class Marksman : public Component
{
    REFLECTED_OBJECT(Marksman)

public:
    Ref<UITextBlock> scoreText;
    Ref<SceneObject> splinters; ///< a template: see ThrowSplinters

    void EachFrame() override;

    /// Hits the first thing along the line that the camera shows, if that is Hittable, or a figure of a mission.
    void Shoot(const Ray& line);
    int GetScore() const { return score; }

private:
    /// False if a wall or nothing at all stands first in the line.
    bool ShootFigure(const Ray& line);
    /// What a hit earns, with what the player takes along.
    int CountPoints();
    static void ShowPoints(int points, Vector3 place);

    int score = 0;
    std::int32_t cardsVersion = 0; ///< of the cards by which his loadout is in force
};
