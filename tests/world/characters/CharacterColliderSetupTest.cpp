/*
 * Tests how colliders, bodies and joints travel from a source character to the bones of a figure.
 * CharacterColliderSetup first gathers them from the source into children of its own;
 * CharacterAvatarRoot then picks a setup through CharacterColliderSets and gives each bone of the
 * same name its copy. References between parts must be turned to the figure's own parts on the
 * way. Doing either step twice must not double anything.
 */
#include "world/characters/CharacterColliderSetup.h"

#include "engine/World.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PuppetController.h"
#include "world/characters/CharacterAvatarRoot.h"

namespace
{

SceneObject& Add(const char* name, SceneObject& parent)
{
    return SceneObject::Create(name, &parent.GetTransform());
}

/// A spine with a box, a head with a capsule that hangs on it, and a hand with a ball.
SceneObject& MakeSource()
{
    SceneObject& source = SceneObject::CreateTemplate("Source");
    SceneObject& spine = Add("Spine", source);
    spine.AddComponent<BoxCollider>().SetSize({1, 2, 3});
    auto& body = spine.AddComponent<Rigidbody>();
    body.SetMass(12);
    SceneObject& head = Add("Head", spine);
    auto& capsule = head.AddComponent<CapsuleCollider>();
    capsule.SetDirection(2);
    capsule.SetHeight(0.3f);
    capsule.SetRadius(0.1f);
    head.AddComponent<Rigidbody>();
    auto& joint = head.AddComponent<CharacterJoint>();
    // Points to the spine's body within the source, so a plain copy of the joint would still hang
    // on the source.
    joint.connectedBody = &body;
    joint.swing1Limit.limit = 15;
    auto& ball = Add("Hand", spine).AddComponent<SphereCollider>();
    ball.SetIsTrigger(true);
    // The figure below has no such bone, so this one is gathered but finds no place.
    Add("Tail", spine).AddComponent<SphereCollider>();
    return source;
}

TEST(CharacterColliderSetupTest, GivesTheBonesOfAFigureWhatItsSourceHas)
{
    World::Reset();
    SceneObject& source = MakeSource();
    auto& setup = SceneObject::CreateTemplate("Colliders").AddComponent<CharacterColliderSetup>();
    setup.sourceCharacter = &source;
    setup.ProcessSourceCharacter();
    // Run twice on purpose: four bones with colliders must still give four children and not eight.
    setup.ProcessSourceCharacter();
    EXPECT_EQ(setup.GetTransform().GetChildren().size(), 4) << "They take the place of the earlier ones.";

    SceneObject& figure = SceneObject::Create("Figure");
    SceneObject& ragdoll = Add("Ragdoll", figure);
    ragdoll.AddComponent<PuppetController>();
    // A bone of the same name below the puppet, placed before the real one. It must be passed over
    // and stay without a collider.
    const SceneObject& limpSpine = Add("Spine", ragdoll);
    SceneObject& spine = Add("Spine", figure);
    // Bones have to be found on inactive objects too.
    spine.SetActive(false);
    SceneObject& head = Add("Head", spine);
    const SceneObject& hand = Add("Hand", spine);
    auto& sets = figure.AddComponent<CharacterColliderSets>();
    sets.collidersHigh = &setup;
    auto& avatar = figure.AddComponent<CharacterAvatarRoot>();
    EXPECT_FALSE(avatar.ValidColliderSet());
    avatar.SetupColliders();
    EXPECT_TRUE(avatar.ValidColliderSet());
    // Spine, Head and Hand are found; Tail is not, and yet the set counts as valid.
    EXPECT_EQ(avatar.GetColliderBoneMap()->size(), 3) << "It lacks one of the bones.";
    EXPECT_EQ(avatar.GetColliderBoneMap()->TryGet("Spine")->Get(), &spine);

    EXPECT_EQ(limpSpine.GetComponent<Collider>(), nullptr);
    EXPECT_EQ(spine.RequireComponent<BoxCollider>().GetSize(), Vector3(1, 2, 3));
    EXPECT_EQ(spine.RequireComponent<Rigidbody>().GetMass(), 12);
    // The source never asked for this: a body becomes kinematic when it is given to the figure,
    // while its mass is kept.
    EXPECT_TRUE(spine.RequireComponent<Rigidbody>().GetIsKinematic());
    auto& capsule = head.RequireComponent<CapsuleCollider>();
    EXPECT_EQ(capsule.GetDirection(), 2);
    EXPECT_FLOAT_EQ(capsule.GetHeight(), 0.3f);
    const auto& joint = head.RequireComponent<CharacterJoint>();
    EXPECT_EQ(joint.connectedBody, &spine.RequireComponent<Rigidbody>());
    EXPECT_EQ(joint.swing1Limit.limit, 15);
    EXPECT_TRUE(hand.RequireComponent<SphereCollider>().GetIsTrigger());
    // The hand of the source has a collider without a body, and none may be added.
    EXPECT_EQ(hand.GetComponent<Rigidbody>(), nullptr);

    // Spoils a value, so that the next call has to write the source's 0.3 back into the same
    // collider.
    capsule.SetHeight(5);
    sets.RecreateColliderSets();
    EXPECT_FLOAT_EQ(capsule.GetHeight(), 0.3f);
    // The four are the Transform, the capsule, the body and the joint.
    EXPECT_EQ(head.GetComponents().size(), 4) << "It gets no second one.";
}

} // namespace
