/*
 * Loads a scheme by its name and applies it to the UIRoot beside it, if there is one.
 */
#include "exhibits/interface/ScreenColours.h"

#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIColourScheme.h"

Task<> ScreenColours::Apply()
{
    if (const auto loaded = co_await UIColourSchemeManager::Load(scheme))
        loaded->Apply(GetSceneObject().RequireComponent<UIRoot>());
}

#include "exhibits/interface/ScreenColours.described.h"
