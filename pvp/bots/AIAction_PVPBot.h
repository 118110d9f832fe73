// AIAction_PVPBot.h: who plays in an empty seat of a match. The game that has made the lobby plays him, and tells the server what he does.
#pragma once

#include "pvp/replicas/AIAction_PlayerLocal.h"

class PVPMatch;

/// He only looks around. Nobody sees this figure: what is shot at is the one that shows him as any other opponent.
class AIAction_PVPBot : public AIAction_PlayerLocal
{
    REFLECTED_OBJECT(AIAction_PVPBot)

public:
    void InitialiseAction() override;
    void PostCharacterSetup() override;
    void BrainAwakeUpdate() override;

protected:
    /// Looks from one of the players' places to the next, in a step that lasts as long as the frame.
    void UpdateTargeting();

private:
    /// The bot of a lesson: at level 2 he shoots once, in the second round.
    void UpdateTutorialBot(int level, const PVPMatch& match);
    void UpdateTutorialTargeting(bool targetsPlayer);
    void UpdateTutorialBotL2(const PVPMatch& match);
    void TurnTo(Vector3 point, float seconds);
    void Turn();

    struct Sweep {
        Quaternion source, target;
        float duration = 0; ///< in seconds, like the next
        float time = 0;
    };

    Quaternion look;
    std::optional<Sweep> sweep;    ///< nothing if he needs another point
    std::vector<Vector3> points;   ///< found once
    std::vector<Vector3> pool;     ///< those where he hasn't looked yet
    Vector3 firstPoint;            ///< that came out of the full pool, for lessons
    std::optional<float> shotWait; ///< in seconds since the round began; nothing before he is asked
    int numShots = 0;
};

/// A second figure of the opponent, which fools the player for a while. It has a look of its own, and goes by its action "hit_decoy".
class AIAction_PVPDecoy final : public AIAction_PVPBot
{
    REFLECTED_OBJECT(AIAction_PVPDecoy)

public:
    void InitialiseAction() override;
    void PostCharacterSetup() override {}
    void BrainAwakeUpdate() override;
};
