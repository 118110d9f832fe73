// How brains aim, use the animations of their figures, and carry things.
#include "ai/body/AIAction_Interact.h"
#include "ai/body/AnimToBrainMessage.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/brain/BrainTargetPositions.h"
#include "content/GameAssetManager.h"
#include "content/game/PrefabFactory.h"
#include "core/Layers.h"
#include "core/SceneManager.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/BrainTest.h"
#include "tests/world/characters/SampleFigures.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/animation/AnimatorMovement.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// Writes down what it hears.
class ListeningAction final : public AIAction
{
    REFLECTED_OBJECT(ListeningAction)

public:
    // The flag is written straight after the message, so "throws" on entering with true is heard
    // as "throwstrue".
    void ReceiveAnimationStateMessage(std::string_view message, bool entered) override { Hear(fmt::format("{}{}", message, entered)); }
    void ReceiveCrossActionMessage(std::string_view message, AIAction& /*source*/) override { Hear(message); }
    void OnAnimEvent_AIBrainHandler(std::string_view event) override { Hear(event); }
    void OnAnimEvent_MessageRelay(std::string_view message) override { Hear(message); }
    void PostAnimSetup() override { Hear("controller"); }
    // Empties what it returns, so that the next question is about new messages alone.
    std::string TakeHeard() { return std::exchange(heard, {}); }

private:
    // Every entry ends with a space, the last one too, which the expected strings have to show.
    void Hear(std::string_view what) { heard += fmt::format("{} ", what); }

    std::string heard;
};
DESCRIBE(ListeningAction, AIAction){.fields = {TRANSIENT_FIELD(heard, .isPublic = false)}};

const AIActionRegistration<ListeningAction> listening("testlistening");

class BrainBodyTest : public BrainTest
{
protected:
    /// With a head, a hand, an animator and perhaps a weapon.
    static SceneObject& MakeFigure(bool isArmed = false)
    {
        SceneObject& figure = SceneObject::Create("figure");
        figure.AddComponent<PrefabInstance>();
        // The animator sits on this child and not on the figure itself, so the tests look for it
        // with GetComponentInChildren.
        SceneObject& skeleton = SceneObject::Create("skeleton", &figure.GetTransform());
        skeleton.AddComponent<AnimatorMovement>();
        // The head is named directly, as no avatar is there to find it.
        skeleton.AddComponent<Animator>().bones.head = &AddBone(skeleton, "Head", {0, 1.7f, 0});
        AddBone(skeleton, "L_Hand_Prop", {-0.5f, 1, 0});
        // At 1.4, the height at which the tests place what is to be aimed at. The head is 0.3
        // higher.
        AddBone(skeleton, "R_Hand_Prop", {0, 1.4f, 0});
        auto& controller = figure.AddComponent<CharController>();
        // An unarmed figure still has its CharController, just no weapon in it.
        if (isArmed)
            controller.AddWeapon(&SceneObject::Create("gun").AddComponent<WeaponController>().GetSceneObject(), false);
        return figure;
    }
    static Transform& AddBone(SceneObject& skeleton, const char* name, Vector3 place)
    {
        Transform& bone = SceneObject::Create(name, &skeleton.GetTransform()).GetTransform();
        // Relative to the parent. As long as the skeleton stands at the origin this is also the
        // place in the world.
        bone.SetLocalPosition(place);
        return bone;
    }
};

} // namespace

