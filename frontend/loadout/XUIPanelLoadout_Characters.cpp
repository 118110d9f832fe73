/*
 * Loads the figures of the player, his partner and an opponent into their viewers, and sets how
 * and where they stand. ManagedCharacters knows each figure by a fixed name, so a new load first
 * stops the old task and gives the name back. The coroutine then waits for the animators and the
 * character, spawns it and animates it. What was last asked of the player or the opponent is
 * stored, so a figure that arrives later still takes it up.
 */
#include "frontend/loadout/XUIPanelLoadout_Characters.h"

#include "ai/brain/AIBrain.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/loadouts/EquippedSkins.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/FigureLook.h"
#include "cards/loadouts/LoadoutCards.h"
#include "content/GameAssetManager.h"
#include "engine/animation/Animator.h"
#include "player/ProfileManager.h"
#include "pvp/lobby/MetaPvP.h"
#include "pvp/lobby/SeatLook.h"
#include "ui/framework/lookup/UIHelper.h"
#include "world/characters/ManagedCharacters.h"
#include "world/characters/SpawnViewer.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

constexpr const char* opponentID = "panelProfileOpponent";

const char* GetFigureID(bool isPartner)
{
    return isPartner ? "panelProfilePartner" : "panelProfilePlayer";
}

/// Who has none of that type holds his first one, if he has any.
std::string FindPlayersWeapon(const std::string& missionType, const std::string& weaponType)
{
    std::string weapon = GetEquippedLocalWeaponByType(missionType, weaponType);
    const SharedCards& weapons = ProfileManager::Instance()->WeaponCards();
    // The test for an empty list keeps front() from being called on it; the result is then empty,
    // and the figure loads with no weapon asset.
    return !weapon.empty() || weapons.empty() ? weapon : weapons.front()->fID;
}

std::string FindPartnersWeapon(const std::string& missionType)
{
    const SquadCardDefinition* member = GetGearSkinPartsMap(missionType, {.partner = true}).member;
    return member ? member->weapon : "";
}

void PlaceFigure(const SpawnViewer* viewer, const XUIPanelLoadout_Characters::Place& place)
{
    if (!viewer)
        return;
    Transform& root = viewer->objectRoot->GetTransform();
    const Vector3 angles = root.GetLocalRotation().GetEuler();
    // A z of 0 or less keeps the distance that the root has now. In the rotation just the turn
    // about the vertical is replaced, so a tilt set in the scene stays.
    root.SetLocalPosition({place.x, place.y, place.z > 0 ? place.z : root.GetLocalPosition().z});
    root.SetLocalRotation(Quaternion::Euler({angles.x, place.turn, angles.z}));
}

} // namespace

// ---- They come and go

void XUIPanelLoadout_Characters::Populate(std::string newMissionType, std::string newWeaponType)
{
    missionType = std::move(newMissionType);
    weaponType = std::move(newWeaponType);
    Start(false);
    Start(true);
}

void XUIPanelLoadout_Characters::PopulateForWeapon(const std::string& newWeaponType)
{
    // exchange stores the new type and returns the old one: "rifle" after "rifle" does nothing,
    // another type loads the player again. The mission type stays that of the last Populate.
    if (std::exchange(weaponType, newWeaponType) != newWeaponType)
        Start(false);
}

bool XUIPanelLoadout_Characters::IsLoading() const
{
    // Covers the player and his partner. The opponent's load has a handle of its own and doesn't
    // count here.
    return std::ranges::any_of(loads, &TaskHandle::IsRunning);
}

void XUIPanelLoadout_Characters::CleanUp()
{
    Release(false);
    Release(true);
    ReleaseOpponent();
    stage->SetActive(false);
}

void XUIPanelLoadout_Characters::Release(bool isPartner)
{
    // The task is stopped before the name is given back, so that it doesn't go on to spawn a
    // figure that has been released. The flag is the index: 0 for the player, 1 for his partner.
    std::exchange(loads[isPartner], {}).Stop();
    ManagedCharacters::Instance()->ReleaseManagedCharacter(GetFigureID(isPartner));
}

void XUIPanelLoadout_Characters::Start(bool isPartner)
{
    Release(isPartner);
    // Tested after Release, so an earlier figure goes even if there's no viewer now. Load uses the
    // viewer without a test and relies on this one.
    if (!(isPartner ? spawnViewerPartner : spawnViewerPlayer))
        return;
    stage->SetActive(true);
    loads[isPartner] = StartRoutine(Load(isPartner));
}

