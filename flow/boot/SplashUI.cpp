/*
 * Covers the screen with a picture until its time is up or somebody hides it. Show adds Draw to
 * the overlay's callbacks or removes it, and EachFrame calls Show(false) after showDurationMs.
 */
#include "flow/boot/SplashUI.h"

#include "engine/Assets.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"

void SplashUI::Show(bool state)
{
    // Repeating a state does nothing, so Draw is never added twice, and WhenDestroyed may hide
    // what is already hidden.
    if (std::exchange(showing, state) == state)
        return;
    const Callback<void()> drawing = Bind<&SplashUI::Draw>(this);
    if (state) {
        showTime = Time::unscaledTime;
        splashTexture = picture.empty() ? nullptr : Assets::Load<Texture>(picture);
        Overlay::drawing->Add(drawing);
    } else {
        Overlay::drawing->Remove(drawing);
        World::Destroy(splashTexture);
    }
}

void SplashUI::EachFrame()
{
    if (showing && Time::unscaledTime > showTime + showDurationMs / 1000.0)
        Show(false);
}

void SplashUI::Draw()
{
    const Vector2 screen{static_cast<float>(Screen::width), static_cast<float>(Screen::height)};
    Overlay::Rectangle({0, 0, screen.x, screen.y}, Color::black);
    if (!splashTexture)
        return;
    const Vector2 size{static_cast<float>(splashTexture->GetWidth()), static_cast<float>(splashTexture->GetHeight())};
    // The smaller ratio fits the whole picture in: 1000 x 500 on a screen of 2000 x 2000 is
    // doubled to 2000 x 1000, with its corner at (0, 500).
    const Vector2 fitting = size * std::min(screen.x / size.x, screen.y / size.y);
    const Vector2 corner = (screen - fitting) / 2;
    Overlay::Rectangle({corner.x, corner.y, fitting.x, fitting.y}, Color::white, splashTexture);
}

#include "flow/boot/SplashUI.described.h"
