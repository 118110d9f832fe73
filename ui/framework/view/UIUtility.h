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

    // An element's rectangle without its own rotation, in scaled units.

    /// In root space, also without its scale, if asked for; else in the coordinates of the root's parent, with a height that isn't
    /// positive.
    static Rect CalculateRenderRect(const UIElement& element, bool uiSpace);
    /// As CalculateRenderRect, with a positive height.
    static Rect CalculateRenderRect2(const UIElement& element, bool uiSpace);
    /// As CalculateRenderRect, from the element's pivot.
    static Rect CalculateRenderRectNoTransform(const UIElement& element);
    /// From the second element to the first, in layout units. Zero if one is null.
    static Vector2 Offset(const UIElement* from, const UIElement* to);

    /// The element on the object or on the nearest one above it that has one, or null.
    static UIElement* FindParentElement(const SceneObject* object);
    /// For the touches of that element: see UIRoot.
    static void AddTouchEvent(UIRoot::TouchEvent event, const SceneObject* object, const UIRoot::TouchEventHandler& handler);
    static void RemoveTouchEvent(UIRoot::TouchEvent event, const SceneObject* object, const UIRoot::TouchEventHandler& handler);

    /// The nearest element under the current touches, if a layer is given the nearest on that one; or null.
    static UIElement* GetVisibleUIAtScreenPoint(std::optional<int> layer = {});
    /// The border, image or text at the point, in the element or below it; or null. The point is in the coordinates of the root's parent.
    static UIElement* GetVisibleUIAtUIPoint(UIElement* element, Vector2 point);
    static bool GetIsInScrollViewer(UIElement* element);

    // For developers: in the next picture.

    static void DebugOutlineElement(const UIElement& element, Color color);
    /// A closed line through points of root space, if the root stands at the origin.
    static void DebugOutlinePoints(std::span<const Vector2> points, Color color);
};
