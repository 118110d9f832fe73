// What a brain's figure carries, and the news that its actions send each other.
#include "ai/body/BrainBody.h"
#include "ai/brain/AIBrain.h"
#include "ai/hits/ShieldDestruction.h"
#include "core/ObjectPoolManager.h"
#include "world/characters/CharController.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/Props.h"
#include "world/weapons/WeaponController.h"

WeaponController* AIBrain::GetWeapon() const
{
    const CharController* figure = OwnerChar();
    return figure ? figure->GetWeapon() : nullptr;
}

void AIBrain::ReloadWeapon(int clipSize)
{
    if (WeaponController* weapon = GetWeapon())
        weapon->Reload(clipSize);
}

void AIBrain::ReparentWeapon(Transform& newParent)
{
    WeaponController* weapon = GetWeapon();
    if (!weapon)
        return;
    Transform& place = weapon->GetTransform();
    place.SetParent(&newParent);
    // Minus the tip's offset puts the tip, not the grip, on the new parent's origin: a tip at (0,
    // 0, 0.5) moves the weapon to (0, 0, -0.5). This holds for a locator directly below the
    // weapon, and because the rotation becomes identity.
    place.SetLocalPosition(weapon->weaponTipLocator ? -weapon->weaponTipLocator->GetLocalPosition() : Vector3());
    place.SetLocalRotation(Quaternion::identity);
}

int AIBrain::GetShotsLeft() const
{
    const WeaponController* weapon = GetWeapon();
    // 0 means an empty clip as well as no weapon.
    return weapon ? weapon->currentClipAmmo : 0;
}

// ---- Props

SceneObject* AIBrain::AddPropObject(std::string_view propID, std::string_view attachToBoneID)
{
    // Without a spawner or with an empty ID no prop is made, and the caller gets null.
    SceneObject* prop = MarkUpSpawner() && !propID.empty() ? EnemyManager::Instance()->InstantiateProp(propID, true) : nullptr;
    if (!prop)
        return nullptr;
    CharController* figure = OwnerChar();
    Transform* bone = figure ? figure->GetAnimBone(attachToBoneID) : nullptr;
    // If there is no figure or no such bone, the prop hangs on the brain's own transform instead
    // of being dropped.
    prop->GetTransform().SetParent(bone ? bone : &GetTransform(), false);
    prop->GetTransform().SetLocalPosition({});
    prop->GetTransform().SetLocalRotation(Quaternion::identity);
    if (auto* visibility = prop->GetComponent<PropVisibility>())
        visibility->Initialise(IsPlayer());
    // The prop isn't entered in propObjects here. ClearPropObjects and GetShield work on that
    // list, which RegisterPropObject fills.
    return prop;
}

void AIBrain::RegisterPropObject(SceneObject& prop)
{
    // A prop is listed once, however often it is registered; otherwise ClearPropObjects would
    // destroy it twice.
    if (std::ranges::find(body->propObjects, &prop, &Ref<SceneObject>::Get) == body->propObjects.end())
        body->propObjects.emplace_back(&prop);
}

void AIBrain::DeRegisterPropObject(const SceneObject& prop)
{
    // This takes the prop off the list without destroying it, so it outlives ClearPropObjects.
    std::erase_if(body->propObjects, [&](const Ref<SceneObject>& each) { return each.Get() == &prop; });
}

void AIBrain::ClearPropObjects()
{
    // The list is emptied before the first prop is destroyed. A prop that deregisters itself on
    // the way then can't change the vector that this loop walks through.
    for (const Ref<SceneObject>& prop : std::exchange(body->propObjects, {}))
        if (prop)
            ObjectPoolManager::Destroy(prop);
}

ShieldDestruction* AIBrain::GetShield()
{
    // Entries can be null once their object is gone. With several shields the one registered first
    // wins.
    for (const Ref<SceneObject>& prop : body->propObjects)
        if (auto* shield = prop ? prop->GetComponentInChildren<ShieldDestruction>(true) : nullptr)
            return shield;
    return nullptr;
}

// ---- News

void AIBrain::RelayUserEvent(std::string_view id, void* data)
{
    ForEachAction([=](AIAction& action) { action.UserEvent(id, data); });
}

void AIBrain::SendCrossActionMessage(std::string_view message, AIAction& source)
{
    // The source is skipped, so that an action doesn't react to its own message.
    ForEachAction([&](AIAction& action) {
        if (&action != &source)
            action.ReceiveCrossActionMessage(message, source);
    });
}

void AIBrain::HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* next)
{
    ForEachAction([&](AIAction& action) { action.HandlePathArriveAt(waypoint, next); });
}
