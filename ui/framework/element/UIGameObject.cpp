#include "ui/framework/element/UIGameObject.h"

#include "ui/framework/root/UIManager.h"

void UIGameObject::RenderOverride()
{
    UIDecorator::RenderOverride();
    if (!ReadFlag(CoreFlags::RenderDirty))
        return;
    const Vector2 scale = GetScale() * UIManager::GetDefinitionScalar();
    GetTransform().SetLocalScale({scale.x, scale.y, scale.x});
}

#include "ui/framework/element/UIGameObject.described.h"
