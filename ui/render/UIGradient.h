// UIGradient.h: an element that fills its space with changing colours.
#pragma once

#include "engine/Gradient.h"
#include "ui/framework/drawing/UIDrawing.h"
#include "ui/framework/element/UIElement.h"

/// The colours are those at the corners of a grid, and run into each other between them: more lines show more of what a gradient has.
class UIGradient final : public UIElement
{
    REFLECTED_OBJECT(UIGradient)

public:
    enum class GradientModeType {
        Single, ///< gradient1, from above downwards
        Dual    ///< and added to it gradient2, from left to right
    };

    CALLABLE GradientModeType GetGradientMode() const { return gradientMode; }
    CALLABLE void SetGradientMode(GradientModeType value) { Change(gradientMode, value, UIProperty::GradientMode); }
    CALLABLE const Gradient& GetGradient1() const { return gradient1; }
    CALLABLE void SetGradient1(const Gradient& value) { Change(gradient1, value, UIProperty::Gradient1); }
    CALLABLE const Gradient& GetGradient2() const { return gradient2; }
    CALLABLE void SetGradient2(const Gradient& value) { Change(gradient2, value, UIProperty::Gradient2); }
    /// Gradients of another tint have another material.
    CALLABLE Color GetTintColour() const { return tintColour; }
    CALLABLE void SetTintColour(Color value) { Change(tintColour, value, UIProperty::TintColour); }
    /// In degrees, clockwise.
    CALLABLE float GetOrientation() const { return orientation; }
    CALLABLE void SetOrientation(float value) { Change(orientation, value, UIProperty::Orientation); }
    /// The grid has a line for each key of the gradients, evenly spaced. Each subdivision about doubles what comes on top of that.
    CALLABLE int GetSubdivisions() const { return subdivisions; }
    CALLABLE void SetSubdivisions(int value) { Change(subdivisions, value, UIProperty::Subdivisions); }
    /// Below 0 it shares its material with nobody.
    CALLABLE int GetBatchingGroup() const { return batchingGroup; }
    CALLABLE void SetBatchingGroup(int value) { Change(batchingGroup, value, UIProperty::BatchingGroup); }

    void ForceCleanup() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

protected:
    /// It fills what it's given.
    Size MeasureOverride(Size /*available*/) override { return {1, 1}; }
    bool HasMesh() const override { return true; }
    void BuildMesh(UIClipper::ClipStatus status) override;

    GradientModeType gradientMode = GradientModeType::Single;
    Gradient gradient1;
    Gradient gradient2;
    Color tintColour = Color::white;
    float orientation = 0;
    std::int32_t subdivisions = 0;
    std::int32_t batchingGroup = 0;

private:
    int CountLines() const;
    /// At half strength, where (0, 0) is the upper left corner and (1, 1) the lower right one.
    Color Evaluate(Vector2 place) const;
    void ShowMaterial();

    static const UIPropertyHandlers<UIGradient> propertyHandlers;

    UIDrawing drawing{*this};
};
