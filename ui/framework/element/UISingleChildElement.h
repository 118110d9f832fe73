// UISingleChildElement.h: what elements with exactly one child have in common.
#pragma once

#include "ui/framework/element/UIElement.h"

/// The child gets all of its space.
class UISingleChildElement : public UIElement
{
    REFLECTED_OBJECT(UISingleChildElement)

public:
    CALLABLE UIElement* GetChild() const { return child[0]; }
    /// Raises nothing, and moves no object: see AddChild.
    CALLABLE void SetChild(UIElement* element);

    bool GetClipContents() const override { return clipContents; }
    void SetClipContents(bool value) override { Change(clipContents, value, UIProperty::ClipContents); }
    UIClipper::ClipMethod GetClipMethod() const override { return clipMethod; }
    void SetClipMethod(UIClipper::ClipMethod value) override { Change(clipMethod, value, UIProperty::ClipMethod); }

    std::span<const Ref<UIElement>> GetChildren() const override { return child; }
    /// The object of the child that was there is destroyed.
    void AddChild(UIElement* newChild) override;

protected:
    explicit UISingleChildElement(bool clipContents = false) : clipContents(clipContents) {}

    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;
    void RenderOverride() override;
    void Unlist(UIElement& oldChild) override;
    /// Keeps the child while it is one. Otherwise the first takes its place.
    void RefreshChildren() override { RefreshChild(false); }
    void RefreshChild(bool includeInactive);

    bool clipContents;
    UIClipper::ClipMethod clipMethod = UIClipper::ClipMethod::Simple;
    std::array<Ref<UIElement>, 1> child;
};
