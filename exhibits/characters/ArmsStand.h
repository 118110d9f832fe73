// ArmsStand.h: shows how the player's hands hold a weapon before his eyes.
#pragma once

#include "engine/Component.h"
#include "flow/sessions/MissionOrder.h"

class AssetFactoryLoader;
class Camera;
class IKController;
class PlayerController;

/// Q and E turn the camera, Z looks through the sights.
class ArmsStand final : public Component
{
    REFLECTED_OBJECT(ArmsStand)

public:
    static constexpr int frameOrder = MissionOrder::player;

    std::string weapon = "weaponRifle"; ///< the friendly id of its card
    Ref<Camera> view;
    float turnSpeed = 90; ///< in degrees per second
    bool usesSights = false;

    void WhenStarted() override;
    void EachFrame() override;
    void EachFrameLate() override;
    void WhenDestroyed() override;

private:
    Task<> Show();

    std::shared_ptr<AssetFactoryLoader> loader;
    Ref<PlayerController> player; ///< null until all is loaded
    Ref<IKController> hands;
};
