/*
 * Loads every figure in a routine of its own, spawns it into its viewer and sets it walking on the
 * spot. A context name made from the index ties loading, spawning and release together, so the
 * figures must keep their number and order while the stand lives.
 */
#include "exhibits/characters/ViewerStand.h"

#include "ai/brain/AIBrain.h"
#include "content/GameAssetManager.h"
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "world/characters/ManagedCharacters.h"
#include "world/characters/SpawnViewer.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

std::string GetContext(std::size_t number)
{
    return fmt::format("Stand{}", number);
}

} // namespace

void ViewerStand::WhenStarted()
{
    for (std::size_t i = 0; i < figures.size(); ++i)
        StartRoutine(Show(i));
}

Task<> ViewerStand::Show(std::size_t number)
{
    co_await GameAssetManager::Instance()->LoadAnimators();
    // This reference is held across the wait below, so the vector must not be reallocated
    // meanwhile.
    const ViewerFigure& figure = figures[number];
    co_await ManagedCharacters::Instance()->LoadManagedCharacter(
        GetContext(number),
        {.skinParts = figure.skins, .weaponAsset = WeaponFactory::EncodeAssetKey(figure.weapon, "all"), .weaponID = figure.weapon});
    if (!figure.viewer)
        co_return;
    ManagedCharacters::Instance()->SpawnManagedCharacter(GetContext(number), *figure.viewer, {});
    AIBrain* brain = figure.viewer->Brain();
    if (Animator* animator = brain ? brain->OwnerAnim() : nullptr)
        animator->SetFlag(AnimationConstants::animTR_WalkInIdle);
}

void ViewerStand::EachFrame()
{
    if (!Input::WentDown(KeyCode::H) || heads.empty() || figures.empty() || !figures.front().viewer)
        return;
    // Steps on before it is used, so the first push shows heads[1]. Three heads follow as 1, 2, 0.
    head = (head + 1) % heads.size();
    figures.front().viewer->RefreshSkin({{"Head", heads[head]}, {"Body", body}});
}

void ViewerStand::WhenDestroyed()
{
    // The manager may be gone before the stand, and then there is nothing to give back.
    if (auto* managed = ManagedCharacters::NullableInstance())
        for (std::size_t i = 0; i < figures.size(); ++i)
            managed->ReleaseManagedCharacter(GetContext(i));
}

#include "exhibits/characters/ViewerStand.described.h"
