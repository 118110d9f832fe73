/*
 * Three separate components that act anew in each frame. The first two look up the element every
 * time and do nothing without one; the third corrects the depth of its own transform.
 */
#include "ui/framework/motion/UIMotions.h"

#include "core/Rand.h"
#include "engine/Time.h"
#include "ui/framework/element/UIElement.h"

void UIRotate3D::EachFrame()
{
    time += Time::delta;
    auto* element = GetSceneObject().GetComponent<UIElement>();
    if (!element)
        return;
    if (spinType == SpinType::PingPong)
        element->SetRotation({ampX * std::sin(speedX * time), ampY * std::sin(speedY * time), ampZ * std::sin(speedZ * time)});
    else if (spinType == SpinType::Continuous)
        element->SetRotation(Vector3{ampX * speedX, ampY * speedY, ampZ * speedZ} * time);
}

void UIRandomOffset::EachFrame()
{
    auto* element = GetSceneObject().GetComponent<UIElement>();
    if (!element)
        return;
    const float x = Rand::RandomFloat(randomMinX, randomMaxX);
    const float y = Rand::RandomFloat(randomMinY, randomMaxY);
    element->SetOffset(Vector2{x, y} * randomMul);
}

void UI3DUniformScaler::EachFrame()
{
    const Vector3 world = GetTransform().GetWorldScale();
    // A depth of 0 can't be divided by, and one already near the width needs no write.
    if (world.z == 0 || IsNear(world.x, world.z))
        return;
    Vector3 scale = GetTransform().GetLocalScale();
    // A world scale of 2 across and 4 deep halves the local depth.
    scale.z *= world.x / world.z;
    GetTransform().SetLocalScale(scale);
}

#include "ui/framework/motion/UIMotions.described.h"
