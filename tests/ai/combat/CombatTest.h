// CombatTest.h: figures that walk by the sample's clips, with weapons in their hands.
#pragma once

#include "ai/brain/AIBrainStatus.h"
#include "tests/ai/movement/WalkingTest.h"
#include "tests/support/ShotTest.h"

class CombatTest : public WalkingTest
{
protected:
    /// Alert, and looking forward. Its weapon has so many shots, ten a second.
    static AIBrain& MakeFighter(Vector3 position, std::string_view actions, int clip = 6, std::shared_ptr<SMk_Spawn> spawn = nullptr)
    {
        return Arm(MakeWalker(position, actions, std::move(spawn)), clip);
    }
    static AIBrain& Arm(AIBrain& brain, int clip = 6)
    {
        WeaponController& weapon = Armoury::MakeWeapon({.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1});
        WeaponStats stats = *weapon.GetWeaponStats();
        stats.clipCapacity = clip;
        stats.rateOfFire = 10;
        weapon.SetWeaponStats(std::make_shared<WeaponStats>(stats));
        brain.OwnerChar()->AddWeapon(&weapon.GetSceneObject(), false);
        brain.PostWeaponAdd();
        brain.PostCharacterSetup();
        brain.BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
        return brain;
    }

private:
    struct Armoury : ShotTest {
        using ShotTest::MakeWeapon;
    };
};
