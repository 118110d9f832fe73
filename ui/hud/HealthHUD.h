// HealthHUD.h: the redder the edges of the screen, the less health the player has.
#pragma once

class UIElementCollection_InGame;

/// A hit first shows more than there is of it, which fades down to what is left.
class HealthHUD
{
public:
    /// With a new mission or player.
    void Begin();
    /// From 0 to 1. Without elements nothing shows, and no hit is remembered.
    void Show(UIElementCollection_InGame* elements, float fraction);

private:
    static void ShowPaused(UIElementCollection_InGame& elements, float fraction);
    float FollowHit(float fraction);

    float lowest = 1; ///< since the mission began
    float fading = 0; ///< what showed last
    bool isFading = false;
    float shown = -1; ///< as the elements have it now
    bool isBloodShown = false;
};
