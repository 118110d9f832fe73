#include "player/NetworkErrorIcon.h"

#include "engine/Time.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "timeline/EaseValue.h"

namespace
{

/// How far a place is from the strokes of the sign: three waves above a dot, crossed out. All in widths of the picture, whose origin is
/// the lower left corner.
float FindDistance(Vector2 place)
{
    constexpr Vector2 dot{0.5f, 0.22f};
    constexpr float halfStroke = 0.035f;
    const Vector2 fromDot = place - dot;
    const float radius = Distance(place, dot);
    float distance = radius - 2 * halfStroke;
    if (fromDot.y > std::abs(fromDot.x)) // The waves fill a right angle.
        for (const float wave : {0.2f, 0.36f, 0.52f})
            distance = std::min(distance, std::abs(radius - wave) - halfStroke);
    const float along = std::clamp((place.x + place.y - 0.3f) / 1.4f, 0.f, 1.f);
    const Vector2 onCross = Vector2(0.15f, 0.15f) + Vector2(0.7f, 0.7f) * along;
    return std::min(distance, Distance(place, onCross) - halfStroke);
}

/// White, with a dark edge that shows it on any ground.
Texture2D* MakeTexture()
{
    constexpr int size = 128;
    constexpr float edge = 0.03f;
    Image image{size, size, {}};
    image.pixels.resize(std::size_t(size) * size * 4);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const float distance = FindDistance({(x + 0.5f) / size, (y + 0.5f) / size});
            const auto cover = [&](float limit) { return std::clamp((limit - distance) * size, 0.f, 1.f); };
            std::uint8_t* pixel = &image.pixels[(std::size_t(y) * size + x) * 4];
            std::fill_n(pixel, 3, static_cast<std::uint8_t>(255 * cover(0)));
            pixel[3] = static_cast<std::uint8_t>(255 * cover(edge));
        }
    }
    return new Texture2D(image);
}

} // namespace

void NetworkErrorIcon::OnCreate()
{
    Overlay::drawing->Add(Bind<&NetworkErrorIcon::Draw>(this));
}

void NetworkErrorIcon::WhenDestroyed()
{
    Overlay::drawing->Remove(Bind<&NetworkErrorIcon::Draw>(this));
}

void NetworkErrorIcon::ShowErrorIcon(bool state, bool atRight)
{
    if (std::exchange(showing, state) == state)
        return;
    isAtRight = atRight;
    iconAnim = scaleAnim = 0;
}

void NetworkErrorIcon::Draw()
{
    if (!showing)
        return;
    if (!iconTexture)
        iconTexture = MakeTexture();
    // It fades in while it shrinks, and then pulses.
    const float opacity = EaseValue{EasingFunctions::EaseType::SineEaseIn}.Calculate(std::min(scaleAnim, 1.f), 1);
    const auto width = static_cast<float>(Screen::width);
    const float size = (1.5f + (1 - opacity) * 4) * width / (std::sin(iconAnim) + 17);
    const Vector2 center{isAtRight ? width - width / 16 : width / 16, static_cast<float>(Screen::height) - width / 16};
    Overlay::Rectangle({center.x - size / 2, center.y - size / 2, size, size}, {1, 1, 1, opacity}, iconTexture.Get());
    iconAnim = std::fmod(iconAnim + 4 * Time::unscaledDelta, 2 * std::numbers::pi_v<float>);
    scaleAnim += Time::unscaledDelta;
}

#include "player/NetworkErrorIcon.described.h"
