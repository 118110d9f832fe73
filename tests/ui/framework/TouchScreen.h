// TouchScreen.h: an interface that can be touched, for tests.
#pragma once

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/panels/UIPanel.h"

/// Gives each of its children the whole place.
class Desk final : public UIPanel
{
    REFLECTED_OBJECT(Desk)

protected:
    Size MeasureOverride(Size available) override
    {
        VisitChildren([&](UIElement& child) { child.Measure(available); });
        return available;
    }
    Size ArrangeOverride(Size size) override
    {
        VisitChildren([&](UIElement& child) { child.Arrange({0, 0, size.width, size.height}); });
        return size;
    }
};

/// A control that notes down its touches, such as "click drag release". Drags only count once.
class Key final : public UIControl
{
    REFLECTED_OBJECT(Key)

public:
    void OnClick(Vector2 position) override { Note("click", position), UIControl::OnClick(position); }
    void OnDrag(Vector2 position) override { Note("drag", position); }
    void OnRelease(Vector2 position) override { Note("release", position), UIControl::OnRelease(position); }
    void OnLeave(Vector2 position) override { Note("leave", position), UIControl::OnLeave(position); }
    bool CanRaycastThrough() const override { return letsScroll; }

    std::string TakeNotes() { return std::exchange(notes, ""); }

    Vector2 last; ///< where the last event was
    bool letsScroll = true;

private:
    void Note(std::string_view event, Vector2 position)
    {
        last = position;
        if (!notes.ends_with(event))
            notes += notes.empty() ? event : fmt::format(" {}", event);
    }

    std::string notes;
};

/// Points are in root space, on a screen with a pixel for each unit.
struct TouchScreen : Interface {
    TouchScreen() : Interface(1136, 640), desk(AddDesk(*root)) { Zub::InputManager::Create(); }

    static Desk& AddDesk(UIRoot& to)
    {
        to.SetCameraUI(&SceneObject::Create("Camera").AddComponent<Camera>());
        return UIElement::Create<Desk>(&to);
    }

    /// In the middle of a desk, or that far from it.
    template<class T>
    static T& Add(UIElement& parent, Size size, Vector2 offset = {})
    {
        T& element = UIElement::Create<T>(&parent);
        element.SetWidth(size.width);
        element.SetHeight(size.height);
        element.SetOffset(offset);
        return element;
    }

    static void Send(TouchPhase phase, Vector2 point, int finger = 1)
    {
        Input::Send(Touch{.fingerId = finger, .position = {point.x, float(Screen::height) - point.y}, .phase = phase});
        World::Frame(0.1f);
    }
    static void Press(Vector2 point, int finger = 1)
    {
        Send(TouchPhase::Began, point, finger);
        Send(TouchPhase::Moved, point, finger); // The way to the first movement doesn't count.
    }
    static void Drag(Vector2 point, int finger = 1) { Send(TouchPhase::Moved, point, finger); }
    static void Lift(Vector2 point, int finger = 1)
    {
        Send(TouchPhase::Ended, point, finger);
        World::Frame(0.1f);
    }
    static void Tap(Vector2 point, int finger = 1)
    {
        Press(point, finger);
        Lift(point, finger);
    }

    static constexpr Vector2 middle{568, 320};
    Desk& desk;
};
