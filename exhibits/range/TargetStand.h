// TargetStand.h: targets that come from the content packs.
#pragma once

#include "content/game/GameAsset.h"
#include "engine/Component.h"
#include "engine/Math.h"

class TargetStand final : public Component
{
    REFLECTED_OBJECT(TargetStand)

public:
    std::string target; ///< the path of their template
    std::vector<Vector3> places;

    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    Task<> SetUp();
    SceneObject* MakeTarget() const;

    std::shared_ptr<IGameAssetFactory> factory;
};
