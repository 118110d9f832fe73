// ObjectKeyValuePair.h: an asset under a name, for lists in scene data.
#pragma once

#include "engine/Object.h"

struct ObjectKeyValuePair {
    REFLECTED(ObjectKeyValuePair)

    std::string key;
    Ref<Object> value;
};
