// UIShapedBorder.h: a rectangle with round corners around an element.
#pragma once

#include "ui/framework/drawing/UIDrawing.h"
#include "ui/framework/element/UIDecorator.h"

/// Its child stands within the line, which sets the border, and the padding.
class UIShapedBorder final : public UIDecorator
{
    REFLECTED_OBJECT(UIShapedBorder)

public:
    enum class BorderType : std::uint8_t { Outline, Filled };
    enum class ShapeType : std::uint8_t {
        Freeform,        ///< each corner has its own radius
        RoundedRectangle ///< all have the first one
    };

    CALLABLE BorderType GetType() const { return type; }
    CALLABLE void SetType(BorderType value) { Change(type, value, UIProperty::Type); }
    CALLABLE ShapeType GetShape() const { return shape; }
    CALLABLE void SetShape(ShapeType value) { Change(shape, value, UIProperty::Shape); }
    CALLABLE Color GetColour() const { return colour; }
    CALLABLE void SetColour(Color value) { Change(colour, value, UIProperty::Colour); }
    /// Of the upper left, upper right, lower right and lower left corner, in layout units.
    CALLABLE Vector4 GetRadius() const { return radius; }
    CALLABLE void SetRadius(Vector4 value) { Change(radius, value, UIProperty::Radius); }
    /// In layout units.
    CALLABLE float GetLineWeight() const { return lineWeight; }
    CALLABLE void SetLineWeight(float value) { Change(lineWeight, value, UIProperty::LineWeight); }
    CALLABLE bool GetCastShadows() const { return castShadows; }
    CALLABLE void SetCastShadows(bool value) { Change(castShadows, value, UIProperty::CastShadows); }
    CALLABLE bool GetReceiveShadows() const { return receiveShadows; }
    CALLABLE void SetReceiveShadows(bool value) { Change(receiveShadows, value, UIProperty::ReceiveShadows); }

    void ForceCleanup() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

protected:
    Size MeasureOverride(Size available) override { return MeasureWithFrame(available); }
    Size ArrangeOverride(Size size) override { return ArrangeWithinFrame(size); }
    bool HasMesh() const override { return true; }
    void BuildMesh(UIClipper::ClipStatus status) override;

    BorderType type = BorderType::Outline;
    ShapeType shape = ShapeType::Freeform;
    bool castShadows = false;
    bool receiveShadows = false;
    float lineWeight = 5;
    Color colour = Color::white;
    Vector4 radius;

private:
    /// Brings radii and border in line with shape and line.
    void UpdateShape();

    static const UIPropertyHandlers<UIShapedBorder> propertyHandlers;

    UIDrawing drawing{*this};
};
