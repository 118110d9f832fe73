// PlayerSettings.h: how the player's aim, zoom and weapon answer to him.
#pragma once

/// How strongly something follows the fingers or the mouse. Each player chooses his own between the least and the most.
struct ControlSensitivity {
    float min;
    float mid;
    float max;

    /// By the player's option from 0 to 1, which is 0.5 for the middle.
    float At(float option) const;
};

/// One record for all players, PlayerController::playerSettings.
struct PlayerSettings {
    /// Takes the server's numbers. Only the first call does, so that nothing changes in the middle of the game.
    void Initialise();

    const ControlSensitivity& AimSensitivity(bool usingTouchControls) const { return usingTouchControls ? aimTouch : aimMouse; }
    const ControlSensitivity& PinchZoomSensitivity(bool onPad) const { return onPad ? pinchZoomPad : pinchZoomPhone; }

    float baseFOV = 34;                     ///< in degrees, without a scope
    float aimTouchDamping = 0.4f;           ///< the share of a movement that the aim follows at once; 1 for all
    float sightsZoomBlendTime = 0.2f;       ///< in seconds, from the hip to the sights
    float sightsZoomTargetBlendTime = 0.1f; ///< in seconds, from one zoom to another
    float weaponDamageOutOfRangeScalar = 0.5f;

    float pinchZoomMinScaleThreshold = 0.001f; ///< fingers that move less, as a share of their distance, rest
    float pinchZoomOnOffThreshold = 0.35f;     ///< how much further they must go to raise or lower the scope

    float lissAngleA = 5; ///< the aim drifts along a Lissajous curve of these two frequencies
    float lissAngleB = 4;
    float lissDeltaScalar = 0.01f; ///< how fast

    float aimRaycastDistance = 50; ///< in metres
    float ikAimBlendTime = 0.2f;   ///< in seconds

private:
    bool initialised = false;
    ControlSensitivity aimTouch{0.75f, 3.875f, 7};
    ControlSensitivity aimMouse{0.75f, 3.875f, 7};
    ControlSensitivity pinchZoomPhone{0.16f, 1, 1.5f};
    ControlSensitivity pinchZoomPad{0.16f, 1, 1.5f};
};
