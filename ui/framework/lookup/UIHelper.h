// UIHelper.h: what menus do all the time: wiring buttons by name, showing that the server is awaited, asking where a touch is.
#pragma once

#include "ui/framework/controls/UIButton.h"

class UIHelper
{
public:
    // ---- For the button of that name, in the object or below it. Without one they do nothing.

    using ButtonHandler = Callback<void(UIControl& button)>;
    static void AddButtonClickHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void RemoveButtonClickHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void AddButtonReleaseHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void RemoveButtonReleaseHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void AddButtonLeaveHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void RemoveButtonLeaveHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void ResetButtonEventsAll(const SceneObject* root, std::string_view controlID);
    /// The same for a text.
    static void SetTextBlockText(const SceneObject* root, std::string_view controlID, const std::string& text);

    // ---- Waiting for the server

    /// Every one needs its dismissal. The sign appears after the delay; a negative one stands for the usual delay.
    static void ShowServerWaitDialog(float visibilityDelaySecs);
    static void DismissServerWaitDialog();
    /// Who shows the sign sets these.
    static inline Global<Callback<void(float visibilityDelaySecs)>> pushWaitState;
    static inline Global<Callback<void()>> popWaitState;

    /// Dismisses it at the latest when it ends.
    class ServerWaitScope
    {
    public:
        explicit ServerWaitScope(float visibilityDelaySecs) { ShowServerWaitDialog(visibilityDelaySecs); }
        ~ServerWaitScope() { Dismiss(); }
        ServerWaitScope(const ServerWaitScope&) = delete;
        ServerWaitScope& operator=(const ServerWaitScope&) = delete;

        void Dismiss();

    private:
        bool dismissed = false;
    };
    static ServerWaitScope WaitScope(float delay) { return ServerWaitScope(delay); }

    // ---- Places, in scaled units from the upper left corner of an element, y downwards

    static Vector2 ConvertWorldPointToControlPoint(const UIElement& control, Vector3 worldPoint);
    /// Where the touch is on the element's endless plane.
    static Vector2 GetTouchPositionToControlPoint(const UIElement& control, int touchIndex)
    {
        return GetTouchPositionToControlPointOffset(control, 0, touchIndex);
    }
    /// The same on a plane that lies that far before the element.
    static Vector2 GetTouchPositionToControlPointOffset(const UIElement& control, float offsetDistance, int touchIndex);
    /// The element's rectangle in its root.
    static Rect GetRegionRect(const UIElement& region);
};
