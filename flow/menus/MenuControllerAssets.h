// MenuControllerAssets.h: the templates, textures and colours that all screens share.
#pragma once

#include "core/Singletons.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIColourContainers.h"

/// In a template of its own, which stays loaded.
class MenuControllerAssets final : public MonoSingleton<MenuControllerAssets>
{
    REFLECTED_OBJECT(MenuControllerAssets)

public:
    UIPrefabContainer uiPrefabs;
    UITextureContainer uiTextures;
    UIColourContainer uiColours;
};
