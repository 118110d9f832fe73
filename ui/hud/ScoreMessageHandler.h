// ScoreMessageHandler.h: texts that rise from where something has earned points.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/Math.h"

class ScoreMessageHandler
{
public:
    /// What the points are for. Each has a text of its own for messages without one.
    enum class MsgType : std::int32_t {
        Raw = 0, ///< for none: only its own text shows, in its colour
        Kill = 1,
        HeadShot = 2,
        OneShotKill = 3,
        FastKill = 4,
        LongDistance = 5,
        MultiKill = 6,
        Perk = 7,
        Agent = 8, ///< the player's squad
        PerkBooster = 9
    };

    struct Message {
        MsgType type = MsgType::Raw;
        int points = 0;
        std::string text;
        Color colour = Color::white;
        float time = 0; ///< until it shows, in seconds: those of one kill come one after the other
        float scale = 1;
        float depthBias = 0;

        /// With its points, before which that markup stands. Empty if there is nothing to say.
        std::string GetText(std::string_view pointsFormat = {}) const;
        Color GetColour() const;
    };

    void AddMessage(Vector3 position, Message message);
    /// All at once, as a panel there. Nothing outside missions.
    static void CreateEnemyHUDHitInfo(Vector3 position, std::span<const Message> messages);
    /// Those that wait never show.
    void Clear() { waiting.clear(); }
    /// Once in each frame. Nothing distracts from the last shot of a mission.
    void Update();

private:
    struct Waiting {
        Vector3 position;
        Message message;
    };
    static void Spawn(const Waiting& shown);

    std::vector<Waiting> waiting;
};
