// KeyCode.h: the keys of a keyboard and the buttons of a mouse.
#pragma once

#include "engine/Reflect.h"

// clang-format off
/// A key is named by what stands in its place on a US keyboard. Stored content holds the numbers, which are those of the USB
/// standard's keyboard page; the mouse buttons follow after it.
enum class KeyCode {
    None = 0,
    A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Alpha1, Alpha2, Alpha3, Alpha4, Alpha5,
    Alpha6, Alpha7, Alpha8, Alpha9, Alpha0, Return, Escape, Backspace, Tab, Space, Minus, Equals, LeftBracket, RightBracket,
    Backslash,
    Semicolon = 51, Quote, BackQuote, Comma, Period, Slash, CapsLock, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Print,
    ScrollLock, Pause, Insert, Home, PageUp, Delete, End, PageDown, RightArrow, LeftArrow, DownArrow, UpArrow, Numlock,
    KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6,
    Keypad7, Keypad8, Keypad9, Keypad0, KeypadPeriod,
    LeftControl = 224, LeftShift, LeftAlt, LeftWindows, RightControl, RightShift, RightAlt, RightWindows,
    Mouse0 = 512, Mouse1, Mouse2, Mouse3, Mouse4, Mouse5, Mouse6
};
// clang-format on