TEST_F(BrainBodyTest, AimsAsFarAsItsBodyTurns)
{
    AIBrain& brain = MakeBrain("sethealth", MakeFigure(true));
    struct Case {
        float yaw;
        bool isInReach;
        float aimedYaw;
    };
    // It reaches 80 degrees to the right but just 20 to the left. Beyond that the answer is false,
    // and the aim stays at the limit: 90 and 180 both end at 80, and -21 ends at -20.
    for (const Case& each : {Case{0, true, 0}, Case{79, true, 79}, Case{90, false, 80}, Case{180, false, 80}, Case{-21, false, -20}}) {
        // 10 ahead at the height of the weapon, then turned about the upright axis, so that yaw is
        // all that differs between the cases.
        const Vector3 target = Quaternion::Euler(0, each.yaw, 0) * Vector3{0, 1.4f, 10};
        EXPECT_EQ(brain.AdjustAimToTargetPoint(target, 1, 1, true, false), each.isInReach) << each.yaw;
        // Head and weapon both look forward, so the head is to look there by as much as the weapon is wrong.
        const Vector3 way = brain.GetLookAtPosition() - Vector3{0, 1.7f, 0};
        // The height is left out, because the head is above the weapon and looks from there.
        EXPECT_NEAR(SignedAngleBetween(Vector3::forward, {way.x, 0, way.z}, Vector3::up), each.aimedYaw, 0.1f) << each.yaw;
    }
    // From 170 to -130 is 60 to the right across the seam at 180. A plain difference would be -300
    // and out of reach.
    brain.GetTransform().SetRotation(Quaternion::Euler(0, 170, 0));
    EXPECT_TRUE(brain.AdjustAimToTargetPoint(Quaternion::Euler(0, -130, 0) * Vector3{0, 1, 5}, 1, 1, true, false)) << "60 to its right.";
    EXPECT_FALSE(MakeBrain("sethealth", MakeFigure()).AdjustAimToTargetPoint({0, 0, 5}, 1, 1, true, false)) << "It has no weapon.";
}

TEST_F(BrainBodyTest, OnlyWallsBeforeTheTargetStopAShot)
{
    SceneObject& wall = SceneObject::Create("wall");
    wall.AddComponent<BoxCollider>();
    // Behind the target, which is at 10, so it must not count as cover.
    wall.GetTransform().SetPosition({0, 1.4f, 20});
    AIBrain& brain = MakeBrain("sethealth", MakeFigure(true));
    ScenarioManager& scenario = SceneObject::Create("scenario").AddComponent<ScenarioManager>();
    const Vector3 target{0, 1.4f, 10};
    EXPECT_TRUE(AIBrain::DoRaycastFireCheck({0, 1.4f, 0}, target * 3, 10));
    // The check leaves a mark at the scenario, by which others can tell that this frame has had
    // one.
    EXPECT_TRUE(scenario.doneRayCastFireCheckThisFrame);
    // Brains take turns with their rays: the check is made for the index that is up, and another
    // index gets false whatever stands in the way.
    EXPECT_TRUE(brain.DoRaycastFireCheck(target, scenario.rcSpreadIndex));
    EXPECT_FALSE(brain.DoRaycastFireCheck(target, scenario.rcSpreadIndex + 1)) << "It isn't its turn.";
    // Now halfway between the weapon and the target.
    wall.GetTransform().SetPosition({0, 1.4f, 5});
    // The last two arguments are the other way round than in the test of aiming, so the ray
    // decides. The target is straight ahead and the angle can't be the cause.
    EXPECT_FALSE(brain.AdjustAimToTargetPoint(target, 1, 1, false, true));
}

TEST_F(BrainBodyTest, OthersAimAtItsPlacesInTurn)
{
    SceneObject& figure = MakeFigure();
    auto& positions = figure.AddComponent<BrainTargetPositions>();
    for (const char* name : {"a", "b"})
        positions.targetTransforms.emplace_back(&SceneObject::Create(name, &figure.GetTransform()).GetTransform());
    AIBrain& brain = MakeBrain("sethealth", figure);
    std::string names;
    // -2 asks for the next place in turn, which gives a, b and a again; 1 then names the second
    // one, b.
    for (const int index : {-2, -2, -2, 1})
        names += brain.GetTargetPosition(index)->GetName();
    EXPECT_EQ(names, "abab");
    const LogCapture log;
    // An index without a place is an error in the log, but the caller still gets something to aim
    // at. A figure with no such places at all gives its head too.
    EXPECT_EQ(brain.GetTargetPosition(7)->GetName(), "Head");
    EXPECT_TRUE(log.Has("no place 7", LogLevel::Error));
    EXPECT_EQ(MakeBrain("sethealth", MakeFigure()).GetTargetPosition(0)->GetName(), "Head");
}

