// SplashUI.h: the picture with which the program begins.
#pragma once

#include "engine/Component.h"

class Texture;

class SplashUI final : public Component
{
    REFLECTED_OBJECT(SplashUI)

public:
    int showDurationMs = 5000;
    std::string picture; ///< its path. Nobody else may use it, as it is only loaded while it shows

    void Show(bool state);
    bool Showing() const { return showing; }

    void EachFrame() override;
    void WhenDestroyed() override { Show(false); }

private:
    void Draw();

    bool showing = false;
    double showTime = 0; ///< when it was last shown, in seconds since the program began
    Ref<Texture> splashTexture;
};
