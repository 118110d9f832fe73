// UIUtility.h: questions about elements that many classes ask.
#pragma once

#include "ui/framework/root/UIRoot.h"

class UIUtility
{
public:
    /// From layout units to those of this screen: times UIManager's definition scalar.
    static int AdjustForDefinition(int value);
    static float AdjustForDefinition(float value);
    static Size AdjustForDefinition(Size value);
    static Vector4 AdjustForDefinition(Vector4 value);
    static RectOffset AdjustForDefinition(const RectOffset& value);

    /// In root space, if asked for; else in the coordinates of the root's parent, with a height that isn't positive.
    static Rect CalculateRenderRect(const UIElement& element, bool uiSpace);
    /// The same with a positive height.
    static Rect CalculateRenderRect2(const UIElement& element, bool uiSpace);
    static Rect CalculateRenderRectNoTransform(const UIElement& element);
    /// In layout units.
    static Vector2 Offset(const UIElement* from, const UIElement* to);

    /// The element on the object or on the nearest one above it that has one, or null.
    static UIElement* FindParentElement(const SceneObject* object);
    // These do nothing for an object without an element, or without a root.
    static void AddClickEvent(SceneObject* object, UIRoot::TouchEventHandler handler);
    static void AddReleaseEvent(SceneObject* object, UIRoot::TouchEventHandler handler);
    static void AddLeaveEvent(SceneObject* object, UIRoot::TouchEventHandler handler);
    static void AddDragEvent(SceneObject* object, UIRoot::TouchEventHandler handler);
    static void RemoveClickEvent(SceneObject* object, const UIRoot::TouchEventHandler& handler);
    static void RemoveReleaseEvent(SceneObject* object, const UIRoot::TouchEventHandler& handler);
    static void RemoveLeaveEvent(SceneObject* object, const UIRoot::TouchEventHandler& handler);
    static void RemoveDragEvent(SceneObject* object, const UIRoot::TouchEventHandler& handler);

    /// The nearest element under the current touches, if a layer is given on that one; or null.
    static UIElement* GetVisibleUIAtScreenPoint(std::optional<int> layer = {});
    /// The border, image or text at the point, in the element or below it; or null.
    static UIElement* GetVisibleUIAtUIPoint(UIElement* element, Vector2 point);
    static bool GetIsInScrollViewer(const UIElement* element);
};
