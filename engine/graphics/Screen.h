// Screen.h: what the game may know of the screen it is shown on.
#pragma once

/// The window writes these. A program without one keeps the values given here, or sets its own.
struct Screen {
    static inline int width = 1280; ///< in pixels
    static inline int height = 720;
    static inline float density = 0;        ///< pixels per inch; 0 if nobody knows
    static inline int targetFrameRate = 60; ///< frames per second; 0 for as many as possible
};
