/*
 * Draws a busy sign over the screen. The optional centre is also the state that tells whether it
 * shows: the first start adds Draw to the overlay, later ones only move the centre, and a stop
 * removes it, so Draw is added at most once.
 */
#include "platform/ActivityIndicatorView.h"

#include "engine/Time.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "engine/platform/MessageBox.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

Global<std::optional<Vector2>> center; ///< while it shows

/// A ring of dots, round which the brightest one runs once a second.
void Draw()
{
    if (MessageBox::GetTop())
        return; // It would lie on the question, if it began later.
    constexpr int dots = 12;
    const float radius = Screen::height / 24.f;
    const float size = radius / 4;
    const Vector2 middle{(*center)->x * Screen::width, (*center)->y * Screen::height};
    for (int i = 0; i < dots; ++i) {
        const float place = float(i) / dots;
        const float angle = place * 2 * std::numbers::pi_v<float>;
        // Dot 0 is at the top and the others follow clockwise, as y grows downwards.
        const Vector2 corner = middle + Vector2{std::sin(angle), -std::cos(angle)} * radius - Vector2{size, size} / 2;
        // The time since the bright spot passed this dot, from 0 to 1. At time 10.5 dot 3, at
        // place 0.25, has age 0.25 and an opacity of about 0.79. Adding 1 keeps the value positive
        // near time zero.
        const auto age = static_cast<float>(std::fmod(Time::unscaledTime + 1 - place, 1));
        Overlay::Rectangle({corner.x, corner.y, size, size}, {1, 1, 1, 1 - 0.85f * age});
    }
}

} // namespace

void ActivityIndicatorView::StartActivityIndicator(float sx, float sy)
{
    if (!*center)
        Overlay::drawing->Add(Bind(&Draw));
    center = Vector2{sx, sy};
}

void ActivityIndicatorView::StartActivityIndicator(const UIElement& place)
{
    // Brings the layout up to date first, or the rectangle could be an old one.
    if (UIRoot* root = place.GetRoot())
        root->UpdateUI();
    const Vector2 middle = UIHelper::GetRegionRect(place).GetCenter();
    const Size screen = UIManager::GetAspectCorrectReferenceSize();
    StartActivityIndicator(middle.x / screen.width, middle.y / screen.height);
}

void ActivityIndicatorView::StopActivityIndicator()
{
    if (*center)
        Overlay::drawing->Remove(Bind(&Draw));
    center = std::nullopt;
}
