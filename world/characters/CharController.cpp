/*
 * Takes a figure from one stay in the pool to the next and keeps what hangs on it. PoolInit clears
 * its state, AddWeapon fills the list, PostSpawn sets up colliders and shows the current weapon,
 * and the removal flag makes EachFrame tear it down. The current and previous weapons are mere
 * indices into the list, checked at each lookup, so a stale one gives null. Health, skin and
 * animation are left to the AIBrain on the same object, which may be lacking.
 */
#include "world/characters/CharController.h"

#include "ai/brain/AIBrain.h"
#include "core/DestroyDelayed.h"
#include "core/Helper.h"
#include "core/ObjectPoolManager.h"
#include "core/Rand.h"
#include "core/ScratchList.h"
#include "engine/NumberText.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "missions/MatchServices.h"
#include "world/characters/AvatarReparenter.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/CharacterColliderSetup.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/FigureObjects.h"
#include "world/characters/FigureShaderControllers.h"
#include "world/characters/death/RagdollDeath2.h"
#include "world/characters/hitmesh/DRCM.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// By AnimBoneID.
constexpr std::array<std::string_view, 11> boneNames{"Root",        "Spine",       "Shoulders", "Camera_Prop", "R_Wrist", "L_Wrist",
                                                     "R_Hand_Prop", "L_Hand_Prop", "R_Foot",    "L_Foot",      "Head"};

// Taking away the grip's local position puts the grip on the parent's origin: a grip at (0, 0.1,
// 0.2) puts the weapon at (0, -0.1, -0.2). Without a grip the two origins meet.
void Hold(Transform& weapon, const Transform* grip, Transform& parent)
{
    // The parent comes first, since the local values below count from it.
    weapon.SetParent(&parent);
    weapon.SetLocalPosition(grip ? -grip->GetLocalPosition() : Vector3());
    weapon.SetLocalRotation(Quaternion::identity);
    weapon.SetLocalScale(Vector3::one);
}

} // namespace

// ---- From its spawn to its end

void CharController::PoolInit()
{
    // Old bones would belong to the former figure, so they are looked up anew. The -1 makes
    // GetWeaponPrevious return null until a weapon has been set, and an index of 0 is harmless
    // while the list is empty, for HasWeapon turns it down.
    flaggedForRemoval = false;
    bones = {};
    weapons.clear();
    selectedWeapon = 0;
    previousWeapon = -1;
    rigidbodyRef = nullptr;
    equipment.clear();
}

void CharController::PoolDestroy()
{
    // Weapons and equipment are taken off their lists before their objects go, so nothing that
    // runs meanwhile finds them here.
    DestroyWeapons();
    for (const auto& [id, object] : std::exchange(equipment, {}))
        if (object) {
            object->GetTransform().SetParent(nullptr); // The figure may be somebody else before the frame ends.
            ObjectPoolManager::Destroy(object);
        }
    for (BloodShaderController* blood : GetComponentsInChildren<BloodShaderController>(GetSceneObject(), true)) {
        blood->materials.clear();
        ObjectPoolManager::Destroy(&blood->GetSceneObject());
    }
}

void CharController::PostSpawn()
{
    // The body is fetched after the sets have been recreated, so GetRigidbody gives the one that
    // is there afterwards.
    if (auto* colliders = GetSceneObject().GetComponentInChildren<CharacterColliderSets>(true)) {
        colliders->RecreateColliderSets();
        rigidbodyRef = colliders->GetSceneObject().GetComponent<Rigidbody>();
    }
    // False leaves the animation controller alone. In this class the call then only shows the
    // weapon, which AddWeapon had hidden.
    ActivateCurrentWeapon(false, 0, true);
    if (AIBrain* brain = GetAIBrain())
        brain->SetSkinUpdateOffscreen(true);
    for (DRCM* mesh : DRCMs())
        if (mesh)
            mesh->ResetTransformed();
}

void CharController::OnPause(bool doPause)
{
    SetEnabled(!doPause);
}

void CharController::Kill()
{
    // Health lies with the brain: without one this does nothing, and IsDead says false.
    if (AIBrain* brain = GetAIBrain())
        brain->SetHealth(0);
}

bool CharController::IsDead() const
{
    const auto* brain = GetSceneObject().GetComponent<AIBrain>();
    return brain && brain->IsDead();
}

void CharController::EachFrame()
{
    // Cleared before the teardown, so one request is carried out once.
    if (std::exchange(flaggedForRemoval, false))
        DestroyCharacterAndWeapons();
}

