/*
 * Casts the shot's ray again and, if it meets this very crate, pushes it at the point of the hit,
 * so a push off its centre also turns it.
 */
#include "exhibits/range/WoodenCrate.h"

#include "engine/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"

bool WoodenCrate::Hit(const Ray& line)
{
    const std::optional<CastHit> hit = Physics::Cast(line, 200);
    if (hit && &hit->collider->GetSceneObject() == &GetSceneObject())
        GetSceneObject().RequireComponent<Rigidbody>().AddForceAtPosition(line.direction * 60, hit->point, ForceMode::Impulse);
    return false;
}

#include "exhibits/range/WoodenCrate.described.h"
