// ScoreMessageHandler.h: texts that rise from where something has earned points.
#pragma once

#include <string>

#include "engine/Math.h"

class ScoreMessageHandler
{
public:
    struct Message {
        int points = 0;
        std::string text;
        Color colour = Color::white;
        float time = 0; ///< until it shows, in seconds: those of one kill come one after the other
        float scale = 1;
        float depthBias = 0;
    };

    void AddMessage(Vector3 position, Message message);
};
