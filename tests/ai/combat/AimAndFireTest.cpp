// How figures choose whom they attack, and how they fire.
#include "ai/combat/AIAction_AimAndFire.h"

#include "ai/combat/AIAction_SniperFire.h"
#include "engine/Callback.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "tests/ai/combat/CombatTest.h"

namespace
{

// Markers around the place where the tests put their fighter, (10, 0, 5), looking along z: Well is
// 1 m ahead, TowerB 14 m ahead, and TowerA 9 m to the side, at a right angle.
class AimAndFireTest : public CombatTest
{
protected:
    AimAndFireTest()
    {
        scenario.markupSections.emplace_back(&SceneObject::Create("Miscellaneous"));
        Load(R"({
            "playerMarkups": [{"markupID": "Start", "markUpPos": {"x": 10, "y": 4, "z": 1}, "isPlayer": true}],
            "emptyMarkUps": [
                {"markupID": "TowerB", "markUpPos": {"x": 10, "z": 19}},
                {"markupID": "TowerA", "markUpPos": {"x": 19, "z": 5}},
                {"markupID": "Well", "markUpPos": {"x": 10, "z": 6}}]
        })");
    }
};

/// The times of its shots in seconds.
struct ShotLog : std::enable_shared_from_this<ShotLog> {
    std::vector<double> times;
    // Both arguments are ignored; the signature is the one that the weapon's event calls.
    void Note(int /*shots*/, WeaponController& /*weapon*/) { times.push_back(Time::time); }
};

} // namespace

TEST_F(AimAndFireTest, TargetsAreChosenByNameRangeAndArc)
{
    // An empty target means that no transform was chosen, yet there is still a point to aim at.
    // For "Nobody!" it lies 100 m ahead: z = 5 + 100 = 105. "Nobody" without the mark gives the
    // player's start instead. A range of 5 leaves only Well, at 1 m, and an arc from 70 to 110
    // only TowerA, at 90 degrees. With a minimum of 300 and a maximum of 60 not even Well is
    // taken, though it is straight ahead.
    const struct {
        const char *behaviour, *target;
        Vector3 aim;
    } cases[] = {
        {"aimandfire:targetName=Well", "Well", {10, 0, 6}},
        {"aimandfire:targetName=Tower*:orderTargets=true", "TowerA", {19, 0, 5}},
        {"aimandfire:targetList=Tower*,Well:range=5", "Well", {10, 0, 6}},
        {"aimandfire:targetList=Tower*,Well:minArcAngle=70:maxArcAngle=110:orderTargets=true", "TowerA", {19, 0, 5}},
        {"aimandfire:targetName=Nobody", "", {10, 4, 1}}, // The player, who isn't there yet.
        {"aimandfire:targetName=Nobody!", "", {10, 0, 105}},
        {"aimandfire:targetName=Well:minArcAngle=300:maxArcAngle=60", "", {10, 0, 105}},
        {"brain:isEnemy=false aimandfire", "", {10, 0, 105}},
    };
    for (const auto& each : cases) {
        AIBrain& brain = MakeFighter({10, 0, 5}, each.behaviour);
        const auto& action = *brain.FindAction<AIAction_AimAndFire>();
        EXPECT_EQ(action.targetTransform ? action.targetTransform->GetName() : "", each.target) << each.behaviour;
        EXPECT_LT(Distance(action.vTargetPosition, each.aim), 0.01f) << each.behaviour;
        // Removed at once, because the next fighter is put on the same spot.
        World::DestroyImmediate(&brain.GetSceneObject());
    }
    AIBrain& brain = MakeFighter({10, 0, 5}, "aimandfire:targetName=Well");
    auto& action = *brain.FindAction<AIAction_AimAndFire>();
    // A new target must reach the brain too, not just the action.
    action.SetNewTarget("TowerB");
    EXPECT_EQ(brain.GetAttackTargetTransform()->GetName(), "TowerB");
}

