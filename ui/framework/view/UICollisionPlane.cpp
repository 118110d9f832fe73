#include "ui/framework/view/UICollisionPlane.h"

#include "ui/framework/element/UIElement.h"

void UICollisionPlane::SetCenter(Vector3 value)
{
    center = value;
}

#include "ui/framework/view/UICollisionPlane.described.h"
