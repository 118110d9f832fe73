/*
 * Drives three small components. The arrow turns changes of its parent's heading into a side and
 * an opacity, the border follows a value written from outside, and the last one measures the view
 * of a camera once, as it starts.
 */
#include "ui/hud/HUD_Arrow.h"

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "ui/render/UIBorder.h"

namespace
{

const PropertyId tintColor = "_TintColor";

} // namespace

float HUD_Arrow::GetHeading() const
{
    const Transform* parent = GetTransform().GetParent();
    return parent ? parent->GetLocalRotation().GetEuler().y : 0;
}

void HUD_Arrow::WhenStarted()
{
    oldHeading = GetHeading();
    tint = GetSceneObject().RequireComponent<Renderer>().GetMaterial()->GetColor(tintColor);
}

void HUD_Arrow::EachFrame()
{
    constexpr int steps = 10;
    constexpr float size = 1.75f;

    const float heading = GetHeading(), turn = DeltaAngle(std::exchange(oldHeading, heading), heading);
    if (turn != 0)
        direction = turn < 0 ? 1 : -1;
    // From 10, a turn the other way needs 10 frames down to 0 and 10 more to -10. The opacity is
    // |step| / 10 of the tint's, so at 5 it is half.
    step = std::clamp(step + direction, -steps, steps);
    // At 0 the arrow is fully transparent, so the side can change there unseen.
    if (step != 0)
        GetTransform().SetLocalScale({step < 0 ? -size : size, size, size});
    Color colour = tint;
    colour.a *= float(std::abs(step)) / steps;
    GetSceneObject().RequireComponent<Renderer>().ownValues.SetColor(tintColor, colour);
}

void HUD_FadeBorder::EachFrame()
{
    // lerpCol.a keeps the last opacity, so the border is only touched when it changes.
    if (std::exchange(lerpCol.a, lerpVal) != lerpVal)
        GetSceneObject().RequireComponent<UIBorder>().SetColour(lerpCol);
}

void HUD_ScaleToScreen::WhenStarted()
{
    const SceneObject* object = World::FindSceneObject("3DHUDCamera");
    const Camera* camera = object ? object->GetComponent<Camera>() : nullptr;
    if (!camera)
        return;
    const float depth = (camera->farClip + camera->nearClip) / 2;
    const Vector3 size = camera->ScreenToWorld({float(Screen::width), 0, depth}) - camera->ScreenToWorld({0, float(Screen::height), depth});
    GetTransform().SetLocalScale({size.x, size.y, 1});
}

#include "ui/hud/HUD_Arrow.described.h"