void CharController::DestroyCharacterAndWeapons()
{
    // The order counts: the ragdoll is reset and the weapon shown while the figure still has them,
    // and the figure itself goes last.
    if (auto* ragdoll = GetSceneObject().GetComponentInChildren<RagdollDeath2>(true)) {
        ragdoll->ResetRagdollDeath(); // Also of who lies still: whoever comes from the pool stands.
        ragdoll->PrepForNextSpawn();
    }
    SetSkinAndWeaponRenderState(true, true, true); // Who comes from the pool is visible.
    DestroyWeapons();
    if (AIBrain* brain = GetAIBrain())
        brain->DestroyBrainBits();
    ObjectPoolManager::Destroy(&GetSceneObject());
}

// ---- What it consists of

AIBrain* CharController::GetAIBrain()
{
    return GetSceneObject().GetComponent<AIBrain>();
}

Animator* CharController::GetAnimator()
{
    AIBrain* brain = GetAIBrain();
    return brain ? brain->OwnerAnim() : nullptr;
}

Transform* CharController::FindBone(std::string_view name) const
{
    const auto* skin = GetSceneObject().GetComponent<CharacterSkinInstance>();
    // An avatar root has the final word, even if it finds nothing. Without one the objects are
    // walked through, and the first of several equal names wins, whereas the avatar root takes the
    // last.
    if (CharacterAvatarRoot* avatar = skin ? skin->AvatarRoot() : nullptr)
        return avatar->FindBone(name);
    Transform* found = nullptr;
    FigureObjects::VisitBones(GetSceneObject(), [&](const SceneObject& object) {
        if (!found && object.GetName() == name)
            found = &object.GetTransform();
    });
    return found;
}

Transform* CharController::GetAnimBone(AnimBoneID id)
{
    // A negative id becomes a huge unsigned number, so the one test below catches both ends.
    const auto number = static_cast<std::size_t>(id);
    if (number >= boneCount)
        return nullptr;
    std::optional<Ref<Transform>>& bone = bones[number];
    // An empty optional means that nobody has asked yet, a null inside it that the bone is
    // lacking. So a failed search isn't repeated before the next PoolInit.
    if (!bone)
        bone = FindBone(boneNames[number]);
    return *bone;
}

Transform* CharController::GetAnimBone(std::string_view id)
{
    // The name is tried first, then the number as text: "Head" and "10" give the same bone. "11"
    // is past the end of the table and gives null.
    if (const reflect::Enumerator* bone = reflect::TypeOf<AnimBoneID>()->FindEnumerator(id))
        return GetAnimBone(static_cast<AnimBoneID>(bone->value));
    const auto number = FromText<std::int32_t>(id);
    return number ? GetAnimBone(static_cast<AnimBoneID>(*number)) : nullptr;
}

Transform* CharController::GetHead()
{
    return GetAnimBone(AnimBoneID::Head);
}

Vector3 CharController::GetHeadPos()
{
    const Transform* head = GetHead();
    return head ? head->GetPosition() : Vector3();
}

Vector3 CharController::GetGameRootPos() const
{
    const Transform* root = GetGameRoot();
    return root ? root->GetPosition() : Vector3();
}

const std::vector<Ref<DRCM>>& CharController::DRCMs()
{
    // Stands in for a figure without a skin, so that the returned reference outlives the call.
    static const std::vector<Ref<DRCM>> none;
    const auto* skin = GetSceneObject().GetComponent<CharacterSkinInstance>();
    return skin ? skin->DRCMs() : none;
}

const std::vector<Ref<Material>>& CharController::GetSkinMaterials()
{
    static const std::vector<Ref<Material>> none;
    AIBrain* brain = GetAIBrain();
    return brain ? brain->GetSkinMaterials() : none;
}

Collider* CharController::FindNearestCollider(Vector3 hitPoint)
{
    // Works in two steps: the nearest enabled collider on the puppet's layer gives a name, and the
    // first collider of that name on another layer is the answer. A hit nearest to the puppet's
    // "Root" thus gives the figure's "Spine". If either step finds nothing, the result is null.
    constexpr int puppetLayer = static_cast<int>(Layers::PuppetCollision);
    const auto colliders = GetComponentsInChildren<Collider>(GetSceneObject(), true);
    const Collider* nearest = nullptr;
    float nearestDistance = std::numeric_limits<float>::max();
    for (const Collider* collider : colliders) {
        if (collider->GetSceneObject().GetLayer() != puppetLayer || !collider->IsEnabled())
            continue; // A disabled one would say that it is at the very point.
        const float distance = Distance(collider->GetClosestPoint(hitPoint), hitPoint);
        if (distance < nearestDistance) {
            nearest = collider;
            nearestDistance = distance;
        }
    }
    if (!nearest)
        return nullptr;
    const std::string_view name = RemapBoneNamePuppetToNormal(nearest->GetName());
    const auto found = std::ranges::find_if(colliders, [&](const Collider* collider) {
        return collider->GetSceneObject().GetLayer() != puppetLayer && collider->GetName() == name;
    });
    return found == colliders.end() ? nullptr : *found;
}

