// GameAssetManager.h: what the game as a whole does with the assets of its content packs.
#pragma once

#include "content/ContentApplyScheduler.h"
#include "core/IGameFlow.h"
#include "core/Singletons.h"

class GameAssetManager final : public MonoSingletonAuto<GameAssetManager>, public IGameFlow
{
    REFLECTED_OBJECT(GameAssetManager)

public:
    Task<> OnBootStart(int bootCount) override;

    TRANSIENT const std::shared_ptr<ContentApplyScheduler> contentApplyScheduler = std::make_shared<ContentApplyScheduler>();
};
