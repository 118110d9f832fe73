// Contact.h: what a component hears of two colliders that touch.
#pragma once

#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"

struct ContactPoint {
    REFLECTED(ContactPoint)

    Vector3 point;
    Vector3 normal; ///< from the other collider to this one
    /// Below zero as deep as they are inside each other.
    float separation = 0;
    Ref<Collider> thisCollider;
    Ref<Collider> otherCollider;
};

/// From the view of the object that is called.
struct Contact {
    REFLECTED(Contact)

    Ref<Collider> thisCollider;
    /// Null if it is gone, which ends a contact, too.
    Ref<Collider> collider;
    /// To which the other collider belongs. Null if it belongs to none.
    Ref<Rigidbody> body;
    std::vector<ContactPoint> points; ///< empty at the end
    Vector3 impulse;                  ///< that this step gave to this side, in newton seconds
    Vector3 relativeVelocity;         ///< with which the other side came, as seen from this one, in metres a second
};
