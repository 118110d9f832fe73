/*
 * Lets the whole player run in simulated time and checks what his view, his weapons and his
 * power-ups do together. Most tests change one thing, by input, by the level's camera focus, by a
 * film or by a power-up, let time pass with Run or World::Frame, and then read the camera, the
 * animator or the weapon. Waiting times are chosen around the blend in question, so that a check
 * falls clearly before or after its end. TestButton stands in for the button on the screen, so
 * that power-ups can be used without one.
 */
#include "ai/brain/BehaviourText.h"
#include "engine/Time.h"
#include "engine/animation/AnimatorController.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/cutscenes/CutsceneSettings.h"
#include "tests/timeline/Timelines.h"
#include "tests/world/player/ArmedPlayer.h"
#include "timeline/GameTimeManager.h"
#include "world/player/PowerUp.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/weapons/WeaponControllerDualWield.h"
#include "world/weapons/looks/WeaponAnims.h"

namespace
{

/// Without a time of its own.
class TestButton final : public Component, public PowerUpButton
{
    REFLECTED_OBJECT(TestButton)

public:
    // Just remembers whether it was started. The flag doesn't run out with time, so a power-up
    // lasts until a test or the power-up itself ends it.
    void SetTimer(bool startNow) override { isRunning = startNow; }
    bool HasTimer() const override { return isRunning; }
    bool InUse() const override { return isRunning; }
    void IncUsed() override { ++used; }
    // The power-up has to be set before this or Abort is called, as both go straight through the
    // pointer. Their callers don't learn whether it agreed.
    void OnStart() override { powerUp->OnStart(); }
    void Abort() override { powerUp->OnStop(); }
    void Refresh() override {}

    std::unique_ptr<PowerUp> powerUp;
    bool isRunning = false;
    // Counts the uses that went through, to show that refused ones cost nothing.
    int used = 0;
};
DESCRIBE(TestButton, Component){};

// Run is named again below because testing::Test has a private Run of its own, and the name would
// be ambiguous between the two bases.
class PlayerControllerTest : public testing::Test, protected ArmedPlayer
{
protected:
    using ArmedPlayer::Run;

