/*
 * Slides bars by their vertical offset and shows glows by the room they have. The state of a slide
 * lives in the positioner alone: offset 0 is in place, hiddenOffset is out, and a running tween on
 * its object means it's moving.
 */
#include "frontend/cards/BarParts.h"

#include "engine/Tween.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIBorder.h"

namespace
{

constexpr float hiddenOffset = 200; ///< layout units below its place

} // namespace

void BarParts::StartSlide(UIElement* positioner, bool toVisible)
{
    if (!positioner)
        return;
    SceneObject& object = positioner->GetSceneObject();
    // Two tweens would both write the offset, so the older one goes first. The new one runs from
    // end to end, not from the present offset.
    Tween::Cancel(object);
    Tween::Start<float>(object, {.from = toVisible ? hiddenOffset : 0,
                                 .to = toVisible ? 0 : hiddenOffset,
                                 .duration = 0.5f,
                                 .ease = Ease::InOutCubic,
                                 .time = TweenTime::Real,
                                 .step = Bind(positioner, [](UIElement& self, float y) { self.SetOffset({0, y}); })});
}

void BarParts::SetSlide(UIElement* positioner, bool visible)
{
    if (!positioner)
        return;
    Tween::Cancel(positioner->GetSceneObject());
    positioner->SetOffset({0, visible ? 0 : hiddenOffset});
}

bool BarParts::IsSliding(const UIElement* positioner)
{
    return positioner && Tween::IsRunning(positioner->GetSceneObject());
}

bool BarParts::IsSlidIn(const UIElement* positioner)
{
    // The limit is an offset of 100. A missing positioner counts as in.
    return !positioner || positioner->GetOffset().y <= hiddenOffset / 2;
}

void BarParts::Glow::Follow(const UIElement& filled, std::initializer_list<UIBorder*> borders)
{
    const float newWidth = filled.GetRenderSize().width;
    // Stores the new width and stops if it's the old one. The initial -1 lets the first real width
    // through.
    if (std::exchange(width, newWidth) == newWidth)
        return;
    for (UIBorder* border : borders) {
        if (!border)
            continue;
        const auto needed = static_cast<float>(border->GetBorder().GetHorizontal() + border->GetMargin().GetHorizontal());
        // Borders and margins are in layout units, the width in pixels: 24 units at a scalar of 2
        // need 48 pixels.
        const bool hasRoom = width >= needed * UIManager::GetDefinitionScalar();
        border->SetVisibility(hasRoom ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
    }
}