TEST_F(AimAndFireTest, FiresInBurstsAndReloads)
{
    // It begins with no target at all and gets TowerB by hand. Its clip holds the default 6 shots,
    // fired at ten a second.
    AIBrain& brain = MakeFighter({10, 0, 5}, "aimandfire:targetName=Nobody!");
    brain.FindAction<AIAction_AimAndFire>()->SetNewTarget("TowerB");
    const auto shots = std::make_shared<ShotLog>();
    brain.GetWeapon()->onPostFireEvent.Add(Bind<&ShotLog::Note>(shots.get()));
    Run(1);
    EXPECT_TRUE(shots->times.empty()) << "It reloads first.";
    Run(12);
    std::vector<int> bursts;
    double last = -10;
    for (const double time : shots->times) {
        // Shots of one burst are about 0.1 s apart, so a gap of more than 0.3 s starts another. As
        // last begins at -10, the first shot opens a burst, and back() below never meets an empty
        // vector.
        if (time - last > 0.3)
            bursts.push_back(0);
        ++bursts.back();
        last = time;
    }
    ASSERT_GE(bursts.size(), 4u);
    // The end of the run may cut the last burst short, so only the first four are compared. A clip
    // of 6 goes out as 4 and 2, then the same again after a reload.
    bursts.resize(4);
    EXPECT_EQ(bursts, (std::vector{4, 2, 4, 2}));

    brain.BrainStatus()->NotifyStatusChange(AIStatus::Passive, true);
    // Two seconds let a burst under way run out before the shots are counted.
    Run(2);
    const std::size_t before = shots->times.size();
    Run(5);
    EXPECT_EQ(shots->times.size(), before);
}

TEST_F(AimAndFireTest, WhoseReloadWasCutOffBeginsItAnew)
{
    AIBrain& brain = MakeFighter({10, 0, 5}, "aimandfire:targetName=Well");
    // Waits for the reload to begin, so that the change of controller below falls in the middle of
    // it, while the clip is still empty.
    while (brain.OwnerAnim()->GetCurrentState(2).name != Animator::HashOf("Reload"))
        World::Frame(0.02f);
    brain.OwnerAnim()->SetController(Assets::Load<AnimatorController>("animations/EnemyRifle.json"));
    brain.OwnerAnim()->SetNumber(Animator::HashOf("alerted"), 1);
    // Time counts from the change of controller. A clip that was already filled would give 0, and
    // one that stays empty 20; both are outside the 11 to 13 s allowed.
    float time = 0;
    for (; brain.GetShotsLeft() == 0 && time < 20; time += 0.05f)
        World::Frame(0.05f);
    EXPECT_NEAR(time, 12, 1);
}

TEST_F(AimAndFireTest, SnipersTakeTheirTime)
{
    AIBrain& victim = MakeWalker({10, 0, 15}, "hit");
    // Four times of 1 s each make 4 s before the shot: the victim must still live after 3.8 s and
    // be dead after 4.8 s.
    AIBrain& sniper = MakeFighter({10, 0, 5}, "sniperfire:times=1,1,1,1:pose=1");
    auto& action = *sniper.FindAction<AIAction_SniperFire>();
    action.targetChar = victim.OwnerChar();
    action.SetTargetTransform(&victim.GetTransform());
    Run(3.8f);
    EXPECT_FALSE(victim.IsDead());
    Run(1);
    EXPECT_TRUE(victim.IsDead());
}

TEST_F(AimAndFireTest, AThrowerMayHaveToWaitForAWaypoint)
{
    AIBrain& thrower = MakeWalker({10, 0, 5}, "attacklob:OkToLob=false:allowStaticFiring=true:targetName=Well");
    // The head is there before Arm runs the setup for weapon and character.
    SceneObject::Create("Head", &thrower.GetTransform());
    Arm(thrower);
    // Lets the thrower arrive at a waypoint of this type, gives it a second, and tells whether the
    // action then wants to run. Both calls use the same thrower, so PassThrough is tried first,
    // while OkToLob is still false.
    const auto throwsAfter = [&](SMk_Waypoint::SMk_WayPointType type) {
        const auto waypoint = std::make_shared<SMk_Waypoint>();
        waypoint->navigateType = type;
        thrower.HandlePathArriveAt(*waypoint, nullptr);
        Run(1);
        return thrower.FindAIAction("attacklob")->ActionWeight() > 0;
    };
    EXPECT_FALSE(throwsAfter(SMk_Waypoint::SMk_WayPointType::PassThrough));
    EXPECT_TRUE(throwsAfter(SMk_Waypoint::SMk_WayPointType::Action));
}
