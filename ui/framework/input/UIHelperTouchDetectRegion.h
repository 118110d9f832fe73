// UIHelperTouchDetectRegion.h: areas of an element, or the whole screen, that ask in each frame for the fingers on them. For what isn't
// a control, such as aiming, firing, or turning a model.
#pragma once

#include "ui/framework/element/UIElement.h"

/// Takes each new finger in the area that no other region has taken, and keeps it until it's lifted, wherever it goes. Positions are those
/// in the space of the element's root; those of the whole screen are in pixels from its lower left corner.
class UITouchRegion
{
public:
    bool IsActive() const { return isActive; }
    void Enable() { isActive = true; }
    UIElement* GetUIElement() const { return uiElement; }
    /// Null stands for the whole screen, where it leaves fingers alone that went down on a button or the like. Once the element is
    /// destroyed, no finger begins on it.
    void SetUIElement(UIElement* element);
    /// By how much the area is larger than it looks; 1 if it isn't.
    void SetTolerance(float value) { tolerance = value; }
    /// The part of the element that counts, from 0 to 1.
    void SetValidArea(Rect rect) { validArea = rect; }

    /// The whole element.
    Rect RegionRect() const;
    bool ContainsPosition(Vector2 position) const;

protected:
    explicit UITouchRegion(UIElement* element) { SetUIElement(element); }

    /// The position of a touch that just began here and belongs to nobody.
    std::optional<Vector2> FindNewTouch(int index) const;
    Vector2 GetPosition(int index) const;

    bool isActive = true;

private:
    float tolerance = 1.2f;
    Rect validArea{0, 0, 1, 1};
    Ref<UIElement> uiElement;
    bool isWholeScreen = false;
};

/// For one finger at a time. Its owner calls Update in each frame, before it asks.
class UIHelperTouchDetectRegion : public UITouchRegion
{
public:
    explicit UIHelperTouchDetectRegion(UIElement* element) : UITouchRegion(element) {}

    /// Lets go of its finger, without telling of a release.
    void Disable();
    void Update();

    /// Whether the finger went down, is down, or was lifted in this frame.
    bool TouchPressed() const { return touchPressed || TestForced(forceTouchPressedFrame); }
    bool TouchHeld() const { return touchHeld; }
    bool TouchReleased() const { return touchReleased || TestForced(forceTouchReleasedFrame); }
    /// Whether the finger was lost, not lifted, as when a call comes: what waits for its release isn't meant.
    bool TouchCanceled() const { return touchCanceled; }
    Vector2 TouchPosition() const { return touchPos; }

    /// As if a finger had done it, in this frame and the next.
    void ForceTouchPressed();
    void ForceTouchReleased();

private:
    static constexpr int never = -2;
    static bool TestForced(int frame);

    bool touchPressed = false;
    bool touchHeld = false;
    bool touchReleased = false;
    bool touchCanceled = false;
    Vector2 touchPos;
    int forceTouchPressedFrame = never;
    int forceTouchReleasedFrame = never;
    std::optional<std::int32_t> fingerID;
};

/// For any number of fingers. An index counts those that are down.
class UIHelperMultiTouchDetectRegion : public UITouchRegion
{
public:
    struct TouchInfo {
        bool touchPressed = false; ///< in this frame
        Vector2 touchPos;
        float pressure = 0;
        float pressureMax = 1;
        std::optional<std::int32_t> fingerID; ///< none in a place that is free for the next one
    };

    explicit UIHelperMultiTouchDetectRegion(UIElement* element) : UITouchRegion(element) {}

    /// Lets go of all fingers.
    void Disable();
    void Update();

    int NumTouches() const;
    /// Null if there is none.
    const TouchInfo* GetTouchInfo(int index) const;
    // The same, or what stands for no touch. One that is lifted is gone at once.
    bool TouchPressed(int index) const { return Get(index).touchPressed; }
    bool TouchHeld(int index) const { return GetTouchInfo(index); }
    Vector2 TouchPosition(int index) const { return Get(index).touchPos; }
    float TouchPressure(int index) const { return Get(index).pressure; }
    float TouchPressureMax(int index) const { return Get(index).pressureMax; }

private:
    TouchInfo Get(int index) const;

    std::vector<TouchInfo> touches;
};