TEST_F(BrainBodyTest, AnotherControllerLearnsWhatTheOldOneKnew)
{
    const SampleFigures sample;
    MetaConstsManager::metaConsts->animContentPacks = {"common"};
    const auto factory = std::make_shared<CharacterSkinFactory>("guard_1");
    // The loading has to be over before the factory can make a figure.
    SampleFigures::Await(*factory->Load());
    AIBrain& brain = MakeBrain("brain:animSet=Enemy sethealth testlistening", factory->Instantiate()->GetRoot());
    auto& action = *brain.FindAction<ListeningAction>();
    Animator& animator = *brain.OwnerAnim();
    const std::int32_t alerted = Animator::HashOf("alerted");
    // The value handed in comes back if the controller has no such parameter.
    EXPECT_EQ(brain.GetAnimFloat(alerted, 3), 3) << "The first controller lacks it.";

    // Gives the animator the controller that belongs to animSet, whose name is found without
    // regard to case.
    brain.PostCharacterSetup();
    const AnimatorController* usual = GameAssetManager::Instance()->AnimController("enemy");
    EXPECT_EQ(animator.GetController(), usual);
    brain.BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
    // Drops what the setup has said, so that the next two questions are about the changes of
    // controller alone.
    action.TakeHeard();
    // An unknown name changes nothing, so the actions aren't told of a new controller either.
    EXPECT_FALSE(brain.SetAnimController_Raw("nonsense"));
    EXPECT_EQ(action.TakeHeard(), "");
    EXPECT_TRUE(brain.SetAnimController_Raw("enemy_RIFLE"));
    EXPECT_EQ(action.TakeHeard(), "controller ");
    // A new controller begins with its own parameters, so the brain has to write its state into it
    // again.
    EXPECT_EQ(brain.GetAnimFloat(alerted, 3), 1) << "It is alert all the same.";

    brain.ReturnToPreviousAnimController();
    // The return is just noted here and carried out in the next frame.
    EXPECT_NE(animator.GetController(), usual);
    World::Frame(0.1f);
    EXPECT_EQ(animator.GetController(), usual);
    // A return that is asked for and then overtaken by a direct choice must not come up later. If
    // it were still waiting, a later frame would take "enemy" away again.
    brain.ReturnToPreviousAnimController();
    brain.SetAnimController_Raw("enemy_rifle"); // Which it has asked for.
    World::Frame(0.1f);
    brain.SetAnimController_Raw("enemy");
    World::Frame(0.1f);
    EXPECT_EQ(animator.GetController(), usual) << "Nothing is left to be done.";
}

TEST_F(BrainBodyTest, EachOfItsControllersLearnsItsPoseAndGait)
{
    // The second column is the parameter that the action has to write, the third what must be in
    // it. A runChance of 2 is above any chance, so luck has no say in walkOrRun.
    const struct {
        const char* actions;
        const char* parameter;
        float value;
    } cases[] = {
        {"spotter:standing=false", "stoodUp", 0},           {"sniperfire:pose=2", "animMotionType", 2},
        {"moveanim:usePanicRun=true", "usePanicRun", 1},    {"moveanim:specialMoveType=3", "zombieMoveType", 3},
        {"zombiemoveanim:moveType=2", "zombieMoveType", 2}, {"zombiemoveanim:runChance=2", "walkOrRun", 1},
    };
    for (const auto& [actions, parameter, value] : cases) {
        const auto makeController = [&] {
            AnimatorStates states;
            // A value that none of the cases expects, so the parameter must have been written if
            // it matches.
            states.parameters[parameter] = -5;
            // The controller gets one layer with a single empty state, so the parameters are all
            // it contributes.
            states.layers.emplace_back().states.emplace_back().name = "Rest";
            auto& controller = World::CreateAsset<AnimatorController>();
            controller.Set(std::move(states));
            return &controller;
        };
        SceneObject& figure = MakeFigure();
        auto& animator = *figure.GetComponentInChildren<Animator>();
        animator.SetController(makeController());
        AIBrain& brain = MakeBrain(fmt::format("sethealth {}", actions), figure);
        brain.PostCharacterSetup();
        EXPECT_EQ(animator.GetNumber(Animator::HashOf(parameter)), value) << actions << ": that of its template";
        // A second controller whose parameter is at -5 again, so what the first one was told is of
        // no help.
        animator.SetController(makeController());
        // Called here by hand, because the controller was set at the animator and the brain
        // doesn't know of it.
        brain.ForEachAction([](AIAction& action) { action.PostAnimSetup(); });
        EXPECT_EQ(animator.GetNumber(Animator::HashOf(parameter)), value) << actions;
    }
}

