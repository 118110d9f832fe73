// EnemyStage.h: lets a developer watch a scenario without a mission.
#pragma once

#include <memory>

#include "engine/Component.h"

class AssetFactoryLoader;
class WeaponController;

/// On flat ground, with the scene's ScenarioManager. All who are spawned as the level starts come at once.
///
/// The key A alarms them, and C calms them. K shoots each once, and R brings all back as they were.
class EnemyStage final : public Component
{
    REFLECTED_OBJECT(EnemyStage)

public:
    std::string scenario; ///< its file in the package
    float size = 40;      ///< of the ground, in metres; its middle is the origin

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    Task<> Live();
    static Task<> BringBack();
    static void Alarm(bool isAlert);
    void Shoot() const;

    std::shared_ptr<AssetFactoryLoader> assets;
    Ref<WeaponController> rifle; ///< the player's, without a model
    bool isReady = false;
};
