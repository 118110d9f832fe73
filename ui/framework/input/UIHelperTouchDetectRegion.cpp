/*
 * Follows fingers that go down in an element's area or on the whole screen, one or many at a time.
 * Both Update methods ask FindNewTouch for touches that begin in this frame, then log each finger
 * they take as used, so the region that is updated first gets it. From then on the finger's ID is
 * kept, and its index is looked up anew in each Update.
 */
#include "ui/framework/input/UIHelperTouchDetectRegion.h"

#include "core/Geometry.h"
#include "engine/Time.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"

using Zub::InputManager;

// ---- The area

void UITouchRegion::SetUIElement(UIElement* element)
{
    uiElement = element;
    // Kept apart from the element, so that one that is destroyed later isn't taken for the whole
    // screen.
    isWholeScreen = !element;
}

Rect UITouchRegion::RegionRect() const
{
    return uiElement ? UIHelper::GetRegionRect(*uiElement) : Rect{};
}

bool UITouchRegion::ContainsPosition(Vector2 position) const
{
    const Rect whole = RegionRect();
    // For an element from x 100 with a width of 200, a valid area with x 0.5 and width 0.5 reaches
    // from 200 to 300. The tolerance then enlarges this part, not the element.
    const Rect valid{whole.x + validArea.x * whole.width, whole.y + validArea.y * whole.height, validArea.width * whole.width,
                     validArea.height * whole.height};
    return InflateRect(valid, tolerance).Contains(position);
}

Vector2 UITouchRegion::GetPosition(int index) const
{
    const UIRoot* root = uiElement ? uiElement->GetRoot() : nullptr;
    return root ? UIHelper::GetTouchPositionToControlPoint(*root, index) : InputManager::TouchPosition(index);
}

std::optional<Vector2> UITouchRegion::FindNewTouch(int index) const
{
    // A touch counts only in the frame in which it begins, so a finger that slides in later isn't
    // taken.
    if (!InputManager::TouchBegan(index) || InputManager::GetIsUsedFingerID(InputManager::FingerID(index)))
        return {};
    const Vector2 position = GetPosition(index);
    if (isWholeScreen ? UIRoot::HoldsFinger(InputManager::FingerID(index)) : !ContainsPosition(position))
        return {};
    return position;
}

// ---- One finger

void UIHelperTouchDetectRegion::Disable()
{
    isActive = false;
    touchHeld = false;
    fingerID = {};
}

void UIHelperTouchDetectRegion::Update()
{
    touchPressed = touchReleased = touchCanceled = false;
    if (!isActive)
        return;
    for (int index = 0; index < InputManager::TouchCount() && !fingerID; ++index) {
        if (FindNewTouch(index)) {
            touchPressed = true;
            fingerID = InputManager::FingerID(index);
            InputManager::LogUsedFingerID(*fingerID);
        }
    }
    if (!fingerID)
        return;
    const int index = InputManager::FingerIndex(*fingerID);
    touchHeld = index >= 0 && InputManager::TouchActive(index);
    if (touchHeld) {
        touchPos = GetPosition(index);
    } else {
        touchReleased = true;
        // A finger that is no longer listed counts as lost, and has no touch whose phase could be
        // asked.
        touchCanceled = index < 0 || InputManager::GetTouch(index).phase == TouchPhase::Canceled;
        fingerID = {};
    }
}

void UIHelperTouchDetectRegion::ForceTouchPressed()
{
    forceTouchPressedFrame = Time::frameCount;
}

void UIHelperTouchDetectRegion::ForceTouchReleased()
{
    forceTouchReleasedFrame = Time::frameCount;
}

bool UIHelperTouchDetectRegion::TestForced(int frame)
{
    // Forced in frame 100, it holds in 100 and 101. The initial -2 gives a difference of 2 even in
    // frame 0, so nothing is forced then.
    return Time::frameCount - frame < 2;
}

// ---- Many fingers

void UIHelperMultiTouchDetectRegion::Disable()
{
    isActive = false;
    touches.clear();
}

void UIHelperMultiTouchDetectRegion::Update()
{
    if (!isActive)
        return;
    for (TouchInfo& touch : touches)
        touch.touchPressed = false;
    for (int index = 0; index < InputManager::TouchCount(); ++index) {
        if (!FindNewTouch(index))
            continue;
        const std::int32_t finger = InputManager::FingerID(index);
        // A free place has no ID and so matches any finger. Reusing it can shift the indices: with
        // fingers 5 and 7 down and 5 lifted, 7 has index 0; when 9 takes the free place, 9 has
        // index 0 and 7 has 1.
        auto place = std::ranges::find_if(touches, [&](const TouchInfo& touch) { return touch.fingerID.value_or(finger) == finger; });
        if (place == touches.end())
            place = touches.insert(place, TouchInfo());
        place->touchPressed = true;
        place->fingerID = finger;
        InputManager::LogUsedFingerID(finger);
    }
    for (TouchInfo& touch : touches) {
        const int index = touch.fingerID ? InputManager::FingerIndex(*touch.fingerID) : -1;
        if (index >= 0 && InputManager::TouchActive(index)) {
            touch.touchPos = GetPosition(index);
            touch.pressure = InputManager::TouchPressure(index);
            touch.pressureMax = InputManager::TouchPressureMax(index);
        } else {
            touch.fingerID = {};
        }
    }
}

int UIHelperMultiTouchDetectRegion::NumTouches() const
{
    return int(std::ranges::count_if(touches, [](const TouchInfo& touch) { return touch.fingerID.has_value(); }));
}

const UIHelperMultiTouchDetectRegion::TouchInfo* UIHelperMultiTouchDetectRegion::GetTouchInfo(int index) const
{
    // The index counts down at taken places only, so a negative one gives null. The pointer leads
    // into the vector, and may dangle after the next Update or Disable.
    for (const TouchInfo& touch : touches)
        if (touch.fingerID && index-- == 0)
            return &touch;
    return nullptr;
}

UIHelperMultiTouchDetectRegion::TouchInfo UIHelperMultiTouchDetectRegion::Get(int index) const
{
    const TouchInfo* touch = GetTouchInfo(index);
    return touch ? *touch : TouchInfo();
}
