/*
 * Turns touches into the turn of a figure and the tilt and field of view of its camera. Update
 * reads the touches, which only change swing and target; it then moves turn and framing after them
 * by a part that depends on the time passed. A glide from one framing to another takes over
 * meanwhile and shuts touches out. Place then writes the result to the figure and the camera, so
 * it belongs after Update.
 */
#include "frontend/loadout/FigureView.h"

#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/graphics/Camera.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/widgets/motion/FloatHUDBase.h"

using Zub::InputManager;

namespace
{

/// What is done in that time of a way of which each sixtieth of a second does the same part.
float GetPart(float partOfFrame, float seconds)
{
    // Keeps the pace the same at any frame rate: a part of 0.05 gives 0.05 after 1/60 second and 1
    // - 0.95 * 0.95 = 0.0975 after 1/30.
    return 1 - std::pow(1 - partOfFrame, 60 * seconds);
}

/// Markers that float over the figure let it be turned all the same, and so does a dialog beside its contents.
bool IsInterfaceTouched()
{
    return std::ranges::any_of(UIRoot::GetActiveRoots(), [](const Ref<UIRoot>& root) {
        const UIElement* control = root->GetInputControl();
        return control && control != root.Get() && !control->GetSceneObject().GetComponentInParent<FloatHUDBase>();
    });
}

} // namespace

FigureFraming FigureView::FindCloseUp(std::string_view gear)
{
    const auto getLook = [](float fieldOfView, float tilt) {
        return FigureFraming{.fieldOfView = fieldOfView, .tilt = tilt, .closeness = 1};
    };
    // Any other name gets the last look.
    return gear == "face" || gear == "head" || gear == "helmet" ? getLook(11, -11.14f)
           : gear == "weapon"                                   ? getLook(11, -6.8f)
           : gear == "suit"                                     ? getLook(16, -4.8f)
           : gear == "pads"                                     ? getLook(16, 3)
                                                                : getLook(11, -7.7f);
}

void FigureView::Reset()
{
    turn = 180;
    // Otherwise a figure would go on turning with the swing given to the one before.
    swing = {};
    touch.reset();
    SetFraming(firstFraming, Pace::AtOnce);
}

void FigureView::SetFraming(const FigureFraming& newFraming, Pace pace)
{
    // A finger that is still down doesn't start a new touch, as UpdateTouch waits for one that
    // begins.
    touch.reset();
    pinch.reset();
    glide.reset();
    if (pace == Pace::Gliding)
        glide = {.from = framing, .to = newFraming};
    else
        framing = target = newFraming;
}

void FigureView::Update(bool readsTouches)
{
    // Unscaled, so the view still moves when the game's time is slowed or stopped.
    const float seconds = Time::unscaledDelta;
    // A tap is thus reported for a single Update.
    wasTapped = false;
    if (readsTouches && !glide) {
        ReadTouches();
    } else {
        touch.reset();
        pinch.reset();
    }

    // swing is the way still to go, of which each sixtieth of a second does 5%: of 100 degrees
    // first 5, then 4.75. So the figure runs on after the finger has left.
    const Vector2 move = swing * GetPart(0.05f, seconds);
    swing -= move;
    turn -= move.x;
    // Brings it into one full turn: -10 becomes 350, and 370 becomes 10.
    turn -= 360 * std::floor(turn / 360);
    if (glide) {
        constexpr float duration = 1; // In seconds.
        // Held to exactly 1, which the test for the end below relies on.
        glide->part = std::min(glide->part + seconds / duration, 1.f);
        const float part = Evaluate(Ease::InOutCubic, glide->part);
        framing = {.fieldOfView = Lerp(glide->from.fieldOfView, glide->to.fieldOfView, part),
                   .tilt = Lerp(glide->from.tilt, glide->to.tilt, part),
                   .closeness = Lerp(glide->from.closeness, glide->to.closeness, part)};
        // Lets the framing rest where the glide ends, with no older target to pull it away.
        target = framing;
        if (glide->part == 1)
            glide.reset();
        return;
    }
    target.tilt += move.y;
    framing.tilt = Lerp(framing.tilt, target.tilt, GetPart(0.9f, seconds));
    KeepWithinLimits();
    framing.fieldOfView = Lerp(framing.fieldOfView, target.fieldOfView, GetPart(1 / 30.f, seconds));
}