TEST_F(BrainBodyTest, InMenusItsLeftHandLiesAlongTheGun)
{
    SceneObject& figure = MakeFigure(true);
    auto& animator = *figure.GetComponentInChildren<Animator>();
    AnimatorStates states;
    // Both at 1, so that the hand is moved all the way and not blended with its pose.
    states.parameters["animUI_IK"] = states.parameters["animControlledIKWeight"] = 1;
    states.layers.emplace_back().states.emplace_back().name = "Rest";
    auto& controller = World::CreateAsset<AnimatorController>();
    controller.Set(std::move(states));
    animator.SetController(&controller);
    // Each bone hangs on the one before: the upper arm goes 0.3 down and the forearm 0.3 forward,
    // which leaves the elbow bent and free to move either way.
    animator.bones.leftUpperArm = &AddBone(animator.GetSceneObject(), "L_Arm_Upper", {-0.2f, 1.4f, 0});
    animator.bones.leftLowerArm = &AddBone(animator.bones.leftUpperArm->GetSceneObject(), "L_Arm_Lower", {0, -0.3f, 0});
    animator.bones.leftHand = &AddBone(animator.bones.leftLowerArm->GetSceneObject(), "L_Wrist", {0, 0, 0.3f});
    AIBrain& brain = MakeBrain("sethealth", figure);
    WeaponController& gun = *brain.GetWeapon();
    // Turned up and down as well as sideways, so that a hand left in its first rotation can't
    // match.
    gun.GetTransform().SetRotation(Quaternion::Euler(10, 40, 0));
    gun.leftHandLocator_UI = &AddBone(gun.GetSceneObject(), "grip", {0, 0, 0.2f});
    // The grip is turned sideways against its gun, so a hand that just copied its rotation would
    // point across the barrel.
    gun.leftHandLocator_UI->SetLocalRotation(Quaternion::Euler(4.5372f, 90, 90));
    brain.CorrectPose();
    // Forward alone would leave the hand free to roll around the gun, so up is compared as well.
    EXPECT_LT(AngleBetween(animator.bones.leftHand->GetForward(), gun.GetTransform().GetForward()), 0.5f);
    EXPECT_LT(AngleBetween(animator.bones.leftHand->GetUp(), gun.GetTransform().GetUp()), 0.5f);
}

TEST_F(BrainBodyTest, ItsRigCanBeLeftToGravityOnce)
{
    SceneObject& figure = MakeFigure();
    SceneObject& rig = figure.GetComponentInChildren<Animator>()->GetSceneObject();
    AIBrain& brain = MakeBrain("sethealth", figure);
    // The rig has neither an avatar root nor a body or collider yet, so there is nothing to hand
    // over to gravity.
    EXPECT_FALSE(brain.InitPathBrainPhysics());
    rig.AddComponent<CharacterAvatarRoot>();
    auto& body = rig.AddComponent<Rigidbody>();
    // Gravity and collider are switched off beforehand, so that the call has to switch them on.
    body.SetUseGravity(false);
    auto& capsule = rig.AddComponent<CapsuleCollider>();
    capsule.SetEnabled(false);
    EXPECT_TRUE(brain.InitPathBrainPhysics());
    EXPECT_TRUE(body.GetUseGravity() && capsule.IsEnabled());
    EXPECT_EQ(rig.GetLayer(), static_cast<int>(Layers::PuppetCollision));
    // The second call finds the work done and says so by false.
    EXPECT_FALSE(brain.InitPathBrainPhysics());
}

