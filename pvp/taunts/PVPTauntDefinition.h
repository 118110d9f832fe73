// PVPTauntDefinition.h: what players can say to each other in a match, as "PVPTauntDefinitions.JSON" has it.
#pragma once

#include <cstdint>
#include <string>

#include "engine/Reflect.h"

template<class Record, class Id>
class DataTable;

/// A picture or a text.
struct PVPTauntDefinition {
    REFLECTED(PVPTauntDefinition)

    static const DataTable<PVPTauntDefinition, std::int32_t> all;

    std::int32_t tauntID = 0; ///< from 0 on: players' games know it by that
    std::string tauntIcon;    ///< a sprite, or a template of PVPUIAssets; "tauntText" for a text
    std::string tauntText;    ///< the key of a text, or empty
    bool locked = false;      ///< the player can't say it
    std::string tauntDescText;
    std::string tauntAudio; ///< the sound with which it comes

    bool IsTextIcon() const { return !tauntText.empty() || tauntIcon == textIcon; }
    static constexpr const char* textIcon = "tauntText";
};
