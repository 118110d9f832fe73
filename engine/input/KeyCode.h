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
ENUMERATION(KeyCode, VALUE(None), VALUE(A), VALUE(B), VALUE(C), VALUE(D), VALUE(E), VALUE(F), VALUE(G), VALUE(H), VALUE(I), VALUE(J),
            VALUE(K), VALUE(L), VALUE(M), VALUE(N), VALUE(O), VALUE(P), VALUE(Q), VALUE(R), VALUE(S), VALUE(T), VALUE(U), VALUE(V),
            VALUE(W), VALUE(X), VALUE(Y), VALUE(Z), VALUE(Alpha1), VALUE(Alpha2), VALUE(Alpha3), VALUE(Alpha4), VALUE(Alpha5),
            VALUE(Alpha6), VALUE(Alpha7), VALUE(Alpha8), VALUE(Alpha9), VALUE(Alpha0), VALUE(Return), VALUE(Escape), VALUE(Backspace),
            VALUE(Tab), VALUE(Space), VALUE(Minus), VALUE(Equals), VALUE(LeftBracket), VALUE(RightBracket), VALUE(Backslash),
            VALUE(Semicolon), VALUE(Quote), VALUE(BackQuote), VALUE(Comma), VALUE(Period), VALUE(Slash), VALUE(CapsLock), VALUE(F1),
            VALUE(F2), VALUE(F3), VALUE(F4), VALUE(F5), VALUE(F6), VALUE(F7), VALUE(F8), VALUE(F9), VALUE(F10), VALUE(F11), VALUE(F12),
            VALUE(Print), VALUE(ScrollLock), VALUE(Pause), VALUE(Insert), VALUE(Home), VALUE(PageUp), VALUE(Delete), VALUE(End),
            VALUE(PageDown), VALUE(RightArrow), VALUE(LeftArrow), VALUE(DownArrow), VALUE(UpArrow), VALUE(Numlock), VALUE(KeypadDivide),
            VALUE(KeypadMultiply), VALUE(KeypadMinus), VALUE(KeypadPlus), VALUE(KeypadEnter), VALUE(Keypad1), VALUE(Keypad2),
            VALUE(Keypad3), VALUE(Keypad4), VALUE(Keypad5), VALUE(Keypad6), VALUE(Keypad7), VALUE(Keypad8), VALUE(Keypad9), VALUE(Keypad0),
            VALUE(KeypadPeriod), VALUE(LeftControl), VALUE(LeftShift), VALUE(LeftAlt), VALUE(LeftWindows), VALUE(RightControl),
            VALUE(RightShift), VALUE(RightAlt), VALUE(RightWindows), VALUE(Mouse0), VALUE(Mouse1), VALUE(Mouse2), VALUE(Mouse3),
            VALUE(Mouse4), VALUE(Mouse5), VALUE(Mouse6));