    /// In degrees.
    float GetAngleTo(Vector3 place) const
    {
        // Measured from where the camera is now, so it stays right when the eye moves along with
        // his turn.
        return AngleBetween(camera->GetTransform().GetForward(), place - camera->GetTransform().GetPosition());
    }
};

TEST_F(PlayerControllerTest, HisCameraFollowsHisMovements)
{
    const Vector3 ahead = camera->GetTransform().GetForward();
    player->UpdateAiming({100, 50});
    World::Frame(frame);
    const Vector3 now = camera->GetTransform().GetForward();
    EXPECT_GT(Dot(now, player->GetTransform().GetRight()), 0.01f);
    EXPECT_GT(now.y, ahead.y);
    // Far more than it takes to reach the limit. Looking up is a negative pitch, hence the sign in
    // the check.
    for (int i = 0; i < 20; ++i)
        player->UpdateAiming({0, 1000});
    EXPECT_FLOAT_EQ(player->GetAimAngles().second, -MetaConstsManager::metaConsts->playerSettings_aimPitchAngleLimit);

    // While the game stands still, he keeps his pose.
    World::Frame(frame);
    // Taken one frame after the input, when the camera shows the raised pose. Without time passing
    // it must stay there.
    const Vector3 up = camera->GetTransform().GetForward();
    Time::scale = 0;
    for (int i = 0; i < 5; ++i)
        World::Frame(frame);
    EXPECT_LT(AngleBetween(camera->GetTransform().GetForward(), up), 0.5f);
}

/// Else his aim would sway by itself, and holding still wouldn't help.
TEST_F(PlayerControllerTest, HisViewStandsStillWhileHeDoes)
{
    const Transform& eye = camera->GetTransform();
    // The comparisons are with this first view and not with the one before, so a slow drift would
    // add up over the 3.2 seconds and be noticed.
    const Vector3 place = eye.GetPosition(), ahead = eye.GetForward();
    for (int i = 0; i < 8; ++i) {
        Run(0.4f);
        EXPECT_LT(Distance(eye.GetPosition(), place), 0.0001f) << i;
        EXPECT_LT(Distance(eye.GetForward(), ahead), 0.0001f) << i;
    }
}

/// Once it turned twice as far as his eye, and pointed at his feet when he looked down from a tower.
TEST_F(PlayerControllerTest, HisWeaponTurnsAsFarAsHisEye)
{
    // The barrel's direction with the camera's rotation taken out. It stays the same while weapon
    // and eye turn equally. A weapon that turned 60 degrees for the eye's 30 would be off by 30
    // here.
    const auto getWeaponInView = [&] {
        Run(1);
        return Inverse(camera->GetTransform().GetRotation()) * player->GetWeapon()->GetTransform().GetForward();
    };
    const Vector3 level = getWeaponInView();
    for (const float pitch : {-30.f, 30.f}) {
        player->SetInitialAimPitch(pitch);
        EXPECT_LT(AngleBetween(getWeaponInView(), level), 3) << pitch;
    }
}

TEST_F(PlayerControllerTest, TheLevelDrawsHisAimToSomething)
{
    SceneObject& target = SceneObject::Create("target");
    target.GetTransform().SetPosition(camera->GetTransform().GetPosition() + Vector3{6, 3, 8});
    const auto before = player->GetAimAngles();
    CameraManager& cameras = *CameraManager::Instance();
    // The blend takes half a second: after 0.1 the view is still on its way, and after 0.7 it has
    // arrived. The zoom of 5 lies within the gun's range of 4 to 8.
    cameras.SetCameraFocus(&target, {.targetLag = 0, .aimBlendInTime = 0.5f, .opticalZoom = 5, .canFire = true});
    Run(0.1f);
    EXPECT_GT(GetAngleTo(target.GetTransform().GetPosition()), 5);
    // A strong pull to the side while the level aims. It may neither keep the view from the target
    // nor show in the angles he gets back at the end.
    player->UpdateAiming({-1000, 0});
    Run(0.6f);
    EXPECT_LT(GetAngleTo(target.GetTransform().GetPosition()), 0.5f);
    EXPECT_FLOAT_EQ(player->GetWeaponOpticalZoom(), 5);
    // canFire leaves him the trigger alone, while reloading and aiming stay with the level.
    EXPECT_TRUE(player->IsControlEnabled(AttackerAnimation::animID_Upperbody_Fire, PlayerController::All));
    EXPECT_FALSE(player->IsControlEnabled(AttackerAnimation::animID_Upperbody_Reload, PlayerController::All));
    EXPECT_FALSE(player->IsControlEnabled(0, PlayerController::Aim));

    // Without a target the focus ends. aimReturn asks for the aim he had before it, which is why
    // the angles are compared with those from the start.
    cameras.SetCameraFocus(nullptr,
                           {.aimBlendOutTime = 0.2f, .aimReturn = true, .opticalZoomReturn = true, .opticalZoomReturnToZero = true});
    Run(1);
    EXPECT_TRUE(player->IsControlEnabled(0, PlayerController::All));
    EXPECT_NEAR(player->GetAimAngles().first, before.first, 0.01f);
    EXPECT_NEAR(player->GetAimAngles().second, before.second, 0.01f);
}

TEST_F(PlayerControllerTest, TheLevelAlsoTurnsAnEyeRightAboveHisJoints)
{
    Transform& eye = *player->GetAnimBone(AnimBoneID::CameraProp);
    const Vector3 joint = player->GetYawRotationObject()->GetPosition();
    // The height is kept and the rest taken from the joint. Seen from above, the eye then has no
    // distance from the axis it turns about, so its place gives no direction to work from.
    eye.SetPosition({joint.x, eye.GetPosition().y, joint.z});
    SceneObject& target = SceneObject::Create("target");
    target.GetTransform().SetPosition(eye.GetPosition() + Vector3{6, 3, 8});
    CameraManager::Instance()->SetCameraFocus(&target, {.targetLag = 0});
    Run(0.1f);
    EXPECT_LT(GetAngleTo(target.GetTransform().GetPosition()), 0.5f);
}

TEST_F(PlayerControllerTest, TheLimitsOfHisPitchAlsoOpenWhileTheLevelAims)
{
    player->SetPitchAngleLimits(-5, 5, -1);
    SceneObject& target = SceneObject::Create("target");
    // 6 up and 8 ahead is about 37 degrees. With his pitch held at 5 the view stays some 32 short,
    // and once the limits have opened it has to get there by itself, without a new focus.
    target.GetTransform().SetPosition(camera->GetTransform().GetPosition() + Vector3{0, 6, 8});
    CameraManager::Instance()->SetCameraFocus(&target, {.targetLag = 0});
    Run(0.1f);
    EXPECT_GT(GetAngleTo(target.GetTransform().GetPosition()), 20);
    player->ClearPitchAngleLimits(0.5f);
    Run(2);
    EXPECT_LT(GetAngleTo(target.GetTransform().GetPosition()), 1);
}

TEST_F(PlayerControllerTest, AFilmSaysWhetherHeKeepsHisWeaponUp)
{
    auto& films = SceneObject::Create("level").AddComponent<CutsceneManager>();
    TimelineController& timeline = MakeTimeline(20);
    AddRange(timeline, "active", 0, 15, TimelineRange::EndAction::Continue);
    timeline.GetSceneObject().SetActive(true);
    auto& settings = timeline.GetSceneObject().AddComponent<CutsceneSettings>();
    // The level's own permission is set to the opposite of the film's in both rounds, so the
    // weight of the upper body can only follow the film's setting.
    for (const bool allowsArms : {true, false}) {
        settings.cutsceneBehaviourSettings.allowUpperBodyAnim = allowsArms;
        films.allowPlayerControl = !allowsArms;
        ASSERT_TRUE(films.PlayCutscene(timeline));
        // Long enough for the layer to blend, and well before the film's active range ends at 15
        // seconds.
        Run(1);
        EXPECT_NEAR(animator->GetLayerWeight(AttackerAnimation::layerID_upperbody), allowsArms ? 1 : 0, 0.01f);
        films.DeactivateCutscene();
        // Lets the arms come back, so the second round doesn't start from the state of the first.
        Run(1);
    }
}

TEST_F(PlayerControllerTest, HeReloadsBothGunsOfAPairInTheirTimeAlsoByABlend)
{
    const auto makeController = [](AnimatorStates states) {
        auto& controller = World::CreateAsset<AnimatorController>();
        controller.Set(std::move(states));
        return &controller;
    };
    std::vector<const Animator*> models;
    // A gun with an animator of its own that has one resting state and the flag bReloading. The
    // animators are collected in models, so that countReloading can ask both guns whether they
    // have been told to reload.
    const auto makeModel = [&]() -> SceneObject& {
        SceneObject& object = SceneObject::Create("gun");
        AnimatorStates states;
        states.parameters["bReloading"] = 0;
        states.layers.emplace_back().states.emplace_back().name = "Rest";
        auto& model = object.AddComponent<Animator>();
        model.SetController(makeController(states));
        object.AddComponent<WeaponAnimator>().animator = &model;
        models.push_back(&model);
        return object;
    };
    const auto countReloading = [&] {
        return std::ranges::count_if(models, [](const Animator* model) { return model->GetFlag(Animator::HashOf("bReloading")); });
    };
    // Copied before DestroyWeapons below takes away the gun it comes from.
    const auto stats = std::make_shared<WeaponStats>(*player->GetWeapon()->GetWeaponStats());
    stats->clipCapacity = 6;
    stats->reloadTime = 6;
    player->DestroyWeapons();
    auto& first = makeModel().AddComponent<WeaponControllerDualWield>();
    auto& second = makeModel().AddComponent<WeaponController>();
    // The list names its type because the two pointers differ in theirs. The second gun is added
    // with true, and both clips are emptied so that there's something to reload.
    for (WeaponController* gun : std::initializer_list<WeaponController*>{&first, &second}) {
        player->AddWeapon(&gun->GetSceneObject(), gun == &second);
        gun->SetWeaponStats(stats);
        gun->EmptyClipAmmo();
    }
    // Makes the two a pair: the reload is then expected to reach the second gun through the first.
    first.SetAltWeapon(&second, false);

    // A copy of his usual states in which "Reload" is a blend of two motions instead of one clip.
    // Both motions play the same clip, so the animation is the same and only the way it's given
    // differs.
    const AnimatorStates& usual = *animator->GetController()->GetStates();
    AnimatorStates blended{.parameters = usual.parameters, .triggers = usual.triggers, .layers = usual.layers};
    AnimatorState& reload =
        *std::ranges::find(blended.layers.at(AttackerAnimation::layerID_upperbody).states, "Reload", &AnimatorState::name);
    // The motions take the clip before it's cleared below. The other way round they would be
    // empty.
    reload.motions = {{.clip = reload.clip}, {.clip = reload.clip, .at = {1, 0}}};
    reload.blendedBy = {"blendSupercharge"};
    reload.clip = nullptr;
    reload.clipIndex = -1;
    animator->SetController(makeController(blended));

    const std::string actions = "sethealth attackerweaponreload attackerweaponbolt";
    // A misspelt action would otherwise show up later, as a reload that never starts.
    EXPECT_TRUE(Behaviour(actions).mistakes.empty());
    brain->SetAIActions(actions);
    // Half a second before the reload time of 6 both guns are still at it and the clip is empty.
    // At 7.5 it has to be over.
    Run(5.5f);
    EXPECT_EQ(countReloading(), 2);
    EXPECT_EQ(first.ACLoadInfo().clip, 0);
    Run(2);
    EXPECT_EQ(countReloading(), 0);
    EXPECT_GT(first.ACLoadInfo().clip, 0);
}

TEST_F(PlayerControllerTest, HeIsQuickerThanTheSlowedWorld)
{
    // The world's scale and the factor expected for him: at 0.1 he has 7.5, which makes 0.75 of
    // his usual pace. A world at 0 gives him 1, so he stands still along with it.
    constexpr std::pair<float, float> scales[] = {{1, 1}, {0.1f, 7.5f}, {0, 1}};
    for (const auto& [scale, expected] : scales) {
        GameTimeManager::Instance()->SetTimeScale(GameTimeManager::slowMoPowerTimeContextID, scale);
        World::Frame(frame);
        EXPECT_FLOAT_EQ(player->timeScalar, expected);
    }
}

TEST_F(PlayerControllerTest, ASuperchargeEndsWhateverBecomesOfHisWeapon)
{
    auto& button = SceneObject::Create("button").AddComponent<TestButton>();
    button.powerUp = PowerUp::Create(PowerUpType::Supercharge);
    PowerUp& supercharge = *button.powerUp;
    // Another number than that of the weapon in his hands, so a change is pending and the use is
    // refused.
    player->requestedWeapon = 1;
    EXPECT_FALSE(supercharge.OnUse(button)) << "He is about to take another weapon.";
    player->requestedWeapon = 0;
    EXPECT_TRUE(supercharge.OnUse(button));
    // It's already running, and the count of uses stays at 1.
    EXPECT_FALSE(supercharge.OnUse(button));
    EXPECT_EQ(button.used, 1);
    EXPECT_TRUE(player->GetWeapon()->IsSupercharged());
    EXPECT_TRUE(supercharge.OnStop());
    EXPECT_FALSE(player->GetWeapon()->IsSupercharged());

    EXPECT_TRUE(supercharge.OnUse(button));
    // The supercharged weapon disappears while the power-up runs. Stopping must still succeed
    // then, or the power-up would count as running forever and the new gun couldn't have it.
    player->DestroyWeapons();
    World::Frame(frame);
    EXPECT_TRUE(supercharge.OnStop());
    AddWeapon("gun", WeaponStats::WeaponType::Rifle);
    EXPECT_TRUE(supercharge.OnUse(button)) << "It can be used again.";
}

TEST_F(PlayerControllerTest, SlowMotionEndsWhenHeStormsARoom)
{
    auto& button = SceneObject::Create("button").AddComponent<TestButton>();
    button.powerUp = PowerUp::Create(PowerUpType::SlowMo);
    // Reads the scale of this one context, the same that the power-up sets, so other causes of
    // slow time don't mix in.
    const auto getScale = [] { return GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoPowerTimeContextID); };
    EXPECT_TRUE(button.powerUp->OnStart());
    EXPECT_FALSE(button.powerUp->OnStart());
    EXPECT_FLOAT_EQ(getScale(), 0.1f);
    // Breaching gives the world its full speed back without OnStop being called, and hides the
    // button until the breach is over.
    EXPECT_TRUE(button.powerUp->OnBreach(button));
    EXPECT_EQ(getScale(), 1);
    EXPECT_TRUE(button.hidden);
    button.powerUp->OnBreachEnd(button);
    EXPECT_FALSE(button.hidden);
}

} // namespace
