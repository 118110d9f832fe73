// UIHelper.h: what menus do all the time: wiring buttons by name, showing that the server is awaited, asking where a touch is.
#pragma once

#include "engine/Hook.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIElementContainer.h"

/// The menus have one, held by a std::shared_ptr, for what is dimmed behind dialogs.
class UIHelper : public std::enable_shared_from_this<UIHelper>
{
public:
    // ---- Faders. A slot is the number of an image.

    /// Until its owner gives it some, it shows none.
    void SetFaderImages(std::vector<UIElementContainer::FaderImage> images);

    /// -1 if no image of that kind is free.
    int FindFreeFaderSlot(bool useDarkFader, bool useBlackFader) const;
    /// Fades one in, and returns its slot. -1 if there is none.
    int ShowFader(int onLayer, int newFaderZIndex, bool useDarkFader, bool useBlackFader);
    /// Also while one is still fading out.
    bool FaderActive() const { return !activeFaderSlots.empty(); }
    /// The duration is in seconds; 0 or less stands for the usual one. Ignores slots that aren't shown.
    void HideFader(int faderSlot, float duration);

    // ---- For the button of that name, in the object or below it. Without one they do nothing, but adding is logged.

    using ButtonHandler = Callback<void(UIControl& button)>;
    static void AddButtonClickHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void RemoveButtonClickHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void AddButtonReleaseHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void RemoveButtonReleaseHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void AddButtonLeaveHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void RemoveButtonLeaveHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler);
    static void ResetButtonEventsAll(const SceneObject* root, std::string_view controlID);
    /// Sets the text of the block of that name below the root. Nothing happens without one.
    static void SetTextBlockText(const SceneObject* root, std::string_view controlID, const std::string& text);

    // ---- Waiting for the server

    static constexpr float usualDelay = -1; ///< before the sign appears: that of the server's constants

    /// Every one needs its dismissal. The sign appears after the delay, in seconds.
    static void ShowServerWaitDialog(float visibilityDelaySecs);
    static void DismissServerWaitDialog();
    static inline Hook<void(float visibilityDelaySecs)> pushWaitState{[](float) {}};
    static inline Hook<void()> popWaitState{[] {}};
    static inline Hook<void()> flushWaitStates{[] {}};          ///< whoever waited has gone
    static inline Hook<bool()> isWaiting{[] { return false; }}; ///< whether anybody waits
    static bool IsWaitingForServer() { return isWaiting(); }

    static inline Global<int> waitFlushes; ///< how often whoever waited has gone

    /// Dismisses it at the latest when it ends, unless it was flushed before.
    class ServerWaitScope
    {
    public:
        explicit ServerWaitScope(float visibilityDelaySecs = usualDelay) : flushes(*waitFlushes)
        {
            ShowServerWaitDialog(visibilityDelaySecs);
        }
        ~ServerWaitScope() { Dismiss(); }
        ServerWaitScope(const ServerWaitScope&) = delete;
        ServerWaitScope& operator=(const ServerWaitScope&) = delete;

        void Dismiss();

    private:
        const int flushes;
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
    /// Where the touch is on a plane that lies that far before the element.
    static Vector2 GetTouchPositionToControlPointOffset(const UIElement& control, float offsetDistance, int touchIndex);
    /// The element's rectangle in its root.
    static Rect GetRegionRect(const UIElement& region);
    /// Around the element as its camera sees it, also if it's turned: in parts of the screen from the upper left corner. Nothing if no
    /// camera sees it, or if it has no size.
    static std::optional<Rect> GetScreenRect(const UIElement& element);

private:
    void FreeFader(int faderSlot);

    std::vector<UIElementContainer::FaderImage> faderImages;
    std::vector<int> activeFaderSlots;
};
