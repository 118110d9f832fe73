// HitMarks.h: marks around the aim that point to whoever has hit the player. He needs the action "noteattackers" for that, before "player".
#pragma once

#include <vector>

#include "engine/Component.h"

class UIImage;

/// On an element of the HUD. Each image below it is a mark, and points up.
///
/// A mark follows the attacker, and goes with his death, or once the player has him before his sights. Where two would lie on each other,
/// only that of the newer hit shows. Whoever has killed the player is pointed out until the result shows.
class HitMarks final : public Component
{
    REFLECTED_OBJECT(HitMarks)

public:
    void WhenStarted() override;
    void EachFrame() override;

private:
    std::vector<Ref<UIImage>> marks;
};
