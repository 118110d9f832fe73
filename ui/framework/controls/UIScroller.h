// UIScroller.h: what the touches of a root need to know of a scroll viewer.
#pragma once

#include "engine/Math.h"

/// A control that takes over touches that move on the controls before it.
class UIScroller
{
public:
    virtual ~UIScroller() = default;

    /// The part of a touch's movement that counts: it may leave out what lies along an axis that doesn't scroll.
    virtual Vector2 GetScrollMovement(Vector2 movement) const { return movement; }
    /// While its content still moves from the last touch, it takes the next one at once.
    virtual bool IsMoving() const = 0;
    /// The mouse's wheel turns over it, by so many notches; away from the player is positive. False if there is nothing more to show there.
    virtual bool OnWheel(float /*notches*/) { return false; }
};
