#include "ui/framework/input/InputManager.h"

namespace
{

/// The finger opposite to the mouse.
constexpr std::int32_t mirroredMouse = Touch::mouse + 1;

/// No device lets a finger go further, in heights of the screen, before it reports the first movement. What goes beyond that is a quick
/// finger in a long frame.
constexpr float longestOffset = 0.05f;

void Refresh(Zub::TouchInformation& known, const Touch& touch)
{
    if (touch.phase != TouchPhase::Moved)
        known.velocity = {};
    else if (touch.deltaTime > 0 && touch.deltaPosition != Vector2::zero)
        known.velocity = touch.deltaPosition / touch.deltaTime;
    if (touch.phase == TouchPhase::Began)
        known.offset = {};
    if (touch.phase == TouchPhase::Began || touch.fingerId >= Touch::mouse) // The mouse reports the smallest movement.
        known.moved = touch.phase != TouchPhase::Began;
    else if (touch.phase == TouchPhase::Moved && !std::exchange(known.moved, true))
        known.offset = ClampLength(touch.position - known.position, longestOffset * float(std::min(Screen::width, Screen::height)));
    known.position = touch.position;
    known.phase = touch.phase;
    known.pressure = touch.pressure;
    known.pressureMax = touch.maximumPressure;
    known.claimed = known.claimed && known.IsActive();
}

} // namespace

void Zub::InputManager::EachFrame()
{
    const std::vector<Touch> reported = GatherTouches();
    if (*reactivateTouches)
        touches->clear();
    std::vector<TouchInformation> current;
    for (Touch touch : reported) {
        if (*reactivateTouches && (touch.phase == TouchPhase::Moved || touch.phase == TouchPhase::Stationary))
            touch.phase = TouchPhase::Began;
        const int index = FingerIndex(touch.fingerId);
        current.push_back(index < 0 ? TouchInformation{.fingerId = touch.fingerId, .position = touch.position} : (*touches)[index]);
        Refresh(current.back(), touch);
    }
    for (TouchInformation& known : *touches) {
        if (known.IsActive() && std::ranges::find(reported, known.fingerId, &Touch::fingerId) == reported.end()) {
            known.phase = TouchPhase::Canceled;
            known.velocity = {};
            current.push_back(known);
        }
    }
    *touches = std::move(current);
    reactivateTouches = false;
    if (TouchBegan(0))
        startPosition = TouchPosition(0);
    UpdateOrientation();
}

std::vector<Touch> Zub::InputManager::GatherTouches()
{
    const std::span<const Touch> fingers = Input::GetTouches();
    std::vector<Touch> gathered(fingers.begin(), fingers.end());
    if (Input::IsTouchSupported() || gathered.empty())
        return gathered;
    Touch& mouse = gathered.front();
    mouse.pressure = Input::IsHeld(KeyCode::RightAlt);
    if (Input::IsHeld(KeyCode::LeftAlt) || Input::IsHeld(KeyCode::RightAlt)) {
        Touch mirrored = mouse;
        mirrored.fingerId = mirroredMouse;
        mirrored.position = Vector2{float(Screen::width), float(Screen::height)} - mouse.position;
        mirrored.deltaPosition = -mouse.deltaPosition;
        if (FingerIndex(mirroredMouse) < 0)
            mirrored.phase = TouchPhase::Began;
        gathered.push_back(mirrored);
    }
    return gathered;
}

void Zub::InputManager::WhenPaused(bool /*paused*/)
{
    ClearTouchInformation();
}

Zub::TouchInformation Zub::InputManager::GetTouch(int index)
{
    if (index < TouchCount())
        return (*touches)[index];
    return {.fingerId = -1, .phase = TouchPhase::Ended, .position = Input::GetMousePosition()};
}

int Zub::InputManager::FingerIndex(std::int32_t fingerId)
{
    const auto found = std::ranges::find(*touches, fingerId, &TouchInformation::fingerId);
    return found == touches->end() ? -1 : int(found - touches->begin());
}

Vector2 Zub::InputManager::AverageTouchPosition()
{
    Vector2 sum;
    for (const TouchInformation& touch : *touches)
        sum += touch.GetPosition();
    return touches->empty() ? sum : sum / float(touches->size());
}

void Zub::InputManager::LogUsedFingerID(std::int32_t fingerId)
{
    if (const int index = FingerIndex(fingerId); index >= 0)
        (*touches)[index].claimed = true;
}

bool Zub::InputManager::GetIsUsedFingerID(std::int32_t fingerId)
{
    const int index = FingerIndex(fingerId);
    return index >= 0 && (*touches)[index].claimed;
}

void Zub::InputManager::UpdateOrientation()
{
    using enum ScreenOrientation;
    const bool isWide = Screen::width > Screen::height;
    const auto fits = [&](ScreenOrientation orientation) {
        return isWide ? orientation == LandscapeLeft || orientation == LandscapeRight
                      : orientation == Portrait || orientation == PortraitUpsideDown;
    };
    if (fits(Screen::orientation))
        screenOrientation = Screen::orientation;
    else if (!fits(screenOrientation))
        screenOrientation = isWide ? LandscapeLeft : Portrait;
}

#include "ui/framework/input/InputManager.described.h"
