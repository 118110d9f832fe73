/*
 * Plays levels with a live player and checks that he remains able to aim and fire through gadgets,
 * death, respawn, pauses and scripted walks. Tests start through Play or BeginArena, let time pass
 * with Run, cause something, and then mostly ask CanAct, which really turns him and fires. The
 * player, his brain and his weapon are looked up afresh on each call, because a respawn may
 * replace them. Health is raised to 100,000 wherever the guards' fire would disturb the result.
 */
#include "ai/brain/AIBrain.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "core/Rand.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_Player.h"
#include "world/player/cameras/AudioListenerManager.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

// The helpers below dereference the active player without asking, so they may be used only while
// there is one. GetWeaponID alone copes with empty hands and returns an empty string for them.
class PlayerLivesTest : public MissionTest
{
protected:
    static PlayerController& GetPlayer() { return *PlayerController::GetActivePlayer(); }
    static AIBrain& GetBrain() { return *GetPlayer().GetAIBrain(); }
    static std::string GetWeaponID() { return GetPlayer().GetWeapon() ? GetPlayer().GetWeapon()->GetBaseID() : ""; }
    static bool Play(const std::string& set = "mdeRifle")
    {
        const bool isThere = MissionTest::Play(set);
        // Changed only after the level has been started; the result of the start is kept and
        // handed back, so callers can still assert it.
        MetaConstsManager::metaConsts->breachSlowMoScale = 1; // The level would slow time with his first shot.
        return isThere;
    }
    static bool BeginArena()
    {
        if (!Play("mdeArena"))
            return false;
        Run(1);
        // The long time limit keeps the mission from running out during the many lives of a test.
        // The respawn time of 3 is what the waits in the arena tests are measured against.
        GetMission().timeLimit.secondsLeft = 1000;
        MetaConstsManager::metaConsts->arenaModeRespawnTime = 3;
        return PlayerController::GetActivePlayer();
    }
    /// The mouse turns him, and a press takes one shot.
    static testing::AssertionResult CanAct()
    {
        // Calling this has effects: it refills his health, turns him and spends a round. The
        // health keeps the guards from killing him between the turn and the shot.
        GetBrain().SetFullHealth(100'000, 100'000);
        const Transform& eye = PlayerController::GetMainCamera()->GetTransform();
        const Vector3 before = eye.GetForward();
        // The direction depends on his first aim angle: 170 gives -60 and 190 gives 60. Repeated
        // calls therefore need not push him the same way each time.
        Input::Send(MouseMove{{}, {GetPlayer().GetAimAngles().first < 180 ? -60.f : 60.f, 0}});
        World::Frame(0.01f);
        if (AngleBetween(eye.GetForward(), before) < 0.5f)
            return testing::AssertionFailure() << "He can't aim.";
        // The number of shots must grow by exactly one, so a weapon that fires twice for one press
        // fails just like one that stays silent.
        const int shots = GetMission().numShots;
        Press(KeyCode::Mouse0);
        Run(0.1f);
        return GetMission().numShots == shots + 1 ? testing::AssertionSuccess()
                                                  : testing::AssertionFailure() << "He can't fire " << GetWeaponID();
    }
};

TEST_F(PlayerLivesTest, TakesAGadgetInHisHandAndHasHisRifleAgain)
{
    ASSERT_TRUE(Play());
    Run(1.5f);
    GetBrain().SetFullHealth(100'000, 100'000);
    const std::tuple<KeyCode, const char*, PowerUpType, const char*> gadgets[] = {
        {KeyCode::Alpha1, "weaponGadgetScanner", PowerUpType::Scanner, "commodityScanner"},
        {KeyCode::Alpha3, "weaponGadgetSlowMo", PowerUpType::SlowMo, "commoditySlowMo"}};
    for (const auto& [key, gadget, type, commodity] : gadgets) {
        SCOPED_TRACE(gadget);
        const std::int64_t count = ProfileManager::Instance()->Commodity(commodity);
        const XUIInGamePowerUpButton& button = *GameHUDManager::Instance()->GetPowerupButton(type);
        Press(key);
        EXPECT_TRUE(button.InUse());
        // The change of weapons takes a while, so this looks every 0.05 for at most 1, and leaves
        // as soon as the gadget is in his hand.
        for (float time = 0; time < 1 && GetWeaponID() != gadget; time += 0.05f)
            Run(0.05f);
        EXPECT_EQ(GetWeaponID(), gadget);
        EXPECT_FALSE(GameHUDManager::Instance()->OnTouchDetectWeapon(gadget)) << "He has his hands full.";
        // By now the gadget has done its part and the rifle is back, while the button's timer
        // still runs. Only after the next wait is the button free again.
        Run(2.5f);
        EXPECT_TRUE(button.HasTimer());
        EXPECT_EQ(GetWeaponID(), "weaponRifle");
        Run(6);
        EXPECT_FALSE(button.InUse());
        // Read at the end of the whole use, so a gadget paid for twice would show here as well.
        EXPECT_EQ(ProfileManager::Instance()->Commodity(commodity), count - 1);
        EXPECT_TRUE(CanAct());
        Run(2);
    }
}

