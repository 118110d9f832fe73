// Input.h: what the player does with fingers, mouse, keys and device.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "engine/GlobalState.h"
#include "engine/Math.h"
#include "engine/input/KeyCode.h"

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

/// A finger on the screen. It is reported once with the phase Began, and once with Ended or Canceled.
struct Touch {
    REFLECTED(Touch)

    /// The finger that stands for the left button of the mouse.
    static constexpr std::int32_t mouse = 99;

    std::int32_t fingerId = 0; ///< the lowest that no other finger has
    Vector2 position = {};     ///< in pixels from the lower left corner
    TouchPhase phase = TouchPhase::Began;
    float pressure = 1;
    float maximumPressure = 1;
    Vector2 deltaPosition = {}; ///< since the last frame
    float deltaTime = 0;        ///< in seconds of real time
};

/// The values are stored, and 0 on devices without the sensor.
struct Gyroscope {
    REFLECTED(Gyroscope)

    bool supported = false;
    bool enabled = false;
    Quaternion attitude;
    Vector3 gravity;
    Vector3 userAcceleration;
    Vector3 rotationRate; ///< in radians per second
    Vector3 rotationRateUnbiased;
    float updateInterval = 0; ///< in seconds
};

struct KeyChange {
    KeyCode key;
    bool down;
};
struct MouseMove {
    Vector2 position; ///< in pixels from the lower left corner
    Vector2 motion;   ///< goes on while the pointer is locked and the position stays
};
struct WheelTurn {
    float notches; ///< away from the player is positive
};
struct TypedText {
    std::string text;
};
/// Of a touch, the deltas are worked out.
using InputEvent = std::variant<KeyChange, MouseMove, WheelTurn, TypedText, Touch>;

/// The readings stay the same throughout a frame. The mouse also touches while its left button is held, and the first finger also moves and
/// presses the mouse, so that callers need to look at one of them only.
class Input
{
public:
    /// The window's events come here, and those of tests, replays and bots.
    static void Send(InputEvent event);
    /// Takes in all that has happened. The frame loop does this first. A second change of the same key or finger waits for the next
    /// frame, so that the shortest tap is seen. Of several whole taps that wait, the last remains.
    static void Update();
    /// For when the player turns to another window, which then gets what he does: no key is held any more, and touches are canceled.
    static void ReleaseAll();

    static std::span<const Touch> GetTouches();
    /// Whether there is a screen that feels fingers; the mouse alone doesn't count.
    static bool IsTouchSupported();
    static inline Global<bool> touchPressureSupported = false;

    static bool WentDown(KeyCode key);
    static bool IsHeld(KeyCode key);
    static bool WentUp(KeyCode key);
    /// Whether any key or button did.
    static bool AnyWentDown();
    /// Ignores case. None if there is no such key.
    static KeyCode FindKey(std::string_view name);

    static Vector2 GetMousePosition();
    /// "Mouse X" and "Mouse Y" are 1 for ten pixels, "Mouse ScrollWheel" for ten notches; "Horizontal" and "Vertical" are -1, 0 or 1 by
    /// the arrow keys or WASD. Throws std::invalid_argument for other names.
    static float GetAxis(std::string_view name);
    /// A locked pointer stays in the window and only its motion counts: it touches nothing. While a message box shows, the pointer is free
    /// to answer it.
    static void SetPointer(bool visible, bool locked);

    static inline Global<Vector3> acceleration;
    static inline Global<Gyroscope> gyroscope;
};
