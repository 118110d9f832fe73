/*
 * Plays missions of two regions from their start to their result, driven by simulated mouse and
 * keyboard input or by none at all. The usual path is PlayWellArmed to begin a mission, then Fight
 * or Sleep to step the world in fixed frames until the mission asks to end, then checks of
 * success, duration and objectives. Tests of RegionISL call LoadIslands first, since its data has
 * to be there before a mission of it begins. A test that goes on to another mission closes the
 * result with LeaveResult before the next Play.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "core/Helper.h"
#include "devtools/Sharpshooter.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/input/Input.h"
#include "engine/physics/Rigidbody.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/LevelObjects.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/scenario/ScenarioManager.h"
#include "server/RequestHandle.h"
#include "tests/support/MissionTest.h"
#include "world/characters/death/RagdollDeath2.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

// Time advances by this fixed step and not by the clock, so durations in these tests are game
// seconds and don't depend on the speed of the machine.
constexpr float frame = 1 / 30.f; // in seconds

/// Missions of the regions, with a weapon that is as good as they recommend.
class RegionMissionsByHandTest : public MissionTest
{
protected:
    // Returns false instead of asserting, because gtest's ASSERT macros need a void function;
    // callers wrap it in ASSERT_TRUE. Play has to succeed first, as the lines after it dereference
    // the active player, his weapon and the mission's recommended spec.
    static bool PlayWellArmed(const std::string& set, const std::string& mission, const std::string& region = "RegionMDE")
    {
        if (!Play(set, mission, region))
            return false;
        WeaponController& rifle = *PlayerController::GetActivePlayer()->GetWeapon();
        // The damage is changed in a copy, so the stats object that the weapon held until now
        // keeps its own values.
        const auto stats = std::make_shared<WeaponStats>(*rifle.GetWeaponStats());
        // A recommended damage below 1 becomes 1. FightBoss divides by this number, so it must not
        // be 0.
        stats->shotDamage = std::max(GetMission().RecommendedWeaponSpec()->GetStat(WeaponStatID::Damage), 1.f);
        rifle.SetWeaponStats(stats);
        return true;
    }
    /// Through the scope, at whom he sees. Returns how many seconds it took until the mission was decided.
    float Fight(float reaction, bool atHeads = false)
    {
        // The loop ends when the mission asks to end or after 240 game seconds, about 7200 frames.
        // Running into that limit isn't reported as such, so callers check the returned time or
        // missionSuccess.
        Sharpshooter shooter;
        shooter.reaction = reaction;
        shooter.atHeads = atHeads;
        PlayerController& player = *PlayerController::GetActivePlayer();
        // Reset here because the field belongs to the fixture: a second fight in the same test
        // would otherwise start from the minimum of the first.
        leastHealth = 1;
        float time = 0;
        for (; time < 240 && !GetMission().MissionEndRequested(); time += frame) {
            // Pressed while the zoom hasn't begun at all. Once the blend is above 0 there are no
            // further presses, but if the sights come down to 0 again, the next frame raises them.
            if (player.sightsZoomBlend == 0)
                Press(KeyCode::Mouse1);
            // The order matters: the turn is sent before the button, the button is down while
            // World::Frame runs, and it is released afterwards. A shot is thus a press of one
            // frame, and the next shot is a new press.
            const Sharpshooter::Aim aim = shooter.Look(frame);
            Input::Send(MouseMove{{}, aim.turn});
            if (aim.fires)
                Input::Send(KeyChange{KeyCode::Mouse0, true});
            World::Frame(frame);
            if (aim.fires)
                Input::Send(KeyChange{KeyCode::Mouse0, false});
            // Sampled after the frame, so this is the lowest point of the fight and not the health
            // at its end.
            leastHealth = std::min(leastHealth, player.GetAIBrain()->NormalisedHealth());
        }
        return time;
    }
    /// The same for somebody who does nothing.
    static float Sleep()
    {
        float time = 0;
        for (; time < 240 && !GetMission().MissionEndRequested(); time += frame)
            World::Frame(frame);
        return time;
    }
    void LoadIslands()
    {
        Start();
        ASSERT_TRUE(AwaitMenu());
        const auto region = MissionManager::Instance()->LoadRegionData("RegionISL");
        // Loading goes on over several frames; the region is usable once KeepWaiting turns false.
        ASSERT_TRUE(AwaitThat([&] { return !region->KeepWaiting(); }));
    }
    // Checks a boss fight from both ends: the boss must need more than five hits, the helper must
    // have no brain before the fight and one after it, and the fight must be won in time. With 600
    // health and 100 damage, hits is 6, so a victory within 6 seconds would fail.
    void FightBoss(const char* mission, const char* boss, const char* helper, const char* set = "mdeBoss", const char* region = "RegionMDE")
    {
        ASSERT_TRUE(PlayWellArmed(set, mission, region));
        // Looks the spawn point up anew at each call, and the brain is asked for after that, which
        // is how the same helper can be without a brain first and have one later.
        const auto find = [](const char* name) { return ScenarioManager::Instance()->FindSpawnByMarkupID(name); };
        const float hits =
            find(boss)->GetBrain()->MaxHealth() / PlayerController::GetActivePlayer()->GetWeapon()->GetWeaponStats()->shotDamage;
        EXPECT_GT(hits, 5);
        EXPECT_FALSE(find(helper)->GetBrain());
        const float time = Fight(0.8f);
        EXPECT_TRUE(GetMission().missionSuccess);
        EXPECT_GT(time, hits) << "Each shot takes a second.";
        EXPECT_LT(time, 120);
        EXPECT_TRUE(find(helper)->GetBrain()) << "He has called for help.";
        // gtest evaluates the streamed text when the check fails. At least one error has been
        // captured by then, so back() has a line to return.
        EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
    }

    // Captures from the construction of the fixture on, so errors logged while a mission loads
    // count as well.
    const LogCapture log;
    float leastHealth = 1; ///< of the player in the last fight, as a part of all
};

TEST_F(RegionMissionsByHandTest, WhoeverGetsThroughTheGateIsGone)
{
    ASSERT_TRUE(PlayWellArmed("mdeRifle", "3"));
    const float lost = Sleep();
    // One runner at the exit is enough to lose. This value also tells the loss apart from a Sleep
    // that merely reached its limit, where missionSuccess would be false too.
    EXPECT_EQ(GetMission().objectives.GetCriteriaParameterValue("exit"), 1);
    EXPECT_FALSE(GetMission().missionSuccess);
    EXPECT_GT(lost, 20) << "He was warned, and had the time.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

// Uses Play and not PlayWellArmed, because the damage is set in the hit itself and passed straight
// to the brain, without aiming or firing.
TEST_F(RegionMissionsByHandTest, AWeaponThatTheMenusCallEnoughNeedsOneShot)
{
    ASSERT_TRUE(Play("mdeRifle", "3"));
    WeaponController& rifle = *PlayerController::GetActivePlayer()->GetWeapon();
    const auto hit = std::make_shared<HitInfo>();
    hit->attackingWeapon = &rifle;
    hit->damage = 114; // The squad makes 119.7 of it.
    // 114 times the buff of 1.05 is 119.7. If the recommended damage of the mission changes, the
    // 114 must change with it, which is why this check stops the test.
    ASSERT_EQ(GetBuffedStat(rifle.GetBaseID(), WeaponStatID::Damage, hit->damage),
              GetMission().RecommendedWeaponSpec()->GetStat(WeaponStatID::Damage));
    AIBrain& thief = *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard_1")->GetBrain();
    thief.HitBrain(*hit);
    EXPECT_TRUE(thief.IsDead()) << thief.GetHealth();
}

TEST_F(RegionMissionsByHandTest, WhoStopsAllRunnersWins)
{
    ASSERT_TRUE(PlayWellArmed("mdeRifle", "3"));
    const float won = Fight(0.8f);
    EXPECT_TRUE(GetMission().missionSuccess) << GetMission().numKills;
    EXPECT_GT(won, 25) << "They run before he has five.";
}

TEST_F(RegionMissionsByHandTest, TheTruckGetsAwayWithTheCash)
{
    ASSERT_TRUE(PlayWellArmed("mdeCash", "1"));
    // Without this much health the idle player could be killed first, and the mission would end by
    // his death instead of by the truck's escape. The brain list holds pointers, hence the second
    // dereference, and the player must be in it.
    const auto& brains = AIBrainManager::Instance()->BrainList();
    (*std::ranges::find_if(brains, &AIBrain::IsPlayer))->SetFullHealth(1e6f, 1e6f);
    const float lost = Sleep();
    EXPECT_GT(lost, 60) << "He had the time.";
    // Well below the limit of 240 in Sleep, so a mission that never ends fails here.
    EXPECT_LT(lost, 150);
    EXPECT_EQ(GetMission().objectives.GetCriteriaParameterValue("exit"), 1);
    EXPECT_TRUE(LeaveResult().starts_with("Mission failed"));
}

// With the driver dead, the truck can't decide the mission in the usual way. It must still end
// before 150 seconds, and as a loss; what exactly ends it is left open.
TEST_F(RegionMissionsByHandTest, MissionsWithATruckEndWithoutItsDriver)
{
    for (const auto& [set, mission] : {std::pair("mdeCash", "1"), std::pair("mdeBoss", "2")}) {
        ASSERT_TRUE(PlayWellArmed(set, mission));
        Run(0.5f);
        Shoot(*ScenarioManager::Instance()->FindSpawnByMarkupID("Driver")->GetBrain());
        EXPECT_LT(Sleep(), 150) << set;
        EXPECT_FALSE(GetMission().missionSuccess) << set;
        LeaveResult();
    }
}

TEST_F(RegionMissionsByHandTest, TheGatekeeperHasFriendsAndFalls)
{
    FightBoss("1", "Guard", "Friend_1");
}

TEST_F(RegionMissionsByHandTest, TheForemanHasMenAndFalls)
{
    FightBoss("2", "Foreman", "Left");
}

TEST_F(RegionMissionsByHandTest, TheBuyerHasCustomersAndFalls)
{
    // Has to come before FightBoss, which starts the mission at once.
    LoadIslands();
    FightBoss("1", "Buyer", "Friend_1", "islBoss", "RegionISL");
}

TEST_F(RegionMissionsByHandTest, PistolAndShotgunAreEnoughOnTheShore)
{
    // The cards are changed before LoadIslands starts the game, so that the new player already
    // owns pistol and shotgun.
    const auto file = serverFolder.path / "content/server/NewPlayer.json";
    std::string cards = Files::Read(file).value();
    constexpr std::string_view rifle = R"({"fID": "weaponRifle"})";
    // Needs the exact text in the file: if find returns npos, replace throws std::out_of_range and
    // the test fails here.
    cards.replace(cards.find(rifle), rifle.size(), R"({"fID": "weaponRifle"}, {"fID": "weaponPistol"}, {"fID": "weaponShotgun"})");
    Files::ReplaceInCache(file, cards);
    LoadIslands();
    for (const auto& [set, weapon] : {std::pair("islPistol", "weaponPistol"), {"islShotgun", "weaponShotgun"}}) {
        // Plain Play leaves the weapons with their own stats, since the test is about whether
        // these are enough.
        ASSERT_TRUE(Play(set, "1", "RegionISL"));
        EXPECT_EQ(PlayerController::GetActivePlayer()->GetWeapon()->GetBaseID(), weapon);
        const float time = Fight(0.5f, true);
        EXPECT_GT(time, 12) << set;
        EXPECT_LT(time, 120) << set;
        EXPECT_TRUE(GetMission().missionSuccess) << set;
        LeaveResult();
    }
}

// Pairs each mission with an event in the level. The event must not have happened at the start and
// must have happened once the mission is won, so a victory that comes too early fails.
TEST_F(RegionMissionsByHandTest, NoMissionOfTheIslandsIsWonBeforeItsMoment)
{
    const auto getPlace = [](const char* vehicle) {
        return ScenarioManager::Instance()->FindSpawnByMarkupID(vehicle)->GetBrain()->GetTransform().GetPosition();
    };
    const struct {
        const char* set;
        const char* mission;
        const char* moment;
        // Asked anew each time, since vehicles and objects are looked up by name in the mission
        // that is running at that moment.
        std::function<bool()> hasCome;
    } cases[] = {
        {"islRifle", "1", "The ferry has left.", [&] { return getPlace("Steamer").x > -42; }},
        {"islRifle", "2", "The nets lie on the ground.",
         [] { return LevelObjects::Find("Net 1")->GetTransform().GetLocalScale().y < 0.2f; }},
        {"islRifle", "3", "The lighthouse is lit.", [] { return LevelObjects::Find("Beacon")->IsActive(); }},
        {"islCash", "1", "The boat is near the sandbank.", [&] { return getPlace("Boat").x > -12; }},
    };
    LoadIslands();
    for (const auto& each : cases) {
        SCOPED_TRACE(each.moment);
        ASSERT_TRUE(PlayWellArmed(each.set, each.mission, "RegionISL"));
        EXPECT_FALSE(each.hasCome());
        EXPECT_LT(Fight(0.4f), 100);
        EXPECT_TRUE(GetMission().missionSuccess);
        // Has to be asked before LeaveResult, while the level of the mission is still there.
        EXPECT_TRUE(each.hasCome());
        LeaveResult();
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(RegionMissionsByHandTest, TheIslandsBeginWithAMissionForSlowPlayers)
{
    LoadIslands();
    ASSERT_TRUE(PlayWellArmed("islRifle", "1", "RegionISL"));
    // A reaction of 10, against 0.4 to 0.8 in the other fights with a rifle. The player must still
    // win, and his health must not fall to 0.3 even for a moment.
    Fight(10);
    EXPECT_TRUE(GetMission().missionSuccess);
    EXPECT_GT(leastHealth, 0.3f);
}

TEST_F(RegionMissionsByHandTest, ThievesOnBoatsFireOneAfterTheOther)
{
    LoadIslands();
    ASSERT_TRUE(PlayWellArmed("islCash", "1", "RegionISL"));
    const auto getWeapon = [](const char* thief) {
        return ScenarioManager::Instance()->FindSpawnByMarkupID(thief)->GetBrain()->GetWeapon();
    };
    // The contains check below keeps the first time for each thief. If Bow begins at 5, Middle
    // must begin after 8, and Stern more than 3 seconds after Middle.
    Map<std::string, float> first; // When each begins, in seconds.
    PlayerController::GetActivePlayer()->GetAIBrain()->SetFullHealth(100'000, 100'000);
    for (float time = 0; time < 60 && first.size() < 3; time += frame) {
        World::Frame(frame);
        for (const char* thief : {"Bow", "Middle", "Stern"})
            if (getWeapon(thief)->IsFiring() && !first.contains(thief))
                first[thief] = time;
    }
    // Stops the test if one never fired, because the subscripts below would add a missing thief
    // with time 0.
    ASSERT_EQ(first.size(), 3);
    EXPECT_GT(first["Middle"], first["Bow"] + 3);
    EXPECT_GT(first["Stern"], first["Middle"] + 3);
}

TEST_F(RegionMissionsByHandTest, WhoIsShotOnTheFerryLeavesWithIt)
{
    LoadIslands();
    ASSERT_TRUE(PlayWellArmed("islRifle", "1", "RegionISL"));
    AIBrain& player = *PlayerController::GetActivePlayer()->GetAIBrain();
    player.SetFullHealth(100'000, 100'000);
    const auto find = [](const char* name) { return ScenarioManager::Instance()->FindSpawnByMarkupID(name)->GetBrain(); };
    ASSERT_TRUE(AwaitThat([&] { return find("Middle deck"); }));
    Run(2);
    AIBrain& thief = *find("Middle deck");
    const Transform& ferry = find("Steamer")->GetTransform();
    // A copy, whereas ferry is a reference whose position goes on changing.
    const Vector3 start = ferry.GetPosition();
    thief.HitBrainWithKillDamage(DamageType::Normal, &player);
    Run(15);
    // More than 16 is needed for the check of z below. A body left behind in the world would move
    // by that much against the ferry, for example from z = 7 to z = -10, and so end outside of -8
    // to 8 wherever on deck it fell.
    EXPECT_GT(Distance(ferry.GetPosition(), start), 16) << "Its whole length";
    const Rigidbody& chest = *thief.GetRagdollDeath()->GetRigidbodyByName("Shoulders");
    // In the ferry's own coordinates, so the result doesn't depend on how far it has sailed.
    const Vector3 place = ferry.InverseTransformPoint(chest.GetWorldCenterOfMass());
    EXPECT_LT(std::abs(place.z), 8);
    EXPECT_GT(place.y, 5) << "He lies on deck.";
}

// Runs the same phase twice with a restart from the pause menu in between. The second pass shows
// that health and gate are back at their start, and that half health opens the gate again.
TEST_F(RegionMissionsByHandTest, AFightThatBeginsAnewHasAllItsPhases)
{
    ASSERT_TRUE(PlayWellArmed("mdeBoss", "1"));
    for (const bool isFirst : {true, false}) {
        // Boss and grille are fetched in each pass, because the restart replaces the mission they
        // belong to.
        AIBrain& boss = *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
        const Transform& grille =
            *Helper::FindInChildren<Transform>(ScenarioManager::Instance()->GetInteractByName("Gate")->interactObject, "Grille");
        EXPECT_EQ(boss.NormalisedHealth(), 1);
        EXPECT_NEAR(grille.GetLocalPosition().y, 0, 0.01f);
        boss.SetHealth(boss.MaxHealth() / 2);
        Run(8);
        EXPECT_GT(grille.GetLocalPosition().y, 1.9f) << "It stays open.";
        if (!isFirst)
            break;
        Press(KeyCode::Escape);
        Run(0.5f);
        // Kept for comparing addresses and not dereferenced after the restart. Waiting for
        // missionStarted alone could succeed at once with the old mission.
        const MissionInstance* before = &GetMission();
        Touch("Button: Restart");
        ASSERT_TRUE(AwaitThat([&] { return &GetMission() != before && GetMission().missionStarted; }));
        ASSERT_TRUE(AwaitMode(MenuModes::inGame));
    }
}

TEST_F(RegionMissionsByHandTest, BossesWinAgainstWhoeverDoesNothing)
{
    for (const char* mission : {"1", "2"}) {
        ASSERT_TRUE(PlayWellArmed("mdeBoss", mission));
        EXPECT_LT(Sleep(), 150);
        EXPECT_FALSE(GetMission().missionSuccess);
        EXPECT_TRUE(LeaveResult().starts_with("Mission failed"));
    }
}

} // namespace