void FigureView::KeepWithinLimits()
{
    // 0 at the smallest field of view, 1 at the largest; the two limits must differ.
    const float part =
        std::clamp((framing.fieldOfView - limits.minFieldOfView) / (limits.maxFieldOfView - limits.minFieldOfView), 0.f, 1.f);
    // The wider the view, the less room to tilt, until only farTilt is left. With tilts from -12
    // to 8 and a farTilt of -4, halfway allows -8 to 2. std::clamp needs the lowest not to exceed
    // the highest.
    const float lowest = Lerp(limits.minTilt, limits.farTilt, part);
    const float highest = Lerp(limits.maxTilt, limits.farTilt, part);
    // The target is held as well, or a drag past the limit would have to be undone before the tilt
    // moved back.
    for (float* tilt : {&framing.tilt, &target.tilt})
        *tilt = std::clamp(*tilt, lowest, highest);
}

void FigureView::Place(Transform& figure, Camera& camera) const
{
    figure.SetRotation(Quaternion::Euler({0, turn, 0}));
    Transform& place = camera.GetTransform();
    // Only the tilt is replaced; the camera keeps its other two angles.
    const Vector3 angles = place.GetLocalRotation().GetEuler();
    place.SetLocalRotation(Quaternion::Euler({framing.tilt, angles.y, angles.z}));
    camera.fieldOfView = framing.fieldOfView;
}

// ---- Touches

void FigureView::ReadTouches()
{
    // An ended touch stays for one Update, then goes.
    if (touch && touch->hasEnded)
        touch.reset();
    // Comes first, since UpdateTouch chooses its fingers by whether there is a pinch.
    UpdatePinch();
    UpdateTouch();
}

void FigureView::UpdatePinch()
{
    constexpr float smallestDistance = 10; // In pixels.

    const bool areTwo = InputManager::TouchCount() == 2 && InputManager::TouchActive(0) && InputManager::TouchActive(1);
    const float distance = areTwo ? Distance(InputManager::TouchPosition(0), InputManager::TouchPosition(1)) : 0;
    if (!areTwo)
        pinch.reset();
    else if (!pinch && distance > smallestDistance && !IsInterfaceTouched())
        pinch = {.distance = distance, .fieldOfView = framing.fieldOfView};
    // Measured from the start of the pinch, so errors don't add up: begun at 100 pixels with a
    // field of 30, fingers 150 apart give 20. A distance of 0 would divide by zero.
    if (pinch && distance > 0)
        target.fieldOfView = std::clamp(pinch->fieldOfView * pinch->distance / distance, limits.minFieldOfView, limits.maxFieldOfView);
}

void FigureView::UpdateTouch()
{
    constexpr float longestTap = 10;          // In pixels.
    constexpr Vector2 swingOfScreen{500, 15}; // By a finger that crosses it.

    const std::array fingers{InputManager::FingerID(0), pinch ? InputManager::FingerID(1) : -1};
    const Vector2 position = pinch ? (InputManager::TouchPosition(0) + InputManager::TouchPosition(1)) / 2 : InputManager::TouchPosition(0);
    if (!InputManager::TouchActive(0)) {
        // A finger lifted without a drag or a change of fingers was a tap.
        wasTapped = touch && !touch->isDragging && !touch->hasPinched;
        if (touch)
            touch->hasEnded = true;
        return;
    }
    if (!touch) {
        // Only a new finger counts, not one that began on a control and slid off it.
        if (InputManager::TouchBegan(0) && !IsInterfaceTouched())
            touch = {.fingers = fingers, .start = position, .position = position};
        return;
    }
    // Between one finger and the middle of two the position jumps; starting afresh keeps that jump
    // out of the swing.
    if (touch->fingers != fingers) { // It goes on from where these are.
        touch->fingers = fingers;
        touch->hasPinched = true;
        touch->start = touch->position = position;
    }
    const Vector2 move = position - std::exchange(touch->position, position);
    // Taken as a share of the screen, so resolution doesn't matter: half the width adds 250
    // degrees.
    if (touch->isDragging)
        swing += Vector2{move.x / float(Screen::width) * swingOfScreen.x, move.y / float(Screen::height) * swingOfScreen.y};
    else
        touch->isDragging = Distance(position, touch->start) > longestTap;
}
