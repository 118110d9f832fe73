// EffectServices.h: what effects must know of the game around them. See Hook.h.
//
// How fast the player's time goes, GameTimeManager::TimeScalarPlayer() knows, and effects by their keys GameResourceHolder.
#pragma once

#include <string_view>

#include "engine/Hook.h"

class Camera;

struct EffectServices {
    static constexpr std::string_view cameraMainGame = "MainGame";
    static constexpr std::string_view cameraProjectile = "ProjectileGame"; ///< flies with a shot

    /// The camera that the game knows by that id, or null.
    static inline Hook<Camera*(std::string_view id)> camera{[](std::string_view) -> Camera* { return nullptr; }};
    /// Through the scope of the player's weapon, in degrees.
    static inline Hook<float()> scopeFieldOfView{[] { return 60.f; }};
    /// Whether the shot that ends the mission is being shown.
    static inline Hook<bool()> isFinalKillShot{[] { return false; }};
    static inline Hook<bool()> isPaused{[] { return false; }};
    /// Whether the device is fast enough for shadows.
    static inline Hook<bool()> canShowShadows{[] { return false; }};
};
