/*
 * Checks what a HitInfo derives from a hit: the part of the body and its text, bonuses for a kill,
 * the point where a shot leaves the body, and the damage counted against a raid boss. The first
 * three need little more than fields set by hand, while boss damage adds up in the shell that the
 * attacking core belongs to.
 */
#include "ai/character/BrainHealth.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "tests/support/ShotTest.h"
#include "tuning/MetaConsts.h"

using HitInfoTest = ShotTest;

TEST_F(HitInfoTest, TagsTellPartsOfTheBody)
{
    struct Case {
        int tag, part, priority;
    };
    // 64 is ignored beside a part, so 64 | 8 counts as 8, and alone it is no part. 128 alone
    // counts as part 4 but with a priority of its own. Mixtures such as 128 | 8 give 0 for both.
    for (const Case& each : {Case{2, 4, 30}, Case{4, 4, 30}, Case{8, 8, 40}, Case{16, 16, 20}, Case{32, 32, 10}, Case{64 | 8, 8, 40},
                             Case{128, 4, 35}, Case{64, 0, 0}, Case{3, 0, 0}, Case{128 | 8, 0, 0}, Case{0, 0, 0}}) {
        HitInfo hit;
        hit.drcCollisionTag = each.tag;
        EXPECT_EQ(hit.GetBaseBodyPartTag(), each.part) << each.tag;
        EXPECT_EQ(HitInfo::GetBodyPartPriority(each.tag), each.priority) << each.tag;
        std::string text;
        Color colour;
        EXPECT_EQ(hit.GetHitText(text, colour), each.part != 0);
        EXPECT_EQ(text.empty(), each.part == 0);
    }
}

TEST_F(HitInfoTest, KillsEarnBonuses)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    AIBrain& victim = MakeVictim({});
    const auto award = [&](int hitsBefore, float aliveTime, float distance, int tag) {
        victim.health->numHitsOnNewShell = hitsBefore;
        victim.health->aliveTime = aliveTime;
        HitInfo hit;
        hit.attackingProjCore = std::make_shared<ProjectileCore>();
        hit.hitPoint = {0, 0, distance};
        hit.drcCollisionTag = tag;
        hit.UpdateHitBonusOnBrainKilled(&victim);
        return hit.hitBonus;
    };
    // Values that just miss both bonuses. Each later case crosses one limit: slow - 2 is a second
    // under the time, near + 2 is one over the distance.
    const float slow = consts.hitBonusFastKillTime + 1, near = consts.hitBonusLongDistanceKillDistance - 1;
    EXPECT_EQ(award(1, slow, near, 4), 0);
    EXPECT_EQ(award(1, slow, near, 8), HitInfo::HeadShot);
    EXPECT_EQ(award(0, slow, near, 4), HitInfo::OneShotKill);
    EXPECT_EQ(award(1, slow - 2, near, 4), HitInfo::FastKill);
    EXPECT_EQ(award(1, slow, near + 2, 4), HitInfo::LongDistance);
}

TEST_F(HitInfoTest, ShotsThroughBodiesComeOutBehind)
{
    const AIBrain& victim = MakeVictim({0, 0, 5});
    HitInfo hit;
    hit.hitPoint = {0, 0, 4.5f};
    EXPECT_EQ(hit.GetHitExitPoint(), hit.hitPoint) << "It has hit nothing.";
    hit.receivingCollider = victim.GetSceneObject().GetComponent<Collider>();
    // The body is centred at 5 and entered at 4.5, so the shot comes out at 5.5 on the other side.
    EXPECT_NEAR(hit.GetHitExitPoint().z, 5.5f, 1e-3);
}

TEST_F(HitInfoTest, BossesLoseNoMoreThanTheyHave)
{
    const auto shell = ShellManager::Instance()->CreateShell(nullptr, HitTestType::Normal, true);
    shell->DummyInit("");
    HitInfo hit;
    std::int64_t damage = 60;
    hit.RecordRBDamage(damage, 50, 100);
    EXPECT_EQ(damage, 60) << "Nobody has fired.";
    hit.attackingProjCore = shell->GetProjectileCore(0);
    hit.RecordRBDamage(damage, 10, 100);
    EXPECT_EQ(damage, 60);
    hit.RecordRBDamage(damage, 10, 100);
    // With 10 of 100 gone, 90 are left for this shell. The first hit took 60, so the second is cut
    // to 30, yet counts as a hit.
    EXPECT_EQ(damage, 30);
    EXPECT_EQ(shell->GetCriteriaUpdate().raidBossDamage, 90);
    EXPECT_EQ(shell->GetCriteriaUpdate().raidBossHits, 2);
}
