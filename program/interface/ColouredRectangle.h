// ColouredRectangle.h: an element that can be seen.
#pragma once

#include "ui/framework/element/UIDecorator.h"

class Mesh;

/// Fills its space with a colour, behind the element that it holds.
class ColouredRectangle final : public UIDecorator
{
    REFLECTED_OBJECT(ColouredRectangle)

public:
    Color GetColour() const { return colour; }
    void SetColour(Color value);

protected:
    bool HasMesh() const override { return true; }
    void BuildMesh(UIClipper::ClipStatus status) override;

    Color colour = Color::white;

private:
    TRANSIENT Ref<Mesh> mesh;
};
