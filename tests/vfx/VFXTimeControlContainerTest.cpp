/*
 * Checks how VFXTimeControlContainer spreads one time scalar over the effects of a weapon:
 * particle systems, timelines, waves and materials. The fixture builds a weapon with one of each;
 * a test registers them with AddChildComponents, sets time scales through GameTimeManager, calls
 * Update and reads the values back. Scales of the projectile, the player and the whole game are
 * combined differently for a normal moment, a shot, the final shot and a pause.
 */
#include "vfx/VFXTimeControlContainer.h"

#include <gtest/gtest.h>

#include "engine/Time.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "timeline/GameTimeManager.h"
#include "timeline/TimeModifier.h"
#include "timeline/TimelineController.h"
#include "vfx/EffectServices.h"
#include "vfx/LineBeams.h"

namespace
{

// Registered at namespace scope, so the constructor of the fixture can find the shader. The
// default of 8 for _fps is the base of the numbers expected below.
const ShaderRegistration moving({.name = "Test/Moving", .properties = {{"_fps", ShaderProperty::Kind::Float, {8, 0, 0, 0}}}});

class VFXTimeControlContainerTest : public testing::Test
{
protected:
    VFXTimeControlContainerTest()
    {
        renderer = &weapon.AddComponent<MeshRenderer>();
        renderer->SetMaterial(&World::CreateAsset<Material>(*Shader::Find("Test/Moving")));
        // The world is reset in the initializer of weapon, which runs before this body, so the
        // manager is made after the reset.
        GameTimeManager::Create();
    }

    SceneObject& weapon = (World::Reset(), SceneObject::Create("Weapon"));
    ParticleSystem& smoke = SceneObject::Create("Smoke", &weapon.GetTransform()).AddComponent<ParticleSystem>();
    TimelineController& timeline = weapon.AddComponent<TimelineController>();
    LineWave& wave = weapon.AddComponent<LineWave>();
    Ref<Renderer> renderer;
    VFXTimeControlContainer effects;
};

TEST_F(VFXTimeControlContainerTest, EffectsFollowSlowMotion)
{
    const auto set = [](std::string_view context, float scale) { GameTimeManager::Instance()->SetTimeScale(context, scale); };
    const auto play = [](float scalar) { GameTimeManager::playerTimeScalar = Bind([scalar] { return scalar; }); };
    // The first columns are inputs, the last four are expected. Normally the step is frame *
    // player: 0.1 * 0.5 = 0.05. A shot replaces the player's scalar with its own, unless that is
    // 0, and its step is 0.01 for both scales. For the last shot the smoke runs on unscaled time,
    // so the global scale goes into its speed: 0.5 * 0.5 = 0.25, with a step of 0.1 * 0.25 =
    // 0.025. A pause gives step 0 and scalar 1.
    const struct {
        const char* what;
        bool isPaused, isKillShot, isPlayer;
        float projectile, player, global;
        float step, scalar, simulationSpeed;
        bool isUnscaled;
    } cases[] = {
        {"usual", false, false, true, 1, 1, 1, 0.1f, 1, 1, false},
        {"the player's", false, false, true, 1, 0.5f, 1, 0.05f, 0.5f, 0.5f, false},
        {"another's", false, false, false, 1, 0.5f, 1, 0.1f, 1, 1, false},
        {"a shot", false, false, true, 0.25f, 0.5f, 1, 0.01f, 0.25f, 0.25f, false},
        {"a shot that stands still", false, false, true, 0, 1, 1, 0.01f, 1, 1, false},
        {"the last shot", false, true, true, 1, 0.5f, 0.5f, 0.025f, 0.5f, 0.25f, true},
        {"paused", true, true, true, 0.25f, 0.5f, 1, 0, 1, 1, false},
    };
    // The smoke sits on a child of the weapon, so the children are gathered too.
    effects.AddChildComponents(&weapon);
    for (const auto& each : cases) {
        EffectServices::isPaused = Bind([isPaused = each.isPaused] { return isPaused; });
        EffectServices::isFinalKillShot = Bind([isKillShot = each.isKillShot] { return isKillShot; });
        set(GameTimeManager::projectileTimeContextID, each.projectile);
        set(GameTimeManager::globalTimeContextID, each.global);
        play(each.player);
        World::Frame(0.1f); // The next one has the new speed.
        World::Frame(0.1f);
        effects.Update(each.isPlayer);
        EXPECT_FLOAT_EQ(effects.GetLastTimeStep(), each.step) << each.what;
        EXPECT_EQ(effects.GetLastTimeScalar(), each.scalar) << each.what;
        EXPECT_FLOAT_EQ(smoke.main.simulationSpeed, each.simulationSpeed) << each.what;
        EXPECT_EQ(smoke.main.useUnscaledTime, each.isUnscaled) << each.what;
        EXPECT_EQ(timeline.GetTimeModifierComponent().timeScale, each.scalar) << each.what;
        EXPECT_EQ(wave.timeScalar, each.scalar) << each.what;
        // The cases share one container, so the value has to be worked out from the 8 of the
        // shader, not from the last result: 4 after "the player's", then 8 again.
        EXPECT_EQ(renderer->GetMaterial()->GetFloat("_fps"), 8 * each.scalar) << each.what;
    }
}

TEST_F(VFXTimeControlContainerTest, EffectsComeAndGoDuringSlowMotion)
{
    GameTimeManager::Instance()->SetTimeScale(GameTimeManager::projectileTimeContextID, 0.5f);
    effects.Clear();
    // The slow scale is taken in while the container is empty, so for the effects added next the
    // speed doesn't change any more.
    effects.Update(true);
    // A speed of 3 shows that Update sets the value: scaling it would give 1.5 instead of 0.5.
    smoke.main.simulationSpeed = 3;
    effects.AddChildComponents(&weapon);
    effects.Update(true);
    EXPECT_EQ(smoke.main.simulationSpeed, 0.5f) << "It came when all others were slow already.";
    // A second registration that took the slowed 4 as its base would bring _fps down to 2.
    effects.AddChildComponents(&weapon);
    effects.Update(true);
    EXPECT_EQ(renderer->GetMaterial()->GetFloat("_fps"), 4) << "It is registered once.";

    effects.RemoveChildComponents(&weapon);
    EXPECT_TRUE(effects.GetAllParticles().empty());
    // Removed effects keep the values they had; the return to normal speed no longer reaches them.
    GameTimeManager::Instance()->SetTimeScale(GameTimeManager::projectileTimeContextID, 1);
    effects.Update(true);
    EXPECT_EQ(smoke.main.simulationSpeed, 0.5f);
    EXPECT_EQ(renderer->GetMaterial()->GetFloat("_fps"), 4);

    effects.AddChildComponents(&weapon);
    // The smoke is destroyed while still registered, so the next Update has to get past it and go
    // on to the wave.
    World::DestroyImmediate(&smoke.GetSceneObject());
    GameTimeManager::Instance()->SetTimeScale(GameTimeManager::projectileTimeContextID, 0.5f);
    effects.Update(true);
    EXPECT_EQ(wave.timeScalar, 0.5f);
}

} // namespace
