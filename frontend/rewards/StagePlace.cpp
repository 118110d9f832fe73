/*
 * Keeps the 3D scenes of panels apart by giving each a numbered place in the world, and centres
 * weapons in such a scene. The numbers come from a shared list of flags: the constructor takes the
 * lowest free one, and the destructor frees it for the next.
 */
#include "frontend/rewards/StagePlace.h"

#include "core/Helper.h"
#include "engine/GlobalState.h"
#include "engine/SceneObject.h"

namespace
{

Global<std::vector<bool>> takenPlaces;

} // namespace

StagePlace::StagePlace()
{
    // If none is free, find gives the end, so the index equals the size and the list grows by one.
    // With the flags true, false, true the index is 1.
    index = static_cast<std::size_t>(std::ranges::find(*takenPlaces, false) - takenPlaces->begin());
    if (index == takenPlaces->size())
        takenPlaces->push_back(false);
    (*takenPlaces)[index] = true;
}

StagePlace::~StagePlace()
{
    if (index < takenPlaces->size()) // Another world may have begun.
        (*takenPlaces)[index] = false;
}

void StagePlace::Hold(Transform& stage) const
{
    constexpr float distance = 100; ///< in metres: cameras see half as far

    const Vector3 scale = stage.GetParent() ? stage.GetParent()->GetWorldScale() : Vector3::one;
    // Undoes the parent's scale: under a parent scaled by 2, the stage gets 0.5. A scale of zero,
    // as of a collapsed panel, can't be divided by and leaves the stage as it is.
    if (scale.x > 0 && scale.y > 0 && scale.z > 0)
        stage.SetLocalScale({1 / scale.x, 1 / scale.y, 1 / scale.z});
    stage.SetPosition({distance * float(index), 3000, 0});
}

void PlaceWeapon(SceneObject& model, SceneObject* second, Transform& place)
{
    const SceneObject* pivot = Helper::FindInChildren(&model, "locator_Pivot_body");
    // Measured in the model's own space, so it still holds after the rotation and scale are reset
    // below. Without a locator the model's origin is the middle.
    const Vector3 shift = pivot ? -model.GetTransform().InverseTransformPoint(pivot->GetTransform().GetPosition()) : Vector3::zero;
    for (SceneObject* each : {&model, second}) {
        if (!each)
            continue;
        Transform& transform = each->GetTransform();
        transform.SetParent(&place, false);
        // The second model keeps its own offset, so that a pair stays together.
        transform.SetLocalPosition(each == &model ? shift : transform.GetLocalPosition() + shift);
    }
    model.GetTransform().SetLocalRotation(Quaternion::identity);
    model.GetTransform().SetLocalScale(Vector3::one);
}