TEST_F(PlayerLivesTest, DropsHisWeaponWhenHeHasLost)
{
    ASSERT_TRUE(Play());
    Run(1);
    Input::Send(WheelTurn{1});
    Run(1);
    // A Ref and not a plain reference, because the rifle may be destroyed along with his loss. The
    // check further down tests it before use for the same reason.
    const Ref<WeaponController> rifle = GetPlayer().GetWeapon();
    EXPECT_TRUE(rifle->IsScopeOverlayVisible());
    HUD_ZoomSlider& slider = *GameHUDManager::Instance()->HUDZoomSlider();
    slider.EnableThermalPostProcess();
    // Outside the arena one death ends the mission. It comes with the scope raised and the thermal
    // picture on, since both would otherwise stay on the screen of the loser.
    GetBrain().KillMe(); // As the level's script does.
    Run(0.2f);
    EXPECT_TRUE(GetMission().missionEnding);
    EXPECT_FALSE(GetPlayer().GetWeapon());
    EXPECT_FALSE(rifle && rifle->IsScopeOverlayVisible());
    EXPECT_FALSE(slider.GetIsThermalVisible());
}

TEST_F(PlayerLivesTest, LivesAgainInTheArena)
{
    ASSERT_TRUE(BeginArena());
    MissionInstance& mission = GetMission();
    // The first life comes back by waiting: 1 and 2.5 make 3.5, more than the respawn time of 3.
    // It costs him his killing spree. The second is bought, comes without that wait and keeps the
    // spree at 4.
    for (const bool isBought : {false, true}) {
        SCOPED_TRACE(isBought);
        mission.killingSpree = 4;
        EXPECT_TRUE(CanAct());
        GetBrain().KillMe();
        Run(1);
        EXPECT_TRUE(GetBrain().IsDead());
        EXPECT_FALSE(mission.missionEnding);
        EXPECT_TRUE(GameHUDManager::Instance()->IsScorecardShowing(false));
        if (isBought) {
            const std::int64_t money = ProfileManager::Instance()->Hard();
            auto& button = World::FindSceneObject("Button: Scorecard Respawn Now")->RequireComponent<XUIPurchaseButton>();
            button.Press();
            // The second press comes before any frame has passed, as from an impatient player.
            // Both together may take no more than 2 from his balance.
            button.Press();
            EXPECT_TRUE(AwaitThat([] { return !GetBrain().IsDead(); }));
            EXPECT_EQ(ProfileManager::Instance()->Hard(), money - 2);
        } else {
            Run(2.5f);
        }
        EXPECT_FALSE(GetBrain().IsDead());
        EXPECT_EQ(GetBrain().NormalisedHealth(), 1);
        EXPECT_EQ(mission.killingSpree, isBought ? 4 : 0);
        // CanAct has fired from this clip before he died, so a full one shows that the new life
        // brings fresh ammunition.
        EXPECT_EQ(GetPlayer().GetWeapon()->ACLoadInfo().clip, GetPlayer().GetWeapon()->ACLoadInfo().capacity);
        Run(0.5f);
        EXPECT_FALSE(GameHUDManager::Instance()->IsScorecardShowing(false));
        EXPECT_TRUE(CanAct());
        Run(2);
    }
}

TEST_F(PlayerLivesTest, CanActAfterWhateverHasInterruptedHim)
{
    ASSERT_TRUE(BeginArena());
    if (!CutsceneManager::Instance())
        SceneObject::Create("Films").AddComponent<CutsceneManager>();
    for (const PowerUpType type : {PowerUpType::Scanner, PowerUpType::SlowMo})
        GameHUDManager::Instance()->GetPowerupButton(type)->ForceHasQuantity(true);
    // A second weapon is needed, as the event "other gun" would otherwise have nothing to change
    // to.
    WeaponController& gun = SceneObject::Create("gun").AddComponent<WeaponController>();
    GetPlayer().AddWeapon(&gun.GetSceneObject(), false);
    gun.SetWeaponStats(WeaponStats::FromProfileWeapon("weaponShotgun", ""));

    // Each entry only starts something and returns, apart from the pause and the film, which also
    // end themselves. The lambdas capture nothing, so they fit the plain function pointer.
    const std::pair<const char*, void (*)()> events[] = {
        {"reload", [] { Press(KeyCode::R); }},
        {"scanner", [] { Press(KeyCode::Alpha1); }},
        {"slow motion", [] { Press(KeyCode::Alpha3); }},
        {"other gun", [] { GetPlayer().RequestWeaponCycleUI(false, 1, true); }},
        {"weapon of the level", [] { GetPlayer().ForceSetWeapon(Rand::RandomInt(2) ? "weaponRifle" : "weaponShotgun", true); }},
        {"shot", [] { Press(KeyCode::Mouse0); }},
        {"scope", [] { Input::Send(WheelTurn{Rand::RandomInt(2) ? 1.f : -1.f}); }},
        {"death", [] { GetBrain().KillMe(); }},
        {"pause",
         [] {
             PauseManager::PauseGame(true, false);
             Run(0.3f);
             PauseManager::PauseGame(false, false);
         }},
        {"film",
         [] {
             CutsceneManager::Instance()->cutscenePlaying = true;
             Run(Rand::RandomFloat(1));
             CutsceneManager::Instance()->cutscenePlaying = false;
         }},
    };
    // Twelve rounds of four random events with random gaps let interruptions overlap in many
    // orders. The names are gathered in what, so that a failure tells which sequence has led to
    // it.
    for (int round = 0; round < 12; ++round) {
        std::string what;
        for (int i = 0; i < 4; ++i) {
            const auto& [name, happen] = events[Rand::RandomInt(int(std::size(events)))];
            what += fmt::format("{}, ", name);
            happen();
            Run(Rand::RandomFloat(1));
        }
        // Thirty notches down lower the scope from any zoom. The wait of 12 outlasts the respawn
        // time of 3 as well as a gadget, which the test above finds finished after at most 1 + 2.5
        // + 6 = 9.5.
        Input::Send(WheelTurn{-30});
        Run(12);
        ASSERT_TRUE(AwaitThat([] { return !GetBrain().IsDead() && !GameHUDManager::Instance()->IsScorecardShowing(false); }));
        Run(0.2f); // Others may have shot him meanwhile.
        ASSERT_TRUE(CanAct()) << round << ": " << what;
        Run(2);
    }
}

