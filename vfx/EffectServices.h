// EffectServices.h: what effects must know of the game around them. Whoever knows it says so:
//
//     EffectServices::camera = Bind([](std::string_view id) { return CameraManager::Instance()->GetCamera(id); });
//
// How fast the player's time goes, GameTimeManager::TimeScalarPlayer() knows, and effects by their keys GameResourceHolder.
#pragma once

#include <string_view>

#include "engine/Callback.h"
#include "engine/GlobalState.h"

class Camera;

/// Until then each has the answer that holds without a player, a camera and a known device.
struct EffectServices {
    static constexpr std::string_view cameraMainGame = "MainGame";
    static constexpr std::string_view cameraProjectile = "ProjectileGame"; ///< flies with a shot

    /// The camera that the game knows by that id, or null.
    static inline Global<Callback<Camera*(std::string_view id)>> camera{Bind(+[](std::string_view) -> Camera* { return nullptr; })};
    /// Through the scope of the player's weapon, in degrees.
    static inline Global<Callback<float()>> scopeFieldOfView{Bind(+[] { return 60.f; })};
    /// Whether the shot that ends the mission is being shown.
    static inline Global<Callback<bool()>> isFinalKillShot{Bind(+[] { return false; })};
    static inline Global<Callback<bool()>> isPaused{Bind(+[] { return false; })};
    /// Whether the device is fast enough for shadows.
    static inline Global<Callback<bool()>> canShowShadows{Bind(+[] { return false; })};
};
