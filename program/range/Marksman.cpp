/*
 * Turns a mouse click into a ray through the camera, finds the nearest enabled renderer whose
 * bounds it meets, and tells the Hittable there. The answer goes into the score, which is drawn as
 * an overlay for as long as the component is enabled.
 */
#include "program/range/Marksman.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "program/range/Hittable.h"
#include "server/ProfileManager.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

void Marksman::WhenEnabled()
{
    Overlay::drawing->Add(Bind<&Marksman::DrawScore>(this));
}

void Marksman::WhenDisabled()
{
    // Must bind the same method and object as WhenEnabled, or the overlay would go on calling a
    // disabled component.
    Overlay::drawing->Remove(Bind<&Marksman::DrawScore>(this));
}

void Marksman::EachFrame()
{
    if (Input::WentDown(KeyCode::Mouse0)) {
        const Vector2 pointer = Input::GetMousePosition();
        Shoot(GetSceneObject().RequireComponent<Camera>().ScreenToRay(pointer));
    }
}

void Marksman::Shoot(const Ray& line)
{
    Renderer* first = nullptr;
    // Starts at the largest float, so that the first hit counts. The bounds decide, not the exact
    // shape, and whatever is nearest stops the shot, even if it isn't Hittable.
    float distance = std::numeric_limits<float>::max();
    for (Renderer* renderer : Renderer::GetEnabled()) {
        const std::optional<float> hit = renderer->GetBounds().Intersect(line);
        if (hit && *hit < distance) {
            distance = *hit;
            first = renderer;
        }
    }
    if (Hittable* target = first ? first->GetSceneObject().GetComponentInParent<Hittable>() : nullptr)
        score += target->Hit();
}

void Marksman::DrawScore()
{
    // The lines scale with the screen: at a height of 1080 the size is 54, and the second line
    // begins at 2.5 * 54 = 135.
    const int size = Screen::height / 20;
    Overlay::Text(TextManager::Msg("TX_RANGE_Score", {{"<SCORE>", FormatNumber(score)}}), {float(size), float(size)}, {.size = size});
    if (!ProfileManager::ProfileValid())
        return;
    const ProfileManager& player = *ProfileManager::Instance();
    const std::string line = TextManager::Msg("TX_RANGE_Player", {{"<NAME>", player.GetPlayerName()},
                                                                  {"<CASH>", FormatNumber(player.Cash())},
                                                                  {"<COUNT>", FormatNumber(player.Commodity("commoditySlowMo"))}});
    Overlay::Text(line, {float(size), 2.5f * size}, {.size = size});
}

#include "program/range/Marksman.described.h"
