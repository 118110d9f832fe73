// FoldoutPages.h: pages that tests put into the social fold-out.
#pragma once

#include "core/EnumHelper.h"
#include "core/Helper.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "ui/framework/element/UIElement.h"
#include "ui/widgets/pages/XUIPanelPageBase.h"

/// In place of what a feature has there. The screen must be open.
template<class Page>
Page& SetFoldoutPage(SocialPage page)
{
    const MenuOverlay_SocialFoldout& foldout = *MenuOverlay_SocialFoldout::GetInstance();
    SceneObject& object = *Helper::FindInChildren(&foldout.uiElementPages->GetSceneObject(), EnumHelper::EnumName(page));
    if (auto* old = object.GetComponent<XUIPanelPageBase>())
        World::DestroyImmediate(old);
    const std::span<Transform* const> children = object.GetTransform().GetChildren();
    for (Transform* child : std::vector(children.begin(), children.end()))
        World::DestroyImmediate(&child->GetSceneObject());
    return object.AddComponent<Page>();
}
