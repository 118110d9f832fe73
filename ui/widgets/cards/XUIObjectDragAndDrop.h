// XUIObjectDragAndDrop.h: lets the player drag a card from a list into a slot.
//
// It's on the object that the player seems to drag, which is hidden otherwise. The screen moves that, and shows which slot is meant.
#pragma once

#include "engine/Callback.h"
#include "engine/SceneObject.h"

class UIElement;

class XUIObjectDragAndDrop final : public Component
{
    REFLECTED_OBJECT(XUIObjectDragAndDrop)

public:
    /// After which a press in a list begins to drag, in seconds.
    static constexpr float initiateDragClickDelay = 0.25f;

    struct DropTarget {
        DropTarget(UIElement& ui, std::string userGroup, std::int32_t userData);

        Ref<UIElement> ui;
        // Whatever the screen wants to know again.
        std::string userGroup;
        std::int32_t userData;
        Rect rect; ///< where it is on its root; it isn't measured again
    };
    /// In each frame, with the finger's place in the coordinates of the targets' root, and the target there or null.
    using OnTrack = Callback<void(Vector2 position, const DropTarget* target)>;
    /// Once, with the target or null.
    using OnRelease = Callback<void(const DropTarget* target)>;

    /// Goes on with the finger that is down. Nothing happens during another drag, or without targets. If the finger moves already, it
    /// needn't go some way first.
    void StartDrag(std::vector<DropTarget> targets, OnTrack onTrack, OnRelease onRelease, bool dragAlreadyStarted = false);
    bool GetIsActive() const { return state != State::Idle; }
    Vector2 GetStartPosition() const { return startPosition; }
    Vector2 GetTouchInUI() const;
    /// Ends it and tells nobody.
    void CleanUp();

    void WhenCreated() override;
    void EachFrame() override;

private:
    enum class State { Idle, Waiting, Dragging };

    /// Of those under the point, the one whose middle is nearest; or null.
    const DropTarget* FindTarget(Vector2 point) const;
    void Track(Vector2 position);
    void Release(const DropTarget* target);

    State state = State::Idle;
    std::vector<DropTarget> dropTargets;
    OnTrack onTrackAction;
    OnRelease onReleaseAction;
    std::int32_t finger = -1;
    Vector2 startPosition;
    float waitDragDelta = 0; ///< how far the finger must go first, in scaled units
    const DropTarget* highlighted = nullptr;
};
