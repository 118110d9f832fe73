/*
 * Keeps one enemy alive on a stand and shows what its brain is doing. BrainStand loads the assets
 * of figure, child and weapons, then Live spawns a figure, waits for its death and starts again;
 * meanwhile EachFrame turns the living one towards the pointer and passes the keys on to it.
 * BrainStatusText works apart from that: it picks a brain by a click, whichever stand it belongs
 * to, and writes out its state in every frame. The brain reference is empty before loading has
 * finished and between two figures, so both components test it before use.
 */
#include "exhibits/characters/BrainStand.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/brain/AIStatus.h"
#include "ai/character/BrainOverrides.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "core/SceneManager.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "ui/render/text/UITextBlock.h"
#include "world/characters/CharController.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/DeathMatrixManager.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

/// Stands for the marker by which a level would place the figure.
class StandMarker final : public SMk_Spawn
{
    REFLECTED_OBJECT(StandMarker)

public:
    std::vector<WeaponIDKey> GetWeaponIDKeys() override { return weapons; }

    // Spawn fills this in the order of BrainStand::weapons, and the brain can get it through
    // GetWeaponIDKeys.
    std::vector<WeaponIDKey> weapons;
};
DESCRIBE(StandMarker, SMk_Spawn){.fields = {TRANSIENT_FIELD(weapons)}};

constexpr const char* ownerID = "scenario"; ///< of the weapons

/// The brain's texts have the markup of a developer's tools, which isn't that of UITextBlock.
std::string StripTags(std::string text)
{
    // Cuts from each "<" to the next ">" and searches on from the same place, since the text
    // behind has moved up. "<b>Idle</b> 3" becomes "Idle</b> 3" and then "Idle 3".
    for (std::size_t begin = text.find('<'); begin != text.npos; begin = text.find('<', begin))
        text.erase(begin, text.find('>', begin) - begin + 1);
    return text;
}

/// From the front, or by an explosion there.
void Kill(AIBrain& brain, DamageType type)
{
    // Points are given in the figure's own space. For one at the origin that faces along z, the
    // hit is at (0, 1.3, 0.2), flies along (0, 0, -1) and comes from an owner at (0, 0, 1.5).
    const Transform& place = brain.GetTransform();
    const auto hit = std::make_shared<HitInfo>();
    hit->damageType = type;
    hit->damage = std::numeric_limits<float>::max();
    hit->hitPoint = place.TransformPoint({0, 1.3f, 0.2f});
    hit->hitFromDir = -place.GetForward();
    hit->hitOwnerPos = place.TransformPoint({0, 0, 1.5f});
    // Searches around hitPoint, which therefore has to be set before.
    hit->receivingCollider = brain.OwnerChar()->FindNearestCollider(hit->hitPoint);
    brain.HitBrain(*hit);
}

Ray GetPointerRay()
{
    return Camera::GetMain()->ScreenToRay(Input::GetMousePosition());
}

} // namespace

void BrainStand::WhenStarted()
{
    EnemyManager& enemies = *EnemyManager::Instance();
    std::vector<std::string> keys = enemies.AllEnemyAssets(enemy, 0, "");
    // The child needs assets of its own, because those of its carrier are asked for by the
    // carrier's name only.
    if (!child.empty())
        std::ranges::copy(enemies.AllEnemyAssets(child, 0, ""), std::back_inserter(keys));
    // Spawn encodes its keys with the same weapon and owner. If the two differed, the marker would
    // name models that weren't loaded here.
    for (const std::string& weapon : weapons)
        keys.push_back(WeaponFactory::EncodeAssetKey(weapon, ownerID));
    assets = GameAssetManager::Instance()->LoadFactoryAssets(GetName(), GameAssetManager::assetContextGameSessionAll, keys);
    StartRoutine(Live());
}

void BrainStand::WhenDestroyed()
{
    if (assets)
        assets->UnloadAssets();
}

Task<> BrainStand::Live()
{
    constexpr double secondsAsCorpse = 4;
    co_await assets;
    // One round is one life. The inner loop also ends when the brain is gone without having died,
    // so the stand doesn't stay empty in that case.
    while (true) {
        Spawn();
        while (brain && !brain->IsDead())
            co_await NextFrame{};
        co_await Seconds{secondsAsCorpse};
        // The figure may have vanished during the four seconds, so the brain is tested again
        // before it is asked for its owner.
        if (CharController* figure = brain ? brain->OwnerChar() : nullptr)
            figure->SetFlaggedForRemoval();
        brain = nullptr;
        co_await NextFrame{};
    }
}

void BrainStand::Spawn()
{
    const auto marker = std::make_shared<StandMarker>();
    marker->markupID = GetName();
    marker->classID = "enemy";
    // The plus sign is put only before a real addition: "x" becomes "+x", while no addition leaves
    // the override empty.
    marker->aiOverride = addition.empty() ? "" : "+" + addition;
    for (const std::string& weapon : weapons)
        marker->weapons.push_back({weapon, ownerID, WeaponFactory::EncodeAssetKey(weapon, ownerID)});

    EnemyManager& enemies = *EnemyManager::Instance();
    SceneObject* figure = enemies.InstantiateEnemy(enemy, "", GetTransform().GetPosition(), GetTransform().GetRotation());
    // The exception passes through Live, which doesn't catch it, and so ends the loop instead of
    // trying again in every round.
    if (!figure)
        throw std::runtime_error(fmt::format("There is no figure for {}.", enemy));
    Zub::SceneManager::AddToPartition(*figure, PartitionID::Spawned);
    // The enemy needs a definition in the catalogue, as its aiString is read without a test. The
    // calls below use the new brain and its owner, so they have to come after this one.
    brain = AIBrainManager::Instance()->CreateBrain(marker, *figure, enemies.GetEnemyDefinition(enemy)->aiString);
    Helper::SetLayer(*figure, brain->LayerHint(), static_cast<int>(Layers::PuppetCollision), true);
    brain->OwnerChar()->PostSpawn();
    brain->PostCharacterSetup();
    brain->OnSpawned();
}

