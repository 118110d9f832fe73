/*
 * Loads the target's asset once, then puts one copy at each place below this object, and unloads
 * the asset when the stand is destroyed.
 */
#include "program/range/TargetStand.h"

#include "content/GameAssetManager.h"

void TargetStand::WhenStarted()
{
    factory = GameAssetManager::Instance()->GetAssetFactory(target, GameAssetManager::assetContextGameSessionAll);
    if (factory)
        StartRoutine(SetUp());
}

Task<> TargetStand::SetUp()
{
    co_await factory->Load();
    for (const Vector3& place : places)
        if (const IGameAssetInstance* copy = factory->Instantiate()) {
            Transform& transform = copy->GetRoot().GetTransform();
            // The parent comes first, because the place is meant relative to the stand.
            transform.SetParent(&GetTransform(), false);
            transform.SetLocalPosition(place);
        }
}

void TargetStand::WhenDestroyed()
{
    if (factory)
        factory->Unload();
}

#include "program/range/TargetStand.described.h"
