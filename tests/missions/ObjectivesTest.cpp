/*
 * Drives mission objectives, kills, medals and rewards directly, without playing a level. The
 * fixture boots campaign data with one region, Coast; Begin then feeds MissionManager a single
 * record for it and starts a MissionInstance from that record. Tests push entries into its
 * criteria, kill brains or hand over finished shots, and read the counters and flags afterwards.
 * Flags follow the counters only once LateUpdateMission has run, so Add does both. MissionManager,
 * MetaConstsManager and PlayerController keep their state in singletons or statics, which outlive
 * the mission that a test has begun.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/AIBrainStatus.h"
#include "data/PackageFileProvider.h"
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "flow/sessions/MissionCriteria.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

using Entries = std::vector<MissionCriteria::Entry>;

/// Missions without a session: what they count, and what they make of it.
class ObjectivesTest : public testing::Test
{
protected:
    // The order matters: the campaign file has to be in the cache before LoadDataBoot asks for it,
    // and a frame of zero length passes between Finalize and the reading of the answer. The
    // package member is constructed before this body runs, so its path can be used here.
    ObjectivesTest()
    {
        World::Reset();
        Files::ReplaceInCache(package.path / "data/Campaign.JSON",
                              R"([{"regionID": "Coast", "rifleMissions": "hills", "zombieMissions": "graves", "pvpMission": "duel"}])");
        PackageFileProvider provider("Boot");
        MissionManager::Instance()->LoadDataBoot(provider);
        const auto request = provider.Finalize();
        World::Frame(0);
        EXPECT_FALSE(request->AckResponse());
    }

    /// From the fields of its record.
    static std::shared_ptr<MissionInstance> Begin(std::string_view fields, const std::string& set = "hills",
                                                  std::shared_ptr<MissionEvent> event = {})
    {
        // The fields are pasted unchecked behind a comma, so they must hold at least one complete
        // "key": value pair. Doubled braces are how fmt writes a single one: set "hills" gives
        // {"data": [{"UID": "hills", "missionID": "1", ...}]}. The record has to be loaded before
        // the instance below is built from the same region, set and ID.
        MissionManager::Instance()->OnRegionDataLoaded("Coast",
                                                       fmt::format(R"({{"data": [{{"UID": "{}", "missionID": "1", {}}}]}})", set, fields));
        auto mission = std::make_shared<MissionInstance>("Coast", set, "1", std::move(event));
        mission->RequestStartMission();
        // Set by hand before the first update, so that callers receive a mission whose objectives
        // have already been judged once with nothing counted.
        mission->missionStarted = true;
        mission->LateUpdateMission();
        return mission;
    }
    /// Whether it is won by then.
    static bool Add(MissionInstance& mission, const Entries& entries)
    {
        // Counting alone does not refresh the flags; the update has to come between it and the
        // reading. Index 0 belongs to objective1, the only objective these records define.
        mission.objectives.AddToCriteria(entries);
        mission.LateUpdateMission();
        return mission.objectives.ObjectivePass()[0];
    }

    static AIBrain& MakeBrain(bool isEnemy)
    {
        // The scene object is owned by the world, not by the caller, which is why a plain
        // reference can be returned.
        auto& brain = SceneObject::Create("Somebody").AddComponent<AIBrain>();
        brain.isEnemy = isEnemy;
        brain.hasHitAction = true;
        return brain;
    }
    static std::shared_ptr<HitInfo> MakeHit(WeaponController& weapon, int bonus = 0)
    {
        auto hit = std::make_shared<HitInfo>();
        // The hit keeps a bare pointer, so the weapon must live as long as the hit does. Those
        // from MakeWeapon sit on scene objects and are not destroyed by the tests.
        hit->attackingWeapon = &weapon;
        hit->hitBonus = bonus;
        return hit;
    }
    static WeaponController& MakeWeapon(WeaponOwner owner)
    {
        auto& weapon = SceneObject::Create("Rifle").AddComponent<WeaponController>();
        weapon.ownerType = owner;
        return weapon;
    }

private:
    const TemporaryPackageFolder package;
};

// One kill of a guard, who belongs to the class of enemies. It counts under its plain state as
// well as under a prefixed name such as guard_enemyKills; without an amount it adds 1.
const Entries kill{{.state = "enemyKills", .instanceID = "guard", .classID = "enemy"}};

TEST_F(ObjectivesTest, WhatOnlyCountsAtTheEndIsJudgedByTheLastShot)
{
    // The longer raw string delimiter is needed because the text itself contains a bracket
    // followed by a quote, which would end an ordinary R"( literal after time<=60.
    const auto mission = Begin(R"-("objective1": "(enemyKills>=2)&&(time<=60)")-");
    EXPECT_FALSE(mission->objectives.TestCriteriaLookAhead(kill));
    EXPECT_FALSE(Add(*mission, kill));
    // The look ahead and the Add have both seen this kill. Had the look ahead been counted too,
    // the value would be 2, and the objective already met.
    EXPECT_EQ(mission->objectives.GetCriteriaParameterValue("guard_enemyKills"), 1) << "A look ahead changes nothing.";

    EXPECT_TRUE(mission->objectives.TestCriteriaLookAhead(kill));
    // While the last shot is in flight the second kill is only foreseen: the counter still stands
    // at 1, yet the final state has to report the win.
    PlayerController::finalKillShotActive = true;
    mission->objectives.SetObjectiveFailStateAvailable(false);
    mission->LateUpdateMission();
    EXPECT_TRUE(mission->objectives.ObjectiveFinalState()[0]) << "The server hears of it while the shot still flies.";

    PlayerController::finalKillShotActive = false; // It has missed.
    mission->LateUpdateMission();
    EXPECT_FALSE(mission->objectives.ObjectivePass()[0] || mission->objectives.ObjectiveFinalState()[0]);
    // The objective needs both of its halves. With time reading 999,999 the half time<=60 is
    // false, so a mission still running is not won through it by itself.
    EXPECT_EQ(mission->objectives.GetCriteriaParameterValue("time"), 999'999);
    EXPECT_TRUE(Add(*mission, kill)) << "The next one hits.";
    Add(*mission, {{.state = "playerDeaths"}});
    EXPECT_TRUE(mission->objectives.ObjectiveFail()[1]) << "Until it has ended, it can be lost again.";
    EXPECT_TRUE(mission->objectives.TestCriteriaLookAhead(kill));
    // The same look ahead gave true one line earlier although the player had died. Only the ending
    // of the mission makes the loss final.
    mission->missionEnding = true;
    EXPECT_FALSE(mission->objectives.TestCriteriaLookAhead(kill)) << "Who has lost can't win any more.";
}

TEST_F(ObjectivesTest, TheLoserReadsWhatHeHasLostBy)
{
    // The text is a list of state:text pairs parted by bars. As long as none of the states has
    // been counted, the generic text is used.
    const auto mission = Begin(R"("objective1": "enemyKills>=2", "objective1FailText": "playerSniped:TX_Sniped|exit:TX_Escaped")");
    EXPECT_EQ(mission->objectives.ObjectiveFailText(0), "TX_ObjectiveFail_Generic");
    Add(*mission, {{.state = "exit"}});
    EXPECT_EQ(mission->objectives.ObjectiveFailText(0), "TX_Escaped");
    // The exit stays counted, so both pairs apply now. The sniper's text is the one shown; its
    // pair stands first in the list.
    Add(*mission, {{.state = "playerSniped"}});
    EXPECT_EQ(mission->objectives.ObjectiveFailText(0), "TX_Sniped");
    // A text without a colon is no list and is returned as it is, with no event needed.
    EXPECT_EQ(Begin(R"("objective1FailText": "TX_Lost")")->objectives.ObjectiveFailText(0), "TX_Lost");
}

TEST_F(ObjectivesTest, TargetsAreTaggedByWhatTheObjectiveCounts)
{
    // A prefix in the objective is compared with the spawn's instanceID (guard) or its classID
    // (enemy), also inside a conjunction. Without a prefix everybody counts, and sniper matches
    // neither, so the tag stays unknown. An override wins over this, except for the word
    // "undefined", which leaves the result as if there were none.
    const struct {
        const char* objective;
        const char* tagOverride;
        TagType type;
    } cases[] = {
        {"guard_kills>=1", "", TagType::primary},
        {"(enemy_headshots>=1)&&(time<=60)", "", TagType::primary},
        {"kills>=3", "", TagType::primary},
        {"sniper_kills>=1", "", TagType::unknown},
        {"guard_kills>=1", "secondary", TagType::secondary},
        {"guard_kills>=1", "undefined", TagType::primary},
    };
    for (const auto& [objective, tagOverride, type] : cases) {
        SMk_Spawn spawn;
        spawn.instanceID = "guard";
        spawn.classID = "enemy";
        spawn.tagOverride = tagOverride;
        EXPECT_EQ(Begin(fmt::format(R"("objective1": "{}")", objective))->objectives.ResolveTagType(&spawn, nullptr), type) << objective;
    }
    // Without a spawn there is nothing to compare a prefix with, but an objective that has none
    // still gives the primary tag.
    EXPECT_EQ(Begin(R"("objective1": "kills>=1")")->objectives.ResolveTagType(nullptr, nullptr), TagType::primary);
}

TEST_F(ObjectivesTest, MedalsOfAnEventEndAtItsMaximum)
{
    // Unbuffed medals add up in killMedals: 9 stays below the maximum of 10, then 9 + 3 = 12 is
    // cut to 10. Reaching the maximum is what makes allKillMedalsCollected count as 1.
    const auto event = std::make_shared<MissionEvent>(MissionEvent{.killMedalsMax = 10});
    const auto mission = Begin(R"("objective1": "allKillMedalsCollected>=1")", "graves", event);
    EXPECT_FALSE(Add(*mission, {{.state = "killMedalsUnbuffed", .amount = 9}}));
    EXPECT_TRUE(Add(*mission, {{.state = "killMedalsUnbuffed", .amount = 3}}));
    EXPECT_EQ(mission->objectives.GetCriteriaParameterValue("killMedals"), 10);
}

TEST_F(ObjectivesTest, ARaidBossHasTheHealthThatTheServerKnows)
{
    const auto event =
        std::make_shared<MissionEvent>(MissionEvent{.raidBossPack = "giant", .raidBossHealth = 500, .raidBossMaxHealth = 900});
    const auto mission = Begin(R"("objective1": "kills>=1")", "graves", event);
    mission->raidBossMult = 2;
    // The mission is made current before the boss is created, since his health comes from its
    // event and not from his preset.
    MissionManager::Instance()->currentMissionInstance = mission;
    AIBrain& boss = *AIBrainManager::Instance()->CreateBrain(nullptr, SceneObject::Create("boss"), "PRESET: raidbosshit");
    World::Frame(0.01f);
    EXPECT_EQ(boss.MaxHealth(), 900);
    // Damage is doubled by raidBossMult and health stays whole, with the loss rounded up: 5.1
    // becomes 10.2 and takes 11, so 500 falls to 489. 239.5 takes 479 and leaves 10, and 4.8
    // becomes 9.6, which takes the last 10. A KillShotTest hit only asks and takes nothing.
    const struct {
        float damage;
        HitTestType type;
        float left;
    } hits[] = {{5.1f, HitTestType::Normal, 489},
                {100, HitTestType::KillShotTest, 489},
                {239.5f, HitTestType::Normal, 10},
                {4.8f, HitTestType::Normal, 0}};
    for (const auto& each : hits) {
        EXPECT_FALSE(boss.IsDead());
        const auto hit = std::make_shared<HitInfo>();
        hit->damage = each.damage;
        hit->hitTestType = each.type;
        boss.HitBrain(*hit);
        EXPECT_EQ(boss.GetHealth(), each.left) << each.damage;
    }
    // Zero health alone would not be enough; the brain's state machine has to have arrived at
    // death as well.
    EXPECT_EQ(boss.BrainStatus()->currentState, AIStatus::Dead) << "He has fallen, and not only in the books.";
}

TEST_F(ObjectivesTest, EachDeathCountsOnceWhateverBringsIt)
{
    // Two kinds of victim times five deaths make ten kills. The goal of 99 stays out of reach, so
    // the mission can't be won halfway.
    const auto mission = Begin(R"("objective1": "enemyKills>=99")");
    MissionManager::Instance()->currentMissionInstance = mission;
    struct Death {
        const char* name;
        // A plain function pointer, so the lambdas in the table must not capture anything and get
        // their victim as an argument.
        void (*come)(AIBrain& brain);
    };
    const Death deaths[] = {
        {"a hit",
         [](AIBrain& brain) {
             const auto hit = std::make_shared<HitInfo>();
             hit->damage = 100'000;
             brain.HitBrain(*hit);
         }},
        {"somebody's hit", [](AIBrain& brain) { brain.HitBrainWithKillDamage(DamageType::Melee, nullptr); }},
        {"the level's script", [](AIBrain& brain) { brain.KillMe(); }},
        {"a delay", [](AIBrain& brain) { brain.DelayedKill(0.05f); }},
        {"no hit", [](AIBrain& brain) { brain.DieOf(*std::make_shared<HitInfo>()); }},
    };
    int count = 0;
    for (const char* victim : {"hit", "destructible:healthOverride=10"})
        for (const auto& [name, come] : deaths) {
            SCOPED_TRACE(fmt::format("{} {}", victim, name));
            AIBrain& brain = *AIBrainManager::Instance()->CreateBrain(std::make_shared<SMk_Spawn>(), SceneObject::Create("enemy"),
                                                                      fmt::format("PRESET: sethealth {}", victim));
            brain.PostCharacterSetup();
            World::Frame(0.1f);
            come(brain);
            // These frames give the delayed kill of 0.05 its time, and would also reveal a death
            // that is counted again in a later frame.
            for (int i = 0; i < 3; ++i)
                World::Frame(0.1f);
            EXPECT_TRUE(brain.IsDead());
            // The victim is already dead, so this further kill must leave the counter alone. The
            // expected count grows by exactly one per victim.
            brain.HitBrainWithKillDamage(DamageType::ForceKill, nullptr);
            EXPECT_EQ(mission->objectives.GetCriteriaParameterValue("enemyKills"), ++count);
        }
}

TEST_F(ObjectivesTest, AShotCountsWhomItHasKilled)
{
    MetaConstsManager::metaConsts->campaignMaxHeadshots = 2;
    MetaConstsManager::metaConsts->campaignMaxMultikills = 2;
    const auto mission =
        Begin(R"("objective1": "enemyKills>=9", "headShotReward": "commodityCash:10", "multiKillReward": "commodityCash:20")");
    WeaponController& rifle = MakeWeapon(WeaponOwner::Player);
    MissionCriteriaUpdate shot;
    shot.Initialise(&rifle);
    // A shot by the player without a single hit is a miss, and returns false. The same empty shot
    // from an enemy's weapon leaves numMisses at 1.
    EXPECT_FALSE(mission->ProcessCriteriaUpdate(shot, false, false));
    EXPECT_EQ(mission->numMisses, 1);
    shot.Initialise(&MakeWeapon(WeaponOwner::Enemy));
    mission->ProcessCriteriaUpdate(shot, false, false);
    EXPECT_EQ(mission->numMisses, 1) << "Others may miss.";

    for (int i = 0; i < 2; ++i) {
        AIBrain &first = MakeBrain(true), &second = MakeBrain(true), &civilian = MakeBrain(false);
        const auto forced = MakeHit(rifle), real = MakeHit(rifle, HitInfo::HeadShot);
        forced->damageType = DamageType::ForceKill;
        // The same object serves both rounds, so Initialise has to drop the victims of the round
        // before; the totals below depend on it.
        shot.Initialise(&rifle);
        shot.numHits = 3;
        shot.AddBrainKilled(first, *forced);
        shot.AddBrainKilled(second, *MakeHit(rifle, HitInfo::HeadShot));
        // A real hit replaces a forced one on the same brain, and the forced one that follows does
        // not replace it again. So the first enemy keeps his headshot and is listed once.
        shot.AddBrainKilled(first, *real);
        shot.AddBrainKilled(first, *forced);
        shot.AddBrainKilled(civilian, *MakeHit(rifle));
        // The civilian was added last but stands first in the list. He is no enemy, so the
        // multikill counts 2 and not 3.
        EXPECT_EQ(shot.brainsKilled.at(0).brain, &civilian);
        EXPECT_EQ(shot.GetBrainKilledEntry(first), real.get());
        EXPECT_TRUE(mission->ProcessCriteriaUpdate(shot, false, false));
        EXPECT_EQ(real->multiKillHitCount, 2);
    }
    // Each round has two enemies, both killed by headshots: 2 x 2 kills, 2 x 2 headshots and one
    // multikill per round. The counters go on past the limits of the rewards: four headshots bring
    // 2 x 10, two multikills bring 20 once.
    EXPECT_EQ(std::tuple(mission->numKills, mission->numHeadShots, mission->numMultiKills), std::tuple(4, 4, 2));
    EXPECT_EQ(mission->headShotBase, 20) << "Only the first two bring cash.";
    EXPECT_EQ(mission->multiKillBase, 20) << "Only the first one does.";
}

TEST_F(ObjectivesTest, TheLastRegionMayHaveGoneMeanwhile)
{
    const TemporaryPersistentFolder folder;
    MissionManager& manager = *MissionManager::Instance();
    // The campaign data booted by the fixture knows only Coast. A profile that names Island falls
    // back to it instead of returning a region that can't be found.
    for (const auto& [played, region] : {std::pair("Coast", "Coast"), {"Island", "Coast"}}) {
        MissionManager::WriteProfileMission("rifle", played);
        EXPECT_EQ(manager.ProfileRegion("rifle"), region);
    }
}

TEST_F(ObjectivesTest, WhoHasWonCannotRunOutOfTime)
{
    const auto mission = Begin(R"("objective1": "allKillMedalsCollected>=1")", "graves");
    // An ending mission has its result already, so the timeout that arrives afterwards must not
    // bring up the screen of a lost one.
    mission->missionEnding = true;
    mission->OnMissionTimeout();
    EXPECT_FALSE(GameHUDManager::Instance()->IsSnipedHUDActive());
}

TEST_F(ObjectivesTest, TheLastShotCountsOnceThoughItIsCountedEarly)
{
    const auto mission = Begin(R"("objective1": "enemyKills>=9")");
    WeaponController& rifle = MakeWeapon(WeaponOwner::Player);
    MissionCriteriaUpdate shot;
    shot.Initialise(&rifle);
    shot.AddBrainKilled(MakeBrain(true), *MakeHit(rifle));
    shot.numHits = shot.raidBossHits = 1;
    // The early pass counts the kill at once, and the regular pass for the same shot is swallowed,
    // so the count stays at 1. That swallowing works once: the next regular pass counts again and
    // gives 2. The hits on a raid boss follow the same rule.
    for (const auto& [early, kills] : {std::pair(true, 1), {false, 1}, {false, 2}}) {
        mission->ProcessCriteriaUpdate(shot, true, early);
        EXPECT_EQ(mission->numKills, kills);
        EXPECT_EQ(mission->numRaidBossHits, kills);
    }

    // The shell may also be faster than the camera, which then has nothing left to do.
    mission->lastShot.SetCriteriaFailsafe(shot);
    // The shot kept as failsafe must be gone after the regular pass, or it could be counted a
    // second time.
    mission->ProcessCriteriaUpdate(shot, true, false);
    EXPECT_FALSE(mission->lastShot.GetCriteriaFailsafe());
}

} // namespace
