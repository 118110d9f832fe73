/*
 * Builds two figures and two effects of the same name, then lets a manager play the deaths. The
 * figures must be children of the manager, and the first frame has to pass before deaths are
 * activated, since it prepares layers and effects. The effects appear some time later, one for
 * each figure. At the end SpawnVFX is called directly, with a known and an unknown name.
 */
#include "devtools/DeathTestManager.h"

#include "ai/brain/AIBrain.h"
#include "core/Layers.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "vfx/ParticleHelpers.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/DeathMatrixManager.h"

namespace
{

TEST(DeathTestManagerTest, EachFigureDiesOnceWithOneEffect)
{
    World::Reset();
    const LogCapture log;
    Files::packageFolder = "sample";
    auto& resources = SceneObject::Create("Resources").AddComponent<DeathResources>();
    resources.animators = {Assets::Load<AnimatorController>("animations/deaths/DeathVFXAnimator_default.json")};

    auto& manager = SceneObject::Create("Figures").AddComponent<DeathTestManager>();
    std::vector<SceneObject*> figures;
    // Two different indices show that each figure falls back to its own one.
    for (const int usual : {2, 9}) {
        SceneObject& figure = *figures.emplace_back(&SceneObject::Create("figure", &manager.GetTransform()));
        figure.AddComponent<Animator>();
        figure.AddComponent<DeathAnimatorController>().defaultAnimDeathIndex = usual;
        // The body has an Animator of its own, which must not bring the figure a second effect.
        SceneObject::Create("body", &figure.GetTransform()).AddComponent<Animator>().GetSceneObject().AddComponent<SkinnedMeshRenderer>();
    }
    const auto makeEffect = [&] {
        SceneObject& effect = SceneObject::Create("Dust");
        // The emitter is listed here so that a spawned copy can let it emit from the skin of a
        // figure.
        effect.AddComponent<TransitionVFXController>().surfaceEmitParticles = {&effect.AddComponent<ParticleSystem>()};
        manager.vfxObjects.emplace_back(&effect);
    };
    makeEffect();
    makeEffect();
    manager.testVFXAttach = "Dust";
    // The two templates are found as well and are subtracted, which leaves the spawned copies.
    const auto countEffects = [] { return World::FindAllLoaded<TransitionVFXController>().size() - 2; };
    World::Frame(0.01f);
    EXPECT_TRUE(log.Has("two effects named Dust", LogLevel::Warning));
    // The layer must reach the body too, not just the figure at the top.
    EXPECT_EQ(manager.GetTransform().GetChildren()[0]->GetChildren()[0]->GetSceneObject().GetLayer(),
              static_cast<int>(Layers::CharacterCapsuleCollision));

    // -1 picks no particular death, so the figures keep 2 and 9.
    manager.ActivateDeath(-1);
    const auto getDeath = [&](int figure) {
        return figures[figure]->GetComponent<Animator>()->GetNumber(AnimationConstants::animVAR_VFXDeathEffectType);
    };
    EXPECT_EQ(getDeath(0), 2);
    EXPECT_EQ(getDeath(1), 9);
    // After 0.2 seconds nothing has been spawned; at 0.3 both effects are there.
    World::Frame(0.2f);
    EXPECT_EQ(countEffects(), 0);
    World::Frame(0.1f);
    EXPECT_EQ(countEffects(), 2);

    auto* skin = figures[0]->GetComponentInChildren<SkinnedMeshRenderer>();
    SceneObject* effect = manager.SpawnVFX("Dust", skin, {1, 2, 3}, {0, 90, 0});
    EXPECT_EQ(effect->GetTransform().GetPosition(), (Vector3{1, 2, 3}));
    // The copy emits from the mesh it was given, so its particles follow that figure.
    EXPECT_EQ(effect->GetComponent<ParticleSystem>()->shape.renderer, skin);
    // An unknown name gives null and an error in the log, which callers have to expect.
    EXPECT_EQ(manager.SpawnVFX("Smoke", nullptr, {}, {}), nullptr);
    EXPECT_TRUE(log.Has("Smoke not found in DeathTestManager", LogLevel::Error));
}

} // namespace
