// SampleAdNetwork.h: an advert network with a few pictures, so that adverts can be tried on this machine.
#pragma once

#include "engine/Component.h"
#include "engine/Task.h"

class Texture2D;

/// Stands in the scene Boot and shows a picture for a few seconds, over everything that is the game's. The player can leave it early. The
/// game server has the pictures, so its Faults.json decides which placements have none:
///
///     {"message": "content", "path": "adverts/energy2", "status": "404 Not Found"}
class SampleAdvert final : public Component
{
    REFLECTED_OBJECT(SampleAdvert)

public:
    static constexpr float duration = 5; ///< in seconds

    /// Whether he has seen it to its end. The picture is destroyed then.
    Task<bool> Show(Ref<Texture2D> newPicture);
    bool IsShown() const { return static_cast<bool>(picture); }
    /// The cross that leaves it, in pixels from the upper left corner of the screen.
    static Rect GetCross();

    void WhenCreated() override;

private:
    void Draw();

    Ref<Texture2D> picture; ///< null while there is none
    float left = 0;         ///< in seconds
};
