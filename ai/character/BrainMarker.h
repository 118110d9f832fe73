// BrainMarker.h: where a brain comes from, and what the player reads about it. It ends with each life.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/Ref.h"
#include "engine/Reflect.h"

class EnemyHUD;
class SMk_Spawn;
enum class TagType : std::int32_t;

struct BrainMarker {
    REFLECTED(BrainMarker)

    std::shared_ptr<SMk_Spawn> spawner; ///< null without one, and once it is removed

    bool canTag = true; ///< the text allows it
    float tagTime = 0;  ///< how long the scope must rest on it, in seconds
    Ref<EnemyHUD> hud;
    double lastScopeOverTime = 0; ///< in seconds of real time

    // Found out when they are first asked for.
    std::optional<std::string> screenName;
    std::optional<std::string> taggingID;
    std::optional<TagType> tagType;
};