Task<> XUIPanelLoadout_Characters::Load(bool isPartner)
{
    // A local of the coroutine, so it lasts across both waits below and ends with the coroutine.
    const UIHelper::ServerWaitScope wait;
    ManagedCharacters& figures = *ManagedCharacters::Instance();
    const std::string& player = ProfileManager::Instance()->GetUID().Text();
    // A partner who isn't armed gets an empty ID, and with it an empty asset key below. He also
    // has another animation set than the player or an armed partner.
    const std::string weapon = !isPartner       ? FindPlayersWeapon(missionType, weaponType)
                               : isPartnerArmed ? FindPartnersWeapon(missionType)
                                                : "";
    const std::string_view animations = isPartner && !isPartnerArmed ? "EnemyUI_General" : uiPlayerAnimController;
    co_await GameAssetManager::Instance()->LoadAnimators();
    co_await figures.LoadManagedCharacter(GetFigureID(isPartner),
                                          {.skinParts = GetGearSkinPartsList(missionType, {.showCrowns = true, .partner = isPartner}),
                                           .weaponAsset = weapon.empty() ? "" : WeaponFactory::EncodeAssetKey(weapon, player),
                                           .weaponID = weapon,
                                           .weaponKey = player,
                                           .weaponSkinID = GetEquippedWeaponSkinForWeapon(weapon),
                                           .animID = std::string(animations)});
    SpawnViewer& viewer = isPartner ? *spawnViewerPartner : *spawnViewerPlayer;
    figures.SpawnManagedCharacter(GetFigureID(isPartner), viewer, {});
    // For the partner no wish is stored, so an animation asked for before he is there is lost, and
    // he starts with Default.
    Animate(&viewer, isPartner ? Animation::Default : playerAnimation);
}

void XUIPanelLoadout_Characters::Animate_Player(Animation animation)
{
    playerAnimation = animation;
    Animate(spawnViewerPlayer, animation);
}

// ---- The opponent

void XUIPanelLoadout_Characters::SpawnOpponent(const MetaPvPProfile& profile)
{
    ReleaseOpponent();
    if (!spawnViewerOpponent)
        return;
    stage->SetActive(true);
    // The looks and the weapon are worked out now and passed by value, so the coroutine doesn't
    // need the profile once this returns.
    opponentLoad = StartRoutine(LoadOpponent(GetSkinParts(profile), GetWeaponID(profile), GetWeaponSkinID(profile)));
}

void XUIPanelLoadout_Characters::ReleaseOpponent()
{
    std::exchange(opponentLoad, {}).Stop();
    // SpawnOpponent comes through here too, so an animation meant for the new opponent has to be
    // asked for after that call. The player's stored animation, in contrast, outlasts Release.
    opponentAnimation = Animation::Default;
    ManagedCharacters::Instance()->ReleaseManagedCharacter(opponentID);
}

Task<> XUIPanelLoadout_Characters::LoadOpponent(std::vector<std::string> looks, std::string weapon, std::string weaponSkin)
{
    constexpr const char* owner = "opponent"; // The parts of his weapon have the looks of their first level.
    ManagedCharacters& figures = *ManagedCharacters::Instance();
    // Has to come before the request below, which moves the looks away.
    const std::string_view animations = ResolveUIPlayerAnimController(looks);
    co_await GameAssetManager::Instance()->LoadAnimators();
    co_await figures.LoadManagedCharacter(opponentID, {.skinParts = std::move(looks),
                                                       .weaponAsset = weapon.empty() ? "" : WeaponFactory::EncodeAssetKey(weapon, owner),
                                                       .weaponID = weapon,
                                                       .weaponKey = owner,
                                                       .weaponSkinID = std::move(weaponSkin),
                                                       .animID = std::string(animations)});
    figures.SpawnManagedCharacter(opponentID, *spawnViewerOpponent, {});
    Animate(spawnViewerOpponent, opponentAnimation);
}

void XUIPanelLoadout_Characters::Animate_Opponent(Animation animation)
{
    opponentAnimation = animation;
    Animate(spawnViewerOpponent, animation);
}

// ---- How they stand

void XUIPanelLoadout_Characters::Move(Location location) const
{
    // With the default places, VS moves the player from x -0.25 to -0.55 and his partner from
    // 0.115 to -0.415, which clears the side where the opponent stands at 0.6.
    const bool isApart = location == Location::VS;
    PlaceFigure(spawnViewerPlayer, isApart ? playerVS : playerDefault);
    PlaceFigure(spawnViewerPartner, isApart ? partnerVS : partnerDefault);
    PlaceFigure(spawnViewerOpponent, isApart ? opponentVS : opponentDefault);
}

void XUIPanelLoadout_Characters::Animate(const SpawnViewer* viewer, Animation animation)
{
    // A viewer may be missing, or its figure may not have come yet; either way there is no
    // animator, and the call has no effect.
    AIBrain* brain = viewer ? viewer->Brain() : nullptr;
    Animator* animator = brain ? brain->OwnerAnim() : nullptr;
    if (!animator)
        return;
    if (animation == Animation::Default)
        animator->SetNumber(AnimationConstants::animVAR_poseSelect, -1);
    // Win gives 1, Lose -1 and Default 0. The number is set before the flags, so it's in place
    // when animTR_SetState is raised.
    animator->SetNumber(AnimationConstants::animVAR_SuccessState, animation == Animation::Win ? 1 : animation == Animation::Lose ? -1 : 0);
    animator->SetNumber(AnimationConstants::animVAR_UIWalkInStagger, 0);
    animator->SetFlag(AnimationConstants::animTR_WalkInIdle, animation == Animation::Default); // What was asked for before is no more.
    animator->SetFlag(AnimationConstants::animTR_SetState, animation != Animation::Default);
}

#include "frontend/loadout/XUIPanelLoadout_Characters.described.h"
