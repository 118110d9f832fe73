// XUIElementTransitionHelper.h: slides elements onto the screen and off it, together.
//
//     panels.Add({.uiRoot = header, .orientation = Orientation::Vertical, .duration = 0.25f, .stateOff = {.offset = -80}});
//     panels.SetOffScreen();
//     panels.TransitionOnScreen();
#pragma once

#include <memory>
#include <vector>

#include "engine/Callback.h"
#include "engine/Object.h"
#include "timeline/EaseValue.h"

class UIElement;

/// Its owner calls Update in each frame; without that, everything stands still. Times are in seconds of the game.
class XUIElementTransitionHelper
{
public:
    enum class Orientation { None, Horizontal, Vertical }; ///< None only takes its time, and calls
    struct StateData {
        float offset = 0;             ///< of the element, in layout units
        float delay = 0;              ///< before it moves there
        Callback<void()> action = {}; ///< in the next update after it has arrived
        EasingFunctions::EaseType animation = EasingFunctions::EaseType::Linear;
    };
    struct Item {
        Ref<UIElement> uiRoot = {};
        Orientation orientation = Orientation::None;
        float duration = 1;
        StateData stateOff = {};
        StateData stateOn = {};
        Callback<void(float share)> actionTransition = {}; ///< how far it is on the screen, from 0 to 1
    };

    void Add(Item item) { items.push_back(std::make_shared<Move>(std::move(item))); }
    void Clear() { items.clear(); }

    /// At once. Moves end without their actions.
    void SetOffScreen() { Set(false); }
    void SetOnScreen() { Set(true); }
    /// From where each is now, after the delay.
    void TransitionOffScreen(float groupDelay = 0) { Start(false, groupDelay); }
    void TransitionOnScreen(float groupDelay = 0) { Start(true, groupDelay); }
    /// When the other group, which begins to go the opposite way now, has done so.
    void TransitionOffScreen(const XUIElementTransitionHelper& waitFor) { Start(false, waitFor.GetDurationOnScreen()); }
    void TransitionOnScreen(const XUIElementTransitionHelper& waitFor) { Start(true, waitFor.GetDurationOffScreen()); }

    /// With the delays of its items.
    float GetDurationOffScreen() const { return GetDuration(false); }
    float GetDurationOnScreen() const { return GetDuration(true); }
    bool GetTransitionIsActive() const;

    void Update();

private:
    struct Move {
        explicit Move(Item item) : item(std::move(item)) {}

        const StateData& GetState(bool isOn) const { return isOn ? item.stateOn : item.stateOff; }
        float GetOffset() const;
        void SetOffset(float value) const;
        void Update();

        Item item;
        bool isMoving = false;
        bool toOnScreen = false;
        float startOffset = 0;
        float timer = 0; ///< below 0 during the delay
        Callback<void()> queuedAction;
    };

    void Set(bool isOn);
    void Start(bool isOn, float groupDelay);
    float GetDuration(bool isOn) const;

    std::vector<std::shared_ptr<Move>> items;
    float delay = 0;
};