std::string_view CharController::RemapBoneNameNormalToPuppet(std::string_view name)
{
    // Not a full reverse of the function below: "Root" and "Spine" both become "Root", which goes
    // back as "Spine".
    return name == "Spine" ? "Root" : name;
}

std::string_view CharController::RemapBoneNamePuppetToNormal(std::string_view name)
{
    return name == "Root" ? "Spine" : name;
}

void CharController::SetSkinAndWeaponRenderState(bool skinShow, bool weaponShow, bool forced)
{
    AIBrain* brain = GetAIBrain();
    if (brain) {
        // If SetRender says false, the weapon keeps its state, whatever weaponShow is. The effects
        // are set in either case, and without a brain the weapon is always set.
        const bool isChanged = brain->SetRender(skinShow, forced);
        for (AvatarReparenter* effects : GetComponentsInChildren<AvatarReparenter>(GetSceneObject()))
            effects->SetRenderState(skinShow);
        if (!isChanged)
            return;
    }
    SetWeaponRenderState(weaponShow);
}

bool CharController::SetReplicaRenderState(bool localState, bool remoteState)
{
    AIBrain* brain = GetAIBrain();
    // A valid replicaKey is the sign of a match. Nothing is shown or hidden here; that is up to
    // whoever listens to the broadcast.
    if (!brain || !brain->replicaKey.Valid())
        return false;
    MatchServices::replicaRenderStateChanged->Broadcast("replicaRenderStateChanged", *brain, localState, remoteState);
    return true;
}

// ---- Its weapons

WeaponController* CharController::AddWeapon(SceneObject* weapon, bool leftHand)
{
    auto* added = weapon ? weapon->GetComponent<WeaponController>() : nullptr;
    if (!added)
        return nullptr;
    // New ones go to the end, so the indices of the others stay valid.
    weapons.emplace_back(added);
    Transform* hand = FindBone(GetWeaponParentBoneName(*added, leftHand));
    Hold(weapon->GetTransform(), added->rightHandLocator, hand ? *hand : GetTransform());
    weapon->SetActive(true);
    // Active but not drawn, until SetWeaponRenderState reaches it.
    added->SetRender(false);
    // Copied once, so the brain must have its owner type and id before the weapon is added.
    if (const AIBrain* brain = GetAIBrain()) {
        added->ownerType = brain->weaponOwnerType;
        added->ownerID = brain->GetMarkUpID();
    }
    return added;
}

void CharController::DestroyWeapons()
{
    // A second call finds an empty list and does nothing. selectedWeapon keeps its number, but
    // GetWeapon gives null as long as the list has no such entry.
    for (const Ref<WeaponController>& weapon : std::exchange(weapons, {}))
        if (weapon)
            ObjectPoolManager::Destroy(&weapon->GetSceneObject());
}

WeaponController* CharController::GetWeapon() const
{
    return GetWeaponByIndex(selectedWeapon);
}

WeaponController* CharController::GetWeapon(std::string_view baseID) const
{
    // An unknown id becomes -1, which the range check turns into null.
    return GetWeaponByIndex(GetWeaponBaseIDToIndex(baseID));
}

WeaponController* CharController::GetWeaponByIndex(int index) const
{
    return HasWeapon(index) ? weapons[static_cast<std::size_t>(index)].Get() : nullptr;
}

WeaponController* CharController::GetWeaponPrevious() const
{
    return GetWeaponByIndex(previousWeapon);
}

std::string CharController::GetWeaponPreviousID() const
{
    const WeaponController* weapon = GetWeaponPrevious();
    return weapon ? weapon->GetBaseID() : std::string();
}

int CharController::GetWeaponCount() const
{
    return static_cast<int>(weapons.size());
}

int CharController::GetWeaponBaseIDToIndex(std::string_view baseID) const
{
    // Of two weapons with the same id the first one counts.
    const auto found = std::ranges::find_if(weapons, [&](const auto& weapon) { return weapon && weapon->GetBaseID() == baseID; });
    return found == weapons.end() ? -1 : static_cast<int>(found - weapons.begin());
}

