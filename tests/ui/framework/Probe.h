// Probe.h: an element for tests, with content of a given size, that tells what happens to it.
#pragma once

#include "tests/ui/framework/Interface.h"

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