void BrainStand::EachFrame()
{
    if (!brain || brain->IsDead())
        return;
    Watch(*brain);
    ObeyKeys(*brain);
}

void BrainStand::Watch(AIBrain& living) const
{
    constexpr float distance = 1.5f; // Of what the pointer means, from the camera, in metres.
    constexpr float turnSpeed = 120;
    const Vector3 target = GetPointerRay().GetPoint(distance);
    // There are three cases. A sleeper looks at a point one metre ahead at the height of its own
    // origin; one that isn't alert or has no weapon only looks at the pointer; an armed and alert
    // one turns its body there and aims.
    const AIStatus status = living.BrainStatus()->currentState;
    if (status == AIStatus::Asleep)
        living.SetLookAt(living.GetTransform().TransformPoint({0, 0, 1}), 0.5f); // It nods.
    else if (status != AIStatus::Alert || !living.GetWeapon())
        living.SetLookAt(target, 0.5f);
    else {
        living.AdjustFacingToTargetPoint(target, turnSpeed);
        living.AdjustAimToTargetPoint(target, 1, 1, true, false);
    }
}

void BrainStand::ObeyKeys(AIBrain& living) const
{
    AIBrainStatus& status = *living.BrainStatus();
    if (Input::WentDown(KeyCode::A))
        status.NotifyStatusChange(AIStatus::Alert, true);
    if (Input::WentDown(KeyCode::C))
        status.NotifyStatusChange(AIStatus::Passive, true);
    if (Input::WentDown(KeyCode::S)) {
        status.NotifyStatusChange(AIStatus::Passive, true);
        status.NotifyStatusChange(AIStatus::Asleep, false);
    }
    if (Input::WentDown(KeyCode::W) && !weapons.empty()) {
        const auto current = std::ranges::find(weapons, living.GetWeapon() ? living.GetWeapon()->GetBaseID() : "");
        // Takes the weapon after the current one and wraps around. Of three, the second is
        // followed by the third and the third by the first; a weapon that isn't in the list leads
        // to the first, too.
        living.overrides->weaponID = current == weapons.end() || current + 1 == weapons.end() ? weapons.front() : *(current + 1);
        living.OwnerChar()->DestroyWeapons();
        // Runs the action's late set-up once more, after the new id is stored and the old weapons
        // are destroyed. A brain without this action gets no new weapon here.
        if (AIAction* arming = living.FindAIAction("addweapon_enemy"))
            arming->LateInit();
        living.OwnerChar()->ActivateCurrentWeapon(true, 0, false);
    }
    if (Input::WentDown(KeyCode::K))
        Kill(living, DamageType::Normal);
    if (Input::WentDown(KeyCode::B))
        Kill(living, DamageType::Splash);
    DeathAnimatorController* death = living.GetDeathAnimatorController();
    // Only a brain with a death animator can be frozen; for others the key does nothing. The brain
    // dies first, of an empty hit, and the effect is started on it afterwards.
    if (Input::WentDown(KeyCode::F) && death) {
        living.DieOf(*std::make_shared<HitInfo>());
        death->ActivateDeathEffect(nullptr, nullptr, static_cast<int>(DeathMatrixManager::DeathOverrideTypes::Freeze));
    }
}

// A click tests the bounds of the enabled renderers, not their meshes, so one just beside a figure
// can still count. If nothing is hit, the brain that was chosen before stays.
void BrainStatusText::EachFrame()
{
    if (Input::WentDown(KeyCode::Mouse0)) {
        const Ray line = GetPointerRay();
        float nearest = std::numeric_limits<float>::max();
        for (Renderer* renderer : Renderer::GetEnabled()) {
            auto* owner = renderer->GetSceneObject().GetComponentInParent<AIBrain>();
            const std::optional<float> hit = owner ? renderer->GetBounds().Intersect(line) : std::nullopt;
            // Keeps the smallest distance so far: of two figures hit at 4.2 and 3.1, the one at
            // 3.1 is chosen, in whatever order their renderers come.
            if (hit && *hit < nearest) {
                nearest = *hit;
                brain = owner;
            }
        }
    }
    std::string text = help;
    // Once the chosen figure is gone or inactive, the help text returns.
    if (brain && brain->GetSceneObject().IsActive()) {
        std::string status;
        brain->ForEachAction([&](AIAction& action) { status += action.CollapsedStatus(); });
        text = fmt::format("<s0.6>{}: {:.0f}\n{}{}", brain->GetName(), brain->GetHealth(), StripTags(status),
                           StripTags(brain->GetAnimationValues()));
    }
    GetSceneObject().RequireComponent<UITextBlock>().SetText(text);
}

#include "exhibits/characters/BrainStand.described.h"
