// NetworkErrorIcon.h: tells the player that the game has had no good line to its server for a while.
#pragma once

#include "core/Singletons.h"
#include "engine/graphics/Texture.h"

class NetworkErrorIcon : public MonoSingletonAuto<NetworkErrorIcon>
{
    REFLECTED_OBJECT(NetworkErrorIcon)

public:
    /// At the lower edge of the screen, at the left or at the right.
    void ShowErrorIcon(bool state, bool atRight);
    bool Showing() const { return showing; }
    /// That of the scene "Boot". Without one it draws a sign of its own when it first shows.
    TRANSIENT Ref<Texture2D> iconTexture;

    void OnCreate() override;
    void WhenDestroyed() override;

private:
    void Draw();

    bool showing = false;
    bool isAtRight = false;
    float iconAnim = 0;  ///< the phase of its pulse, in radians
    float scaleAnim = 0; ///< how long it has shown, in seconds
};
