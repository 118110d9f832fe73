// UIPanel.h: the base of elements that lay out a list of children.
#pragma once

#include "ui/framework/element/UIElement.h"

/// Derived panels say how, in MeasureOverride and ArrangeOverride. The children are the elements on the objects directly below its own.
class UIPanel : public UIElement
{
    REFLECTED_OBJECT(UIPanel)

public:
    bool GetClipContents() const override { return clipContents; }
    void SetClipContents(bool value) override { Change(clipContents, value, UIProperty::ClipContents); }
    UIClipper::ClipMethod GetClipMethod() const override { return clipMethod; }
    void SetClipMethod(UIClipper::ClipMethod value) override { Change(clipMethod, value, UIProperty::ClipMethod); }

    std::span<const Ref<UIElement>> GetChildren() const override { return children; }
    void AddChild(UIElement* child) override;
    /// An index that doesn't exist appends it.
    void InsertChild(int index, UIElement* child);
    void DestroyChildElements();
    /// Ignores an order of another length.
    void ReOrderChildren(std::span<const int> order) override;

protected:
    void RenderOverride() override;
    void Unlist(UIElement& child) override;
    /// Keeps the order of those that are still there, and appends new ones.
    void RefreshChildren() override;
    void ListNewChild(UIElement& child) override;

    /// In the order of layout and drawing, which may differ from that of the objects.
    std::vector<Ref<UIElement>> children;
    bool clipContents = false;
    UIClipper::ClipMethod clipMethod = UIClipper::ClipMethod::Simple;

private:
    /// Whether it is the nearest element above the child.
    bool Holds(const UIElement& child) const;
    /// Appends those that are new, from that object below it on.
    void ListFrom(std::size_t number);
};
