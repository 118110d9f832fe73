/*
 * Puts a copy of one template at each of the places, after its asset has been loaded. WhenStarted
 * gets the factory that SetUp and MakeTarget then use, and WhenDestroyed unloads it.
 */
#include "exhibits/range/TargetStand.h"

#include "content/GameAssetManager.h"
#include "engine/Assets.h"

void TargetStand::WhenStarted()
{
    factory = GameAssetManager::Instance()->GetAssetFactory("PF:" + target, GameAssetManager::assetContextGameSessionAll);
    StartRoutine(SetUp());
}

Task<> TargetStand::SetUp()
{
    if (factory->AssetExists())
        co_await factory->Load();
    for (const Vector3& place : places)
        if (SceneObject* copy = MakeTarget()) {
            // The parent comes first, as the place is counted from the stand and not from the
            // world.
            copy->GetTransform().SetParent(&GetTransform(), false);
            copy->GetTransform().SetLocalPosition(place);
        }
}

SceneObject* TargetStand::MakeTarget() const
{
    if (const IGameAssetInstance* copy = factory->Instantiate())
        return &copy->GetRoot();
    const auto* original = Assets::Load<SceneObject>(target); // Without a server there are no packs, only the package.
    return original ? &World::Instantiate(*original) : nullptr;
}

void TargetStand::WhenDestroyed()
{
    // The factory is still null if the stand goes before it has started.
    if (factory)
        factory->Unload();
}

#include "exhibits/range/TargetStand.described.h"
