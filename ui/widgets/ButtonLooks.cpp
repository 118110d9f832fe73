/*
 * Reads, changes and restores the look of one element for the states of a button. A constructor
 * stores the look it finds as the original and, for sprites, visibility, activity and scale, also
 * fills the four states with it, so a state that nobody sets looks unchanged. Colours differ: a
 * state without a value shows a base colour, which may move away from the original. Apply shows
 * one state; Revert brings back the original but leaves the states as they are.
 */
#include "ui/widgets/ButtonLooks.h"

#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

Color GetColour(UIElement& element)
{
    if (const auto* border = CastTo<UIBorder>(&element))
        return border->GetVertexColour();
    if (const auto* image = CastTo<UIImage>(&element))
        return image->GetVertexColour();
    if (const auto* text = CastTo<UITextBlock>(&element))
        return text->GetFontColour();
    // For an element of another kind, so FXColourItem then has black as both its original and its
    // base.
    return Color::black;
}

FXAtlasItem::AtlasState GetSprite(UIElement& element)
{
    if (const auto* border = CastTo<UIBorder>(&element))
        return {border->GetAtlas(), border->GetAtlasSprite()};
    if (const auto* image = CastTo<UIImage>(&element))
        return {image->GetAtlas(), image->GetAtlasSprite()};
    return {};
}

void SetSprite(UIElement& element, const FXAtlasItem::AtlasState& state)
{
    if (auto* border = CastTo<UIBorder>(&element)) {
        border->SetAtlas(state.atlas);
        border->SetAtlasSprite(state.sprite);
    } else if (auto* image = CastTo<UIImage>(&element)) {
        image->SetAtlas(state.atlas);
        image->SetAtlasSprite(state.sprite);
    }
}

void ShowPressed(UIElement& element, ButtonState state)
{
    if (auto* border = CastTo<UIBorder>(&element))
        border->SetMaterialPressed(state != ButtonState::Default);
}

} // namespace

// ---- Colours

FXColourItem::FXColourItem(UIElement& target) : FXItemBase(target), original(GetColour(target)), colour(original) {}

void FXColourItem::Apply(ButtonState state)
{
    // A state without a value gets mode None, which leaves the base colour. With a scaler of 0.5,
    // a base of {0.8, 0.4, 0.2, 1} gives {0.4, 0.2, 0.1, 1}. Results above 1 aren't clamped here.
    const ColourState shown = states[state].value_or(ColourState());
    Color next = colour;
    if (shown.mode == ColourState::Mode::Preset)
        next = shown.preset;
    else if (shown.mode == ColourState::Mode::Scaler)
        next = {colour.r * shown.scaler, colour.g * shown.scaler, colour.b * shown.scaler, colour.a};
    SafeUI::SetColourGeneric(targetUI, next);
    ShowPressed(*targetUI, state);
}

void FXColourItem::Revert()
{
    SafeUI::SetColourGeneric(targetUI, original);
}

void FXColourItem::Refresh()
{
    // Reads what the element shows now, so call it while no scaler is applied: a colour already
    // doubled by a scaler of 2 would become the base and be doubled again.
    colour = GetColour(*targetUI);
}

bool FXColourItem::SetState(ButtonState state, Color preset)
{
    std::optional<ColourState>& changed = states[state];
    if (!changed || (changed->mode == ColourState::Mode::Preset && changed->preset == preset))
        return false;
    changed = preset;
    return true;
}

// ---- Sprites

FXAtlasItem::FXAtlasItem(UIElement& target) : FXItemBase(target), original(GetSprite(target))
{
    for (AtlasState& state : states)
        state = original;
}

void FXAtlasItem::Apply(ButtonState state)
{
    SetSprite(*targetUI, states[state]);
    ShowPressed(*targetUI, state);
}

void FXAtlasItem::Revert()
{
    SetSprite(*targetUI, original);
}

bool FXAtlasItem::Set(ButtonState state, const std::string& sprite, UIAtlas* atlas)
{
    AtlasState& changed = states[state];
    const AtlasState next{atlas ? Ref(atlas) : changed.atlas, sprite};
    return std::exchange(changed, next) != next;
}

bool FXAtlasItem::Set(const std::string& sprite, UIAtlas* atlas)
{
    bool isChanged = false;
    for (std::size_t i = 0; i < ButtonStateCount; ++i)
        isChanged |= Set(static_cast<ButtonState>(i), sprite, atlas);
    // The element is compared on its own, as its sprite may differ from the states even when none
    // of them changed.
    const AtlasState shown = GetSprite(*targetUI), next{atlas ? Ref(atlas) : shown.atlas, sprite};
    if (shown == next)
        return isChanged;
    SetSprite(*targetUI, next);
    return true;
}

// ---- The others

FXVisibilityItem::FXVisibilityItem(UIElement& target) : FXItemBase(target), original(target.GetVisibility())
{
    states.values.fill(original);
}

FXActiveStateItem::FXActiveStateItem(UIElement& target) : FXItemBase(target), original(target.GetSceneObject().IsActiveSelf())
{
    states.values.fill(original);
}

FXScaleItem::FXScaleItem(UIElement& target) : FXItemBase(target), original(target.GetScale())
{
    states.values.fill(original);
}

FXTweenScaleItem::FXTweenScaleItem(UIElement& target) : FXItemBase(target), original(target.GetScale())
{
    states.values.fill(original);
}

void FXTweenScaleItem::Apply(ButtonState state)
{
    // Two tweens would both drive the scale, so the old one ends first. The new one starts from
    // the present scale: a press interrupted at 0.95 goes back from there without a jump.
    tween.Cancel();
    tween = Tween::Start<Vector2>(targetUI->GetSceneObject(), {.from = targetUI->GetScale(),
                                                               .to = states[state],
                                                               .duration = time,
                                                               .delay = delay,
                                                               .ease = state == ButtonState::Pressed ? easeToPressed : easeFromPressed,
                                                               .time = TweenTime::Real,
                                                               .step = Bind<&UIElement::SetScale>(targetUI.Get())});
}

void FXTweenScaleItem::Revert()
{
    // A running tween would overwrite the restored scale at its next step.
    tween.Cancel();
    targetUI->SetScale(original);
}
