/*
 * Decides, from the weapon and part in view, whether the lesson on a second upgrade may start, or
 * has to be called off because cash is missing. One helper looks at the part in view, the other at
 * the weapon as a whole. Without a TutorialManager, or for a weapon that the player doesn't own,
 * nothing happens.
 */
#include "frontend/armory/ArmoryLessons.h"

#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/Shortfall.h"
#include "frontend/tutorial/ArenaTarget.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "world/weapons/WeaponSpecTests.h"

namespace
{

constexpr std::string_view secondUpgrade = "2ndUpgrade";

/// The part that he looks at, if the mission asks for a better one and he could upgrade it. Otherwise null.
const WeaponPartCardDefinition* FindLackingPart(const MenuMode_Armory& screen)
{
    const ArmoryView& view = screen.GetView();
    const WeaponPartCardDefinition* part = GetPartDefFromType(view.weapon->friendlyID, view.partType);
    // False also if there is no such part, so the levels below are read only from a part that
    // exists.
    const bool isLacking = part && screen.GetDemand(view.partType) != CriteriaPanelData::State::Met;
    return isLacking && GetPartLevel(*part) < GetPartMaxLevel(*part) ? part : nullptr;
}

/// Whether upgrades, and not another weapon, can make the one in view good enough for the mission.
bool NeedsUpgrades(const MenuMode_Armory& screen)
{
    const auto required = screen.GetRequiredStats();
    if (!required)
        return false;
    const std::string& weapon = screen.GetView().weapon->friendlyID;
    const WeaponSpecResult result = TestWeaponSpec(weapon, *required, screen.GetMissionType());
    // A count that reaches cannotUpgrade means that upgrades won't do, so the lesson would lead
    // nowhere.
    return !result.passed && CountUpgrades(weapon, *required, result.fails, screen.GetMissionType()) < cannotUpgrade;
}

} // namespace

void FollowArmoryLessons(const MenuMode_Armory& screen)
{
    TutorialManager* lessons = TutorialManager::NullableInstance();
    const ArmoryView& view = screen.GetView();
    if (!lessons || !view.isOwned)
        return;
    if (view.isAfterMission && screen.GetRequest().ending == ArmoryRequest::Ending::Lost && !screen.FindLackingPart().empty())
        lessons->Consume("showArmoryButtons");

    if (const WeaponPartCardDefinition* part = FindLackingPart(screen)) {
        EndReachedArenaTarget();
        const bool isOnItsWay = GetPartTimeToLevelUp(*part) > ServerTime::Span::zero(); // He has paid for it.
        // An upgrade under way needs no more cash, so it doesn't hold up the lesson. Once
        // arenaIntro is complete, missing cash doesn't either.
        if (!isOnItsWay && GetMissingCash(GetPartLevelUpCost(*part, GetPartLevel(*part))) > 0 && !lessons->IsComplete("arenaIntro")) {
            lessons->CancelTutorial(secondUpgrade);
            lessons->BlockMissionFinger();
            // Otherwise the lesson just cancelled could be started again below.
            return;
        }
    }
    if (lessons->IsComplete("upgradeWeapon") && !lessons->IsComplete(secondUpgrade) && NeedsUpgrades(screen))
        lessons->TryStartTutorial(secondUpgrade);
}
