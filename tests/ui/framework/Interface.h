// Interface.h: a world with an interface, for tests and benchmarks.
#pragma once

#include "engine/World.h"
#include "engine/graphics/Screen.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

/// Begins a world with a UIManager and a root without a camera, on a screen of that size.
struct Interface {
    explicit Interface(int width = 1280, int height = 720)
    {
        World::Reset();
        Screen::width = width;
        Screen::height = height;
        UIManager::Create();
        root = &UIElement::Create<UIRoot>();
    }
    ~Interface()
    {
        Screen::width = 1280;
        Screen::height = 720;
    }

    UIRoot* root;
};
