// ButtonLooks.h: how one part of a button looks in each of its states.
#pragma once

#include "engine/Tween.h"
#include "ui/framework/element/UIElement.h"

class UIAtlas;

enum class ButtonState { Default, Pressed, Disabled, Selected };
inline constexpr std::size_t ButtonStateCount = 4;

template<class T>
class ForEachButtonState
{
public:
    T& operator[](ButtonState state) { return values[static_cast<std::size_t>(state)]; }
    const T& operator[](ButtonState state) const { return values[static_cast<std::size_t>(state)]; }
    auto begin() { return values.begin(); }
    auto end() { return values.end(); }

    std::array<T, ButtonStateCount> values = {};
};

/// The look that its element has when it's made is the one to which it's restored.
class FXItemBase
{
public:
    explicit FXItemBase(UIElement& target) : targetUI(&target) {}
    virtual ~FXItemBase() = default;

    virtual void Apply(ButtonState state) = 0;
    virtual void Revert() = 0;
    /// Takes the present look for the one that the states are derived from.
    virtual void Refresh() {}

    const Ref<UIElement> targetUI;
};

/// The vertex colour of a border or an image, or the colour of a text.
class FXColourItem final : public FXItemBase
{
public:
    /// By default the base colour.
    struct ColourState {
        enum class Mode { None, Preset, Scaler };

        ColourState() = default;
        ColourState(Color preset) : mode(Mode::Preset), preset(preset) {}
        /// Brightens the base colour. Its alpha stays.
        ColourState(float scaler) : mode(Mode::Scaler), scaler(scaler) {}

        Mode mode = Mode::None;
        Color preset;
        float scaler = 1;
    };

    explicit FXColourItem(UIElement& target);

    void Apply(ButtonState state) override;
    void Revert() override;
    void Refresh() override;
    void SetBase(Color base) { colour = base; }
    /// Returns whether that is a change. A state that always has the base colour keeps it.
    bool SetState(ButtonState state, Color preset);

    ForEachButtonState<std::optional<ColourState>> states;

private:
    const Color original;
    Color colour; ///< the base
};

/// The sprite of a border or an image.
class FXAtlasItem final : public FXItemBase
{
public:
    struct AtlasState {
        Ref<UIAtlas> atlas;
        std::string sprite;
        bool operator==(const AtlasState&) const = default;
    };

    explicit FXAtlasItem(UIElement& target);

    void Apply(ButtonState state) override;
    void Revert() override;
    /// For one state, which shows when it's applied. Without an atlas it keeps its own. These return whether anything changed.
    bool Set(ButtonState state, const std::string& sprite, UIAtlas* atlas = nullptr);
    /// For all, at once.
    bool Set(const std::string& sprite, UIAtlas* atlas = nullptr);

    ForEachButtonState<AtlasState> states;

private:
    const AtlasState original;
};

class FXVisibilityItem final : public FXItemBase
{
public:
    explicit FXVisibilityItem(UIElement& target);

    void Apply(ButtonState state) override { targetUI->SetVisibility(states[state]); }
    void Revert() override { targetUI->SetVisibility(original); }

    ForEachButtonState<UIElement::VisibilityType> states;

private:
    const UIElement::VisibilityType original;
};

class FXActiveStateItem final : public FXItemBase
{
public:
    explicit FXActiveStateItem(UIElement& target);

    void Apply(ButtonState state) override { targetUI->GetSceneObject().SetActive(states[state]); }
    void Revert() override { targetUI->GetSceneObject().SetActive(original); }

    ForEachButtonState<bool> states;

private:
    const bool original;
};

class FXScaleItem final : public FXItemBase
{
public:
    explicit FXScaleItem(UIElement& target);

    void Apply(ButtonState state) override { targetUI->SetScale(states[state]); }
    void Revert() override { targetUI->SetScale(original); }

    ForEachButtonState<Vector2> states;

private:
    const Vector2 original;
};

/// As FXScaleItem, but it goes there step by step.
class FXTweenScaleItem final : public FXItemBase
{
public:
    explicit FXTweenScaleItem(UIElement& target);
    ~FXTweenScaleItem() override { tween.Cancel(); }

    void Apply(ButtonState state) override;
    void Revert() override;

    ForEachButtonState<Vector2> states;
    float time = 0.2f;  ///< in seconds
    float delay = 0.1f; ///< in seconds
    Ease easeToPressed = Ease::OutCubic;
    Ease easeFromPressed = Ease::InCubic;

private:
    const Vector2 original;
    Tween tween;
};