TEST_F(BrainBodyTest, ClipsTellTheActions)
{
    AIBrain& brain = MakeBrain("sethealth testlistening", MakeFigure());
    auto& action = *brain.FindAction<ListeningAction>();
    Animator& animator = *brain.OwnerAnim();
    // A message that the state sends when it is entered and left. boolOnExit isn't set here, and
    // "threwfalse" below shows what that gives.
    const auto message = std::make_shared<AnimToBrainMessage>();
    message->messageOnEnter = "throws";
    message->boolOnEnter = true;
    message->messageOnExit = "threw";
    auto& clip = World::CreateAsset<AnimationClip>();
    AnimationClipData data;
    data.length = 1;
    data.isLooping = true;
    // 2 forward in a second, so a frame of 0.1 seconds covers 0.2, and moveScale makes 0.6 of it.
    data.way.positions = {{0, {}}, {1, {0, 0, 2}}};
    // All three fall into the first frame of 0.1 seconds. The second has no text and is not passed
    // on.
    data.events = {{.time = 0.05f, .method = "OnAnimEvent_AIBrainHandler", .text = "releases"},
                   {.time = 0.06f, .method = "OnAnimEvent_AIBrainHandler"},
                   {.time = 0.07f, .method = "OnAnimEvent_MessageRelay", .text = "unparent"}};
    clip.Set(data);
    AnimatorStates states;
    states.parameters = {{"moveScale", 3}};
    AnimatorLayer& layer = states.layers.emplace_back();
    layer.name = "Body";
    AnimatorState& state = layer.states.emplace_back();
    state.name = "Throw";
    state.clip = &clip;
    state.behaviours.all = {message};
    // A state without a clip or behaviour, to which the animator can go so that Throw is left.
    layer.states.emplace_back().name = "Idle";
    auto& controller = World::CreateAsset<AnimatorController>();
    controller.Set(std::move(states));
    animator.SetController(&controller);

    World::Frame(0.1f);
    // The message on entering comes before the events of the clip, and these come in the order of
    // their times.
    EXPECT_EQ(action.TakeHeard(), "throwstrue releases unparent ");
    // "unparent" is more than a message: it also puts the figure under the partition for spawned
    // things.
    EXPECT_EQ(brain.GetTransform().GetParent(), &Zub::SceneManager::GetPartition(PartitionID::Spawned)->GetTransform());
    EXPECT_EQ(animator.GetTransform().GetLocalPosition(), Vector3::zero) << "The brain decides where it goes.";
    EXPECT_NEAR(brain.AnimMovementSpeed(), 0.6f, 0.001f) << "Three times 0.2 metres.";
    // Half of the 0.6 that the clip has moved in the last frame, hence 0.3.
    brain.ApplyAnimPlaceAnimMovement(0.5f);
    EXPECT_NEAR(brain.GetTransform().GetPosition().z, 0.3f, 0.001f);
    animator.Play(Animator::HashOf("Idle"));
    World::Frame(0.1f);
    EXPECT_EQ(action.TakeHeard(), "threwfalse ");

    // The sender is named so that it can be left out.
    brain.SendCrossActionMessage("hello", action);
    EXPECT_EQ(action.TakeHeard(), "") << "It has said so itself.";
    brain.SetHealth(0);
    animator.Play(Animator::HashOf("Throw"));
    World::Frame(0.1f);
    EXPECT_EQ(action.TakeHeard(), "throwstrue unparent ") << "The dead release nothing, but the level's script may hear of their fall.";
}

TEST_F(BrainBodyTest, NobodyCarriesHisOwnKindForEver)
{
    const SampleFigures sample;
    const std::string text = "PRESET: sethealth addchild:ID=parrot:assignedID=young";
    // The parrot gets the very text that asks for a parrot as child, so without a stop each one
    // would bring another.
    EnemyManager::Instance()->GetEnemyDefinition("parrot")->aiString = text;
    // Loaded beforehand, because the setup below creates the child at once.
    SampleFigures::Await(*EnemyManager::Instance()->GetEnemyAssetFactory("parrot", "")->Load());
    AIBrain& brain = MakeBrain(text, MakeFigure());
    brain.PostCharacterSetup();
    // The carrier and one child: the child has a brain of its own but carries nobody.
    EXPECT_EQ(AIBrainManager::Instance()->BrainList().size(), 2);
    // assignedID becomes the name of the child's object.
    const Ref<SceneObject> child = World::FindSceneObject("young");
    EXPECT_TRUE(child->GetTransform().IsChildOf(&brain.GetTransform()));
    brain.DestroyBrainBits();
    // A frame without time is enough for what was destroyed to end, after which the reference is
    // null.
    World::Frame(0);
    EXPECT_FALSE(child) << "It goes with its carrier.";
}