bool CharController::OwnsWeapon(const WeaponController& weapon) const
{
    // Compares the object itself, not its id: another weapon of the same kind isn't owned.
    return std::ranges::find(weapons, &weapon, [](const auto& each) { return each.Get(); }) != weapons.end();
}

void CharController::SetCurrentWeapon(int index)
{
    // Going from 0 to 2 leaves 0 as the previous one. Setting the same index again makes both
    // equal.
    if (HasWeapon(index))
        previousWeapon = std::exchange(selectedWeapon, index);
}

int CharController::WeaponCycle(int index, int direction, bool gunsOnly) const
{
    const int count = GetWeaponCount();
    // With a single weapon there is no choice, so index comes back unchecked, even with gunsOnly.
    if (count < 2)
        return count == 0 ? -1 : index;
    for (int step = 1, at = index; step <= count; ++step) {
        // Adding count - 1 steps back without going below 0: of 3 weapons, 0 becomes (0 + 2) % 3 =
        // 2. After count steps it has come round to the start.
        at = (at + (direction < 0 ? count - 1 : 1)) % count;
        const WeaponController* weapon = GetWeaponByIndex(at);
        if (weapon && !weapon->masterWeapon && (!gunsOnly || weapon->IsGun()))
            return at;
    }
    return index;
}

void CharController::WeaponCycle()
{
    // Without weapons the result is -1, with one it is the current index. WeaponSwitch ignores
    // both, as it isn't forced.
    WeaponSwitch(WeaponCycle(selectedWeapon, 1, false), true, false, 0);
}

void CharController::WeaponSwitch(int index, bool canShow, bool forced, int newWeaponAnim)
{
    if (!HasWeapon(index) || (index == selectedWeapon && !forced))
        return;
    // These two calls act on whichever weapon is current, so they must come before the index
    // changes. Activating shows the new weapon in any case, which is why canShow is applied last.
    DeactivateCurrentWeapon();
    SetWeaponRenderState(false);
    SetCurrentWeapon(index);
    ActivateCurrentWeapon(true, newWeaponAnim, false);
    SetWeaponRenderState(canShow);
}

void CharController::ActivateCurrentWeapon(bool canChangeAnim, int /*newWeaponAnim*/, bool /*forceZoomReset*/)
{
    AIBrain* brain = canChangeAnim ? GetAIBrain() : nullptr;
    if (brain)
        brain->SetAnimController();
    // Shown whatever the arguments are; a caller that wants it hidden has to do so afterwards.
    SetWeaponRenderState(true);
}

// WeaponSwitch calls it while the old weapon is still the current one. A plain figure has nothing
// to do then.
void CharController::DeactivateCurrentWeapon() {}

void CharController::SetWeaponSwitchEnabled(bool /*enabled*/) {}

std::string_view CharController::GetWeaponParentBoneName(const WeaponController& /*weapon*/, bool leftHand) const
{
    // The same bones as RightProp and LeftProp in boneNames, not the wrists.
    return leftHand ? "L_Hand_Prop" : "R_Hand_Prop";
}

void CharController::ReparentWeapon(Transform* newParent, Transform* gripLocator)
{
    if (WeaponController* weapon = GetWeapon())
        Hold(weapon->GetTransform(), gripLocator, newParent ? *newParent : GetTransform());
}

void CharController::SetWeaponRenderState(bool show)
{
    WeaponController* weapon = GetWeapon();
    if (!weapon)
        return;
    weapon->SetRender(show);
    if (WeaponController* other = weapon->GetAltWeapon())
        other->SetRender(show);
}

void CharController::DropWeapons(Vector3 impulse)
{
    // By the time Drop runs, the figure no longer lists any of them.
    for (const Ref<WeaponController>& weapon : std::exchange(weapons, {}))
        if (weapon)
            weapon->Drop(impulse);
}

void CharController::FreezeWeapons(float seconds)
{
    for (WeaponController* weapon : weapons)
        if (weapon)
            weapon->FreezeWeapon(seconds);
}

void CharController::SetWeaponDeferKillShotMuzzleFlash(bool defer)
{
    // Works on the list directly. Calling this method on the double instead would make it look up
    // its own double in turn.
    const auto set = [defer](const CharController& figure) {
        for (WeaponController* weapon : figure.weapons)
            if (weapon)
                weapon->deferKillShotMuzzleFlash = defer;
    };
    set(*this);
    const AIBrain* brain = GetAIBrain();
    const AIBrain* replica = brain && brain->replicaKey.Valid() ? MatchServices::replicaBrain(brain->replicaKey) : nullptr;
    if (const CharController* figure = replica ? replica->OwnerChar() : nullptr)
        set(*figure);
}

