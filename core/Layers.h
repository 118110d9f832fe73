// Layers.h: the layers that cameras and physics choose objects by.
#pragma once

enum class Layers {
    Default = 0,
    Water = 4,
    ZubUI = 8,
    User_Obstacles = 9,
    CharHitZone = 10,
    Weapon = 11,
    ZubUI_Overlay = 12,
    ZubUI_Background = 13,
    ZubUI_3D = 14,
    PuppetCollision = 15,
    CharacterCapsuleCollision = 16,
    ExcludeFromNavmesh = 17,
    Tutorial_Background = 18,
    Tutorial_3D = 19,
    Tutorial_Foreground = 20,
    ZubUI_Confirmation = 21,
    ZubUI_OverlayShop = 22,
    ZubUI_Character = 23,
    ZubUI_ConfirmationOverlay = 24,
    VehicleCollision = 25,
    ShieldCollision = 26,
    VehicleWheelsAndTracks = 27,
    PuppetCollision2 = 27, ///< shares the layer above
    WeaponCollision = 28,
    UICapture = 29 ///< only while UISimplify takes a picture
};