TEST_F(PlayerLivesTest, WalksWhereTheLevelSendsHim)
{
    ASSERT_TRUE(Play());
    Run(1);
    PlayerController& player = GetPlayer();
    Transform& place = player.GetTransform();
    place.SetPosition({-3.5f, 0, -3});
    // The level must have at least two covers; at() throws if it doesn't.
    const auto& cover = ScenarioManager::Instance()->coverList.at(1);
    const Vector3 target = cover->MarkUpVal()->GetTransform().GetPosition();
    AIAction_MoveTo& moveTo = *GetBrain().FindAction<AIAction_MoveTo>();
    GetBrain().SetFullHealth(100'000, 100'000);
    moveTo.SetNewSMkTarget(cover, true, false, false, -1, -1);
    float fastest = 0;
    // At most 600 frames of 0.02, which is 12 in all, so a walk that never arrives ends in a
    // failed check and not in an endless loop.
    for (int i = 0; i < 600 && !moveTo.AtTarget(); ++i) {
        const Vector3 before = place.GetPosition();
        World::Frame(0.02f);
        // The greatest speed of a single frame: a step of 0.08 in 0.02 gives 4, the middle of the
        // allowed range. The upper bound also catches jumps, as a step of 1 would give 50.
        fastest = std::max(fastest, Distance(place.GetPosition(), before) / 0.02f);
    }
    EXPECT_TRUE(moveTo.AtTarget());
    EXPECT_LT(Distance(place.GetPosition(), target), 1.5f);
    EXPECT_GT(fastest, 3.5f);
    EXPECT_LT(fastest, 4.5f);
    Run(1.5f);
    EXPECT_FALSE(player.IsMoving());
    EXPECT_TRUE(CanAct());
}

TEST_F(PlayerLivesTest, GoesAndComesAgain)
{
    ASSERT_TRUE(Play());
    Run(1);
    // Cameras and listeners are counted with the first player present, and again with the last
    // one. A camera left behind by any of the lives would make the numbers differ.
    const auto count = [] { return std::pair(World::FindAllLoaded<Camera>().size(), World::FindAllLoaded<AudioListener>().size()); };
    ScenarioManager& scenario = *ScenarioManager::Instance();
    const int point = scenario.FirstPlayerSpawn()->markupPointID;
    const auto before = count();
    std::size_t objects = 0;
    for (int life = 0; life < 5; ++life) {
        SCOPED_TRACE(life);
        scenario.ReleasePlayerSpawn(point);
        Run(0.2f);
        EXPECT_FALSE(PlayerController::GetActivePlayer());
        EXPECT_EQ(scenario.ForcePlayerSpawn(point, true, -1).size(), 1);
        ASSERT_TRUE(PlayerController::GetActivePlayer());
        GetBrain().SetFullHealth(100'000, 100'000); // They fire at him.
        Run(1);
        EXPECT_TRUE(CanAct());
        // No frame passes between this reading and the hit, so the loss can't come from the
        // guards.
        const float health = GetBrain().GetHealth();
        HitInfo hit;
        hit.damage = 10;
        GetBrain().HitBrain(hit);
        EXPECT_LT(GetBrain().GetHealth(), health);
        Run(3);
        // The baseline is taken in the third life. Two more follow it, so both together may leave
        // fewer than 40 transforms behind.
        if (life == 2) // All of the guards have come.
            objects = World::FindAllLoaded<Transform>().size();
    }
    EXPECT_EQ(count(), before);
    EXPECT_LT(World::FindAllLoaded<Transform>().size(), objects + 40) << "Each of him has more, without what guards fire.";
}

} // namespace