int CharController::WeaponClipAmmo() const
{
    const WeaponController* weapon = GetWeapon();
    // A 0 can also mean that there is no weapon, not just an empty clip.
    return weapon ? weapon->currentClipAmmo : 0;
}

// ---- What else it carries

void CharController::AttachEquipmentToBone(SceneObject& object, std::string_view boneName, const std::string& id)
{
    // An object handed over again under another id would otherwise be listed twice, and
    // ReleaseEquipment stops at the first entry.
    ReleaseEquipment(object);
    // An id already in use now stands for the new object. The former one stays where it hangs, but
    // is no longer known here.
    equipment[id] = &object;
    Transform* bone = boneName.empty() ? nullptr : FindBone(boneName);
    Hold(object.GetTransform(), nullptr, bone ? *bone : GetTransform());
    object.SetActive(true);
    if (auto* end = object.GetComponent<DestroyDelayed>()) // It was dropped before.
        end->SetEnabled(false);
}

SceneObject* CharController::GetEquipment(std::string_view id) const
{
    const Ref<SceneObject>* found = equipment.TryGet(id);
    return found ? found->Get() : nullptr;
}

void CharController::EnableEquipment(std::string_view id, bool enabled)
{
    if (SceneObject* object = GetEquipment(id))
        object->SetActive(enabled);
}

void CharController::SetEquipmentLayer(Layers layer)
{
    for (const auto& [id, object] : equipment)
        if (object)
            Helper::SetLayer(*object, layer, true);
}

void CharController::ReleaseEquipment(const SceneObject& object)
{
    for (const auto& [id, each] : equipment)
        if (each == &object) {
            // Leaves right after erasing, since the loop can't go on from an entry that is gone.
            equipment.erase(id);
            return;
        }
}

void CharController::DropEquipment(SceneObject& object, float destroyDelay)
{
    constexpr float speed = 3; // In metres per second, as is the rest of it.
    constexpr float slowest = 0.5f, fastest = 2, ahead = 0.25f;
    constexpr float lever = 50; // In metres: it spins as it flies off.
    ReleaseEquipment(object);
    auto& end = Helper::GetOrAddComponent<DestroyDelayed>(object);
    // Attaching may have switched it off, so it is switched on again and gets a new delay.
    end.SetEnabled(true);
    end.InitialiseDestroyDelayed(destroyDelay);
    auto* body = object.GetComponent<Rigidbody>();
    // Without a body nothing pushes it, and it only waits for its end.
    if (!body)
        return;
    // Forces don't move a kinematic body, so this must come before the push.
    body->SetIsKinematic(false);
    if (auto* collider = object.GetComponent<Collider>())
        collider->SetEnabled(true);
    object.SetLayer(static_cast<int>(Layers::Default));
    // Upwards, 0.5 to 2 times the speed of 3 gives 1.5 to 6 metres per second. Sideways it follows
    // the figure's right: if that is (1, 0, 0), x lies between -1 and 1 and z is 0.
    const float up = Rand::RandomFloat(slowest, fastest);
    const Vector3 right = GetTransform().GetRight();
    const float x = Rand::RandomFloat(-right.x, right.x);
    const float z = Rand::RandomFloat(-right.z, right.z);
    const Vector3 push = Vector3{x, up, z} + GetTransform().GetForward() * Rand::RandomFloat(0, ahead);
    const Vector3 aside = Quaternion::Euler(Rand::RandomFloat(0, 360), Rand::RandomFloat(0, 360), 0) * Vector3::forward;
    body->AddForceAtPosition(push * speed, body->GetWorldCenterOfMass() + aside * lever, ForceMode::VelocityChange);
}

void CharController::DropEquipment(std::string_view id, float destroyDelay)
{
    if (SceneObject* object = GetEquipment(id))
        DropEquipment(*object, destroyDelay);
}

void CharController::DropAllEquipment(float destroyDelay)
{
    // Runs over a list of its own, because DropEquipment takes the object off the member, which
    // would upset a loop over that.
    for (const auto& [id, object] : std::exchange(equipment, {}))
        if (object)
            DropEquipment(*object, destroyDelay);
}

#include "world/characters/CharController.described.h"
