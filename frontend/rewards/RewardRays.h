// RewardRays.h: rays that turn behind what is new. They are in the back of the booth (templates/rewards/Booth.json).
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Renderer;

class RewardRays final : public Component
{
    REFLECTED_OBJECT(RewardRays)

public:
    static constexpr Color warm{1, 0.647f, 0.122f, 1}; ///< behind packs and weapons

    Ref<Renderer> picture;

    /// They grow from the middle.
    void Show(Color colour);
    void Hide();
};
