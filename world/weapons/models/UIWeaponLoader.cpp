/*
 * Loads a weapon for a menu, makes one instance or a pair, and reports them to a callback. Each
 * load releases the one before and gets a Request, which the loader and the running coroutine
 * share. ReleaseWeaponBlocking marks it as over, and a load that wakes up later sees this and
 * stops. The flags isLoading and isLoaded decide how the factory is unloaded.
 */
#include "world/weapons/models/UIWeaponLoader.h"

#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "player/ProfileManager.h"
#include "world/weapons/models/WeaponFactory.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

/// Beside the first one of the pair, as its model has it.
void SetupDualWieldUITransform(const SceneObject& primary, const SceneObject& secondary)
{
    // Without such a locator, a fixed offset and turn are used. The locator's scale is not taken
    // over.
    const SceneObject* place = Helper::FindInChildren(&primary, "locator_DummyGun");
    Transform& transform = secondary.GetTransform();
    transform.SetLocalPosition(place ? place->GetTransform().GetLocalPosition() : Vector3(-0.11f, -0.064f, -0.061f));
    transform.SetLocalRotation(place ? place->GetTransform().GetLocalRotation() : Quaternion::Euler(0, 20, 90));
    transform.SetLocalScale({1, 1, 1});
}

} // namespace

Task<> UIWeaponLoader::LoadBaseWeaponAsync(const std::string& fid, Completed onComplete)
{
    return Load(WeaponFactory::EncodeAssetKey(fid), std::move(onComplete));
}

Task<> UIWeaponLoader::LoadBaseOrProfileWeaponAsync(const std::string& fid, Completed onComplete)
{
    const ProfileManager& player = *ProfileManager::Instance();
    // The player's id goes into the key only if he has the card. Otherwise that argument is empty
    // text.
    return Load(WeaponFactory::EncodeAssetKey(fid, player.HasCard(fid) ? player.GetUID().Text() : ""), std::move(onComplete));
}

Task<> UIWeaponLoader::Load(const std::string& assetKey, Completed onComplete)
{
    ReleaseWeaponBlocking();
    request = std::make_shared<Request>();
    // Without a key the factory stays null, and the callback gets two nulls.
    if (!assetKey.empty())
        request->factory = GameAssetManager::Instance()->GetAssetFactory(assetKey, GameAssetManager::assetContextGameSessionAll);
    return Load(request, std::move(onComplete));
}

// The routine is static and holds the request itself, so it can finish even if the loader has
// dropped the request or is gone.
Task<> UIWeaponLoader::Load(std::shared_ptr<Request> request, Completed onComplete)
{
    SceneObject* primary = nullptr;
    SceneObject* secondary = nullptr;
    if (request->factory && !request->isOver) {
        // This is set before the wait, so that a release in the meantime takes the branch for an
        // unfinished load.
        request->isLoading = true;
        const auto load = request->factory->Load();
        if (load->KeepWaiting())
            co_await load;
        // The release has already asked the factory to unload, so nothing is made or reported
        // here.
        if (request->isOver)
            co_return;
        request->isLoading = false;
        request->isLoaded = true;
        primary = Instantiate(*request);
        const auto weapon = std::dynamic_pointer_cast<WeaponFactory>(request->factory);
        if (primary && weapon && weapon->IsDualWield())
            secondary = Instantiate(*request);
        if (secondary)
            SetupDualWieldUITransform(*primary, *secondary);
    }
    if (onComplete && !request->isOver)
        onComplete(primary, secondary);
}

SceneObject* UIWeaponLoader::Instantiate(Request& request)
{
    auto* weapon = dynamic_cast<WeaponInstance*>(request.factory->Instantiate());
    if (!weapon)
        return nullptr;
    weapon->FindPivots();
    // The release destroys what is listed here, and the order gives the indices: 0 is the first
    // weapon, 1 the second of a pair.
    request.weapons.emplace_back(weapon);
    return &weapon->GetSceneObject();
}

void UIWeaponLoader::ReleaseWeaponBlocking()
{
    // The request is detached first, so from here on the getters find nothing.
    const auto old = std::exchange(request, nullptr);
    if (!old)
        return;
    old->isOver = true;
    // The instances go before the assets that they were made from.
    for (const Ref<WeaponInstance>& weapon : old->weapons)
        if (weapon)
            World::Destroy(&weapon->GetSceneObject());
    // If neither flag is set, the load never began and there is nothing to unload.
    if (old->isLoading)
        old->factory->Unload(); // Once it is loaded.
    else if (old->isLoaded)
        old->factory->BlockingUnload();
}

SceneObject* UIWeaponLoader::GetWeaponObject(int index) const
{
    const WeaponInstance* weapon = GetWeaponInstance(index);
    return weapon ? &weapon->GetSceneObject() : nullptr;
}

WeaponInstance* UIWeaponLoader::GetWeaponInstance(int index) const
{
    // The test for a negative index must come before the cast, which would turn it into a huge
    // one.
    const bool isThere = request && index >= 0 && static_cast<std::size_t>(index) < request->weapons.size();
    return isThere ? request->weapons[index].Get() : nullptr;
}
