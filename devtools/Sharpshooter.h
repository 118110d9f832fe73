// Sharpshooter.h: aims as a player would who shoots whom he sees, for tests and whoever plays by commands.
//
//     Sharpshooter shooter;
//     for (const float frame = 1 / 30.f; !mission.MissionEndRequested(); World::Frame(frame)) {
//         const Sharpshooter::Aim aim = shooter.Look(frame);
//         Input::Send(MouseMove{{}, aim.turn});
//         if (aim.fires)
//             ...
//     }
#pragma once

#include <optional>

#include "engine/Math.h"
#include "engine/Ref.h"

class AIBrain;

class Sharpshooter
{
public:
    struct Aim {
        Vector2 turn; ///< how far the mouse moves in this frame, in pixels
        bool fires = false;
    };
    /// At what would blow up beside the player, or else at the enemy nearest to the middle of the picture. He needs a moment until he fires
    /// at somebody new. Seconds since the last look.
    Aim Look(float seconds);

    float reaction = 0.4f; ///< that moment, in seconds
    bool atHeads = false;  ///< or else at the chest, where it shows

private:
    struct Target {
        Ref<const AIBrain> enemy;
        Vector3 aim;
        Vector3 place; ///< where he stands
    };
    /// That enemy, unless he is behind something.
    std::optional<Target> FindTarget() const;
    /// Where to hit him: at the head also if only that looks out of his cover.
    std::optional<Vector3> FindAim(const AIBrain& enemy, Vector3 eye) const;

    std::optional<Target> last; ///< of the last look
    Ref<const AIBrain> known;   ///< of the last target, who may hide for a while
    float seen = 0;             ///< for how long he has been in sight, in seconds
};
