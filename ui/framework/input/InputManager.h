// InputManager.h: the touches of this frame, as the interface and the game read them.
#pragma once

#include "core/Singletons.h"
#include "engine/Callback.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"

namespace Zub
{

/// A finger, from when it goes down until the frame after it's lifted.
struct TouchInformation {
    std::int32_t fingerId = 0;
    TouchPhase phase = TouchPhase::Canceled;
    Vector2 velocity;   ///< in pixels per second; 0 while it rests and when it's lifted
    Vector2 position;   ///< as reported
    float pressure = 0; ///< up to pressureMax
    float pressureMax = 1;
    Vector2 offset; ///< the way that devices let a finger go before they report its first movement
    bool moved = false;
    bool claimed = false;

    bool HasBegun() const { return phase == TouchPhase::Began; }
    bool HasEnded() const { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }
    bool IsActive() const { return !HasEnded(); }
    /// In pixels from the lower left corner. It follows the finger without a jump at the first movement.
    Vector2 GetPosition() const { return position - offset; }
};

/// Touches go by their index, the longest held first. The mouse is one of them while its left button is held; where there is no screen
/// that feels fingers, an Alt key adds a second one opposite to it.
class InputManager : public MonoSingletonAuto<InputManager>
{
    REFLECTED_OBJECT(InputManager)

public:
    /// Those that just ended are still among them.
    static int TouchCount() { return int(touches->size()); }
    /// An ended one, where the mouse is, if there is none of that index.
    static TouchInformation GetTouch(int index);
    /// -1 if there is none.
    static int FingerID(int index) { return GetTouch(index).fingerId; }
    static int FingerIndex(std::int32_t fingerId);
    static bool TouchBegan(int index) { return GetTouch(index).HasBegun(); }
    static bool TouchEnded(int index) { return index < TouchCount() && GetTouch(index).HasEnded(); }
    static bool TouchActive(int index) { return GetTouch(index).IsActive(); }
    static Vector2 TouchPosition(int index) { return GetTouch(index).GetPosition(); }
    static Vector2 TouchVelocity(int index) { return GetTouch(index).velocity; }
    static float TouchPressure(int index) { return GetTouch(index).pressure; }
    static float TouchPressureMax(int index) { return GetTouch(index).pressureMax; }
    /// Zero without touches.
    static Vector2 AverageTouchPosition();
    /// Where the first touch began.
    static Vector2 TouchStartPosition() { return startPosition; }

    /// Who takes a finger for itself says so, for others to leave it alone. That lasts until it's lifted.
    static void LogUsedFingerID(std::int32_t fingerId);
    static bool GetIsUsedFingerID(std::int32_t fingerId);

    /// Forgets all touches. Fingers that are still held come back in the next frame, but don't begin again.
    static void ClearTouchInformation() { touches->clear(); }
    /// In the next frame, fingers that are held begin again, and belong to nobody.
    static void ForceReactivateTouches() { reactivateTouches = true; }

    /// How the device is held, as far as that agrees with the shape of the picture.
    static ScreenOrientation Orientation() { return screenOrientation; }

    /// Before everything else in the frame.
    static constexpr int frameOrder = -3000;
    void EachFrame() override;
    void WhenPaused(bool paused) override;

private:
    static std::vector<Touch> GatherTouches();
    static void UpdateOrientation();

    static inline Global<std::vector<TouchInformation>> touches;
    static inline Global<Vector2> startPosition;
    static inline Global<ScreenOrientation> screenOrientation = ScreenOrientation::Unknown;
    static inline Global<bool> reactivateTouches = false;
};

} // namespace Zub
