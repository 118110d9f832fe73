// Screen.h: what the game may know of the screen it is shown on.
#pragma once

#include "engine/Math.h"

/// How the player holds the device. LandscapeLeft is turned to the left from Portrait, so that its right side is up.
enum class ScreenOrientation { Unknown = 0, Portrait = 1, PortraitUpsideDown = 2, LandscapeLeft = 3, LandscapeRight = 4 };

/// The window writes these. A program without one keeps the values given here, or sets its own.
struct Screen {
    static inline int width = 1280; ///< in pixels
    static inline int height = 720;
    static inline float density = 0;  ///< pixels per inch; 0 if nobody knows
    static inline RectOffset cutouts; ///< how many pixels at each side a notch or the like covers
    static inline ScreenOrientation orientation = ScreenOrientation::Unknown;
    static inline int targetFrameRate = 60; ///< frames per second; 0 for as many as possible
    static inline int samples = 1;          ///< of each pixel: edges are smooth with 4. Textures keep what counted when they were made
};
