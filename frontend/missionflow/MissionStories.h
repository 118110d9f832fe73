// MissionStories.h: which stories are told around a mission, and which of them the player knows.
#pragma once

#include <string>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"

class GameSession;
class MissionInstance;

/// Each is told once between two boots.
class MissionStories final : public MonoSingletonAuto<MissionStories>, public IGameFlow
{
    REFLECTED_OBJECT(MissionStories)

public:
    enum class Teller {
        AsWritten, ///< the story's text says who
        Bosses     ///< their line-up, if the region has any
    };
    /// The player is about to play MenuController::gamePlayGameSession. If its story is still to be told, he leaves for that, and comes
    /// back to the map afterwards. Whether he does.
    static bool TellIntro(const MissionInstance& mission, Teller teller = Teller::AsWritten);

    /// Whether the player knows it already. From now on he does.
    bool CheckAndSetTold(const std::string& story);

    Task<> OnBootStart(int bootCount) override;

private:
    Set<std::string> told; ///< the keys of their texts
};
