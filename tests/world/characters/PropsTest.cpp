/*
 * Checks the small components that go with a figure's props: those that drive an animator, follow
 * a bone, hide parts in cutscenes or move effects onto the skeleton. Each test builds its few
 * objects by hand in an empty world, calls a component directly or lets a frame pass, and reads
 * the outcome from animator flags, transforms or active states.
 */
#include "world/characters/Props.h"

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/MeshRenderer.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "world/characters/AvatarReparenter.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

class PropsTest : public testing::Test
{
protected:
    PropsTest() { World::Reset(); }
};

TEST_F(PropsTest, TellTheirAnimatorsOfEachChange)
{
    auto& controller = World::CreateAsset<AnimatorController>();
    controller.Set({.parameters = {{"Active", 0}, {"trDestroy", 0}}});
    auto& animator = SceneObject::Create("Jet").AddComponent<Animator>();
    animator.SetController(&controller);
    auto& prop = animator.GetSceneObject().AddComponent<PropAnimController>();
    // Without an animator the call must do no harm, and it doesn't count as use either:
    // DestroyProp below still finds the prop idle and sets no trigger.
    prop.Activate(); // Nothing to tell yet.
    prop.anim = &animator;
    prop.DestroyProp();
    EXPECT_FALSE(animator.GetFlag(AnimationConstants::animTR_propDestroy)) << "It isn't in use.";
    prop.Activate();
    EXPECT_TRUE(animator.GetFlag(AnimationConstants::animVAR_propActivae));
    prop.DestroyProp();
    EXPECT_TRUE(animator.GetFlag(AnimationConstants::animTR_propDestroy));
    prop.Deactivate();
    EXPECT_TRUE(animator.GetFlag(AnimationConstants::animVAR_propActivae)) << "What is destroyed isn't put away.";
}

TEST_F(PropsTest, FollowBones)
{
    SceneObject &bone = SceneObject::Create("Bone"), &owner = SceneObject::Create("Owner");
    bone.GetTransform().SetPosition({0, 1, 0});
    bone.GetTransform().SetRotation(Quaternion::Euler(0, 0, 90));
    owner.GetTransform().SetRotation(Quaternion::Euler(0, 90, 0));
    auto& shield = SceneObject::Create("Shield").AddComponent<PropBoneTracker>();
    // The owner's quarter turn about y takes the offset {0, 0, 2} to {2, 0, 0}. Added to the bone
    // at {0, 1, 0} this gives the expected {2, 1, 0}. The bone's own roll of 90 degrees must show
    // neither in the position nor, with keepUpright, in the rotation.
    shield.vOffset = {0, 0, 2};
    shield.trackerTransform = &bone.GetTransform();
    shield.rotTransform = &owner.GetTransform();
    shield.keepUpright = true;
    World::Frame(0);
    EXPECT_LT(Distance(shield.GetTransform().GetPosition(), {2, 1, 0}), 0.001f);
    EXPECT_EQ(shield.GetTransform().GetRotation(), Quaternion::identity);
    shield.StopTracking();
    // The bone moves away after tracking has stopped, so the shield must keep its last place.
    bone.GetTransform().SetPosition({});
    World::Frame(0);
    EXPECT_LT(Distance(shield.GetTransform().GetPosition(), {2, 1, 0}), 0.001f);
}

TEST_F(PropsTest, AreHiddenWhereTheirOwnersWantIt)
{
    auto& cutscenes = SceneObject::Create("Cutscenes").AddComponent<CutsceneManager>();
    SceneObject& part = SceneObject::Create("Part");
    auto& prop = SceneObject::Create("Prop").AddComponent<PropVisibility>();
    // The list may have empty entries, which must be passed over.
    prop.hideshowList = {nullptr, &part};
    prop.affectPlayerVisibility = true;
    prop.visibleInCutscenes = false;
    cutscenes.cutscenePlaying = true;
    prop.Initialise(false);
    EXPECT_TRUE(part.IsActive()) << "These rules are for the player.";
    prop.Initialise(true);
    EXPECT_FALSE(part.IsActive());
    // The part is hidden once by Initialise and not again in each frame, so showing it during the
    // cutscene lasts.
    part.SetActive(true);
    World::Frame(0);
    EXPECT_TRUE(part.IsActive()) << "Others may show it meanwhile.";
    // It is hidden by hand first. Otherwise the last check would pass on what was shown above and
    // not prove that the end of the cutscene brings it back.
    part.SetActive(false);
    cutscenes.cutscenePlaying = false;
    World::Frame(0);
    EXPECT_TRUE(part.IsActive());
}

TEST_F(PropsTest, EffectsMoveToTheirBones)
{
    auto& avatar = SceneObject::Create("Rig").AddComponent<CharacterAvatarRoot>();
    Transform& bone = SceneObject::Create("Head", &avatar.GetTransform()).GetTransform();
    // The name goes to the parent of the effects, and that is the bone they look for: "Head"
    // exists in the rig, "Tail" doesn't.
    const auto make = [](const char* name) -> std::pair<AvatarReparenter&, MeshRenderer&> {
        auto& effects = SceneObject::Create("Effects", &SceneObject::Create(name).GetTransform()).AddComponent<AvatarReparenter>();
        auto& glow = SceneObject::Create("Glow", &effects.GetTransform()).AddComponent<MeshRenderer>();
        glow.GetTransform().SetLocalPosition({0, 2, 0});
        return {effects, glow};
    };
    const auto& [effects, glow] = make("Head");
    const auto& [lost, lostGlow] = make("Tail");
    // Rendering goes off before the move and on after it. The component must still reach the glow
    // once that is no longer its child.
    effects.SetRenderState(false);
    EXPECT_FALSE(glow.IsEnabled());
    effects.Reparent(avatar);
    lost.Reparent(avatar);
    EXPECT_EQ(glow.GetTransform().GetParent(), &bone);
    // The local position is kept, so the glow sits 2 above its new parent, wherever that is.
    EXPECT_EQ(glow.GetTransform().GetLocalPosition(), Vector3(0, 2, 0));
    EXPECT_EQ(lostGlow.GetTransform().GetParent(), &lost.GetTransform()) << "There is no such bone.";
    effects.SetRenderState(true);
    EXPECT_TRUE(glow.IsEnabled());

    // The glow hangs on the bone by now and wouldn't go with its old parent by itself. The
    // reference turns false once it is destroyed.
    const Ref<MeshRenderer> ending = &glow;
    World::DestroyImmediate(&effects.GetSceneObject());
    World::Frame(0);
    EXPECT_FALSE(ending) << "It ends with its part.";
}

} // namespace
