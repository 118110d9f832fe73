// LongList.h: fills a panel with rows.
#pragma once

#include "engine/Component.h"

/// Copies of a template, each with its number in its text.
class LongList final : public Component
{
    REFLECTED_OBJECT(LongList)

public:
    Ref<SceneObject> row;
    std::int32_t count = 1000;

    void WhenCreated() override;
};
