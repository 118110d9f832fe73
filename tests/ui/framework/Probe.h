// Probe.h: an element for tests, with content of a given size, that tells what happens to it.
#pragma once

#include "engine/graphics/Screen.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

/// A world with a UIManager and a root without a camera, on a screen of that size.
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

class Probe final : public UIElement
{
    REFLECTED_OBJECT(Probe)

public:
    Size content; ///< in scaled units

    TRANSIENT int measured = 0;
    TRANSIENT int arranged = 0;
    TRANSIENT int rendered = 0;
    TRANSIENT int built = 0; ///< how often its mesh was

protected:
    Size MeasureOverride(Size /*available*/) override { return ++measured, content; }
    Size ArrangeOverride(Size size) override { return ++arranged, size; }
    void RenderOverride() override { ++rendered; }
    bool HasMesh() const override { return true; }
    void BuildMesh(UIClipper::ClipStatus /*status*/) override { ++built; }
};