TEST_F(BrainBodyTest, ASkeletonMovesAsAnother)
{
    SceneObject& figure = MakeFigure();
    // The root hangs on the skeleton, which is the figure's first child.
    SceneObject& root = SceneObject::Create("GameRoot", &figure.GetTransform().GetChildren()[0]->GetSceneObject().GetTransform());
    Transform& spine = AddBone(root, "Spine", {0, 1, 0});
    // A second bone of the same name. The first one counts, so the copy is to follow the other
    // Spine and not end up at 7.
    AddBone(root, "Spine", {0, 7, 0});
    SceneObject& puppet = SceneObject::Create("puppet", &figure.GetTransform());
    const Transform& copy = AddBone(puppet, "Spine", {});
    const Transform& tail = AddBone(puppet, "Tail", {0, 0, 3});
    // Bones are matched by name between the figure's skeleton and the object called puppet.
    MakeBrain("animmatch:matchSourceName=puppet", figure);
    // One frame passes before the bone is moved, so that the copy has to follow a change and not
    // just a first pose.
    World::Frame(0.1f);
    spine.SetLocalPosition({0, 2, 0});
    spine.SetLocalRotation(Quaternion::Euler(30, 0, 0));
    World::Frame(0.1f);
    EXPECT_EQ(copy.GetPosition(), spine.GetPosition());
    // Rotations are compared by their angle, since rounding may differ a little, while the
    // positions have to be equal.
    EXPECT_LT(AngleBetween(copy.GetRotation(), spine.GetRotation()), 0.1f);
    EXPECT_EQ(tail.GetPosition(), Vector3(0, 0, 3)) << "It has no counterpart.";
}

TEST_F(BrainBodyTest, ClipsTakeUpAndPutDownItsThings)
{
    const SampleFigures sample;
    SampleFigures::Await(*EnemyManager::Instance()->GetEnemyAssetFactory("parrot", "")->Load());
    const auto marker = std::make_shared<SMk_Spawn>();
    // The marker names what the figure carries, and the setup puts it into the left hand.
    marker->eqp = "parrot";
    SceneObject& figure = MakeFigure();
    AIBrain& brain = MakeBrain("interact", figure, marker);
    brain.PostCharacterSetup();
    const Transform* hand = brain.OwnerChar()->GetAnimBone(AnimBoneID::LeftProp);
    ASSERT_EQ(hand->GetChildren().size(), 1);
    // Follows the thing wherever it is put and becomes null when it is destroyed, as the last
    // check needs.
    const Ref<SceneObject> prop = &hand->GetChildren()[0]->GetSceneObject();
    // It is in the hand from the start but hidden until a clip shows it.
    EXPECT_FALSE(prop->IsActiveSelf());
    brain.OnAnimEvent_AIBrainHandler("showProp");
    EXPECT_TRUE(prop->IsActive());

    const auto place = std::make_shared<SMk_Interact>();
    place->timeline = &SceneObject::Create("timeline").AddComponent<TimelineController>();
    // Found by its name below the timeline of the marker that the interact action currently has.
    const SceneObject& table = SceneObject::Create("plantPoint", &place->timeline->GetTransform());
    brain.OnAnimEvent_AIBrainHandler("plantProp");
    EXPECT_EQ(prop->GetTransform().GetParent(), hand) << "It is nowhere in particular.";
    brain.FindAction<AIAction_Interact>()->smkInteract = place;
    brain.OnAnimEvent_AIBrainHandler("plantProp");
    EXPECT_EQ(prop->GetTransform().GetParent(), &table.GetTransform());
    // Puts it back into the hand and hides it, so that the next clip starts from the same state.
    brain.OnAnimEvent_AIBrainHandler("resetProp");
    EXPECT_EQ(prop->GetTransform().GetParent(), hand);
    EXPECT_FALSE(prop->IsActiveSelf());

    // On the table it is no longer below the figure, so destroying the figure's own objects
    // wouldn't reach it; the brain has to end it by itself.
    brain.OnAnimEvent_AIBrainHandler("plantProp");
    brain.DestroyBrainBits();
    World::Frame(0);
    EXPECT_FALSE(prop) << "Wherever it is, it goes with its owner's life.";
}
