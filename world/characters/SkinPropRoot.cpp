/*
 * Moves a prop from its part to a named bone, arranges medals in rows on two sides, and destroys a
 * moved prop together with its part, which is no longer its parent.
 */
#include "world/characters/SkinPropRoot.h"

#include "engine/World.h"
#include "world/characters/CharacterAvatarRoot.h"

void SkinPropRoot::OnAdd(CharacterAvatarRoot& avatar)
{
    Transform* bone = reparentRoot && !reparented && !parentBoneID.empty() ? avatar.FindBone(parentBoneID) : nullptr;
    if (!bone)
        return;
    Transform& prop = reparentRoot->GetTransform();
    // Read before the change of parent and written back after it, so the same offset now counts
    // from the bone.
    const Vector3 position = prop.GetLocalPosition();
    const Quaternion rotation = prop.GetLocalRotation();
    prop.SetParent(bone);
    prop.SetLocalPosition(position);
    prop.SetLocalRotation(rotation);
    reparented = true;
}

void SkinPropRoot::PositionMedal(int medal) const
{
    if (!reparentRoot)
        return;
    constexpr int perSide = 11;
    const bool isFirstSide = medal < perSide;
    const int i = isFirstSide ? medal : medal - perSide;
    // Rows hold 4, 3 and 4 medals. Medal 16 has i = 5, row 1 and column 10 - 7 = 3, so x is 0.013
    // + 0.063 = 0.076 and y is 0.078.
    const int row = i <= 3 ? 0 : i <= 6 ? 1 : 2;
    const auto column = static_cast<float>(2 * i - 7 * row); // Those of the middle row stand between the others.
    const float side = isFirstSide ? 1.f : -1.f;

    Transform& prop = reparentRoot->GetTransform();
    prop.SetLocalPosition({(isFirstSide ? -0.035f : 0.013f) - side * 0.021f * column, 0.12f - 0.042f * static_cast<float>(row),
                           0.155f - 0.2f * std::pow(0.1f * column, 4.f) + 0.01f * static_cast<float>(row)});
    prop.SetLocalRotation(Quaternion::Euler({-25, -3 - side * 0.6f * column * column, 0}));
    prop.SetLocalScale({0.6f, 0.6f, 0.6f});
}

void SkinPropRoot::WhenDestroyed()
{
    if (reparented)
        World::Destroy(reparentRoot);
}

#include "world/characters/SkinPropRoot.described.h"
