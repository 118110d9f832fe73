#include "ui/framework/element/UIBinding.h"

#include "ui/framework/root/UIRoot.h"

void UIBinding::WhenCreated()
{
    if (GetSceneObject().GetComponent<UIElement>())
        root = GetSceneObject().GetComponentInParent<UIRoot>(true);
    if (root)
        root->RegisterBinding(*this);
}

void UIBinding::WhenDestroyed()
{
    if (root)
        root->DeregisterBinding(*this);
}

#include "ui/framework/element/UIBinding.described.h"
