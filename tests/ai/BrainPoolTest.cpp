// A figure that comes out of its pool again is like a new one, whatever it has lived through.
#include "ai/body/BrainBody.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/brain/BrainTurn.h"
#include "ai/character/BrainHealth.h"
#include "ai/character/BrainMarker.h"
#include "ai/character/BrainOverrides.h"
#include "ai/movement/AIPathBrain.h"
#include "core/ObjectPoolManager.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "flow/sessions/GameSession.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "tests/support/BrainTest.h"
#include "tests/support/DescribeValue.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/weapons/HitInfo.h"

namespace
{

using reflect::Kind;

/// As if it had done everything that a brain can. Lists of pointers stay as they are.
void Disturb(const reflect::Type& type, void* value)
{
    // Moves most values away from what they hold, so that a default of true or 7 is disturbed as
    // well; integers and enums are simply set to 3. A class is walked field by field, bases
    // included, and an optional or list gets one more element, which is disturbed in turn if it
    // could be added. Kinds without a branch, references among them, stay untouched, so tests have
    // to set and check those by hand.
    if (type.kind == Kind::Bool)
        *static_cast<bool*>(value) ^= true;
    else if (type.kind == Kind::Integer || type.kind == Kind::Enum)
        reflect::SetInteger(type, value, 3);
    else if (type.kind == Kind::Float)
        *static_cast<float*>(value) += 7;
    else if (type.kind == Kind::Double)
        *static_cast<double*>(value) += 7;
    else if (type.kind == Kind::String)
        *static_cast<std::string*>(value) += "x";
    else if (type.kind == Kind::Class)
        for (const reflect::Field* field : type.AllFields())
            Disturb(*field->type, field->In(value));
    else if (type.kind == Kind::Optional || (type.kind == Kind::List && type.elements->value->kind != Kind::Reference))
        if (void* added = type.elements->add(value, nullptr))
            Disturb(*type.elements->value, added);
}

/// Of the brain's own class and its parts, but for what authors have set and what belongs to no life. References and lists that stand there
/// by themselves are unknown to reflection.
template<class Visit>
void ForEachField(AIBrain& brain, Visit visit)
{
    // members->fields holds what the class itself declares, unlike the AllFields that Disturb
    // uses, so fields of base classes aren't visited.
    for (const reflect::Field& field : reflect::TypeOf<AIBrain>()->members->fields)
        if (!field.serialized && field.name != "behaviourCount")
            visit(field, field.In(&brain));
    // Takes the class of the part from its pointer and leaves out no field. The part must exist,
    // since its fields are found from its address. A new part of the brain needs its own call
    // below, or neither Disturb nor Describe will see it.
    const auto visitPart = [&]<class Part>(const std::unique_ptr<Part>& part) {
        for (const reflect::Field& field : reflect::TypeOf<Part>()->members->fields)
            visit(field, field.In(part.get()));
    };
    visitPart(brain.body);
    visitPart(brain.health);
    visitPart(brain.marker);
    visitPart(brain.overrides);
    visitPart(brain.turn);
}

// Gives one line for each field in the order of reflection, so two brains can be compared as text
// and a failure shows which field differs.
std::string Describe(AIBrain& brain)
{
    std::string text;
    ForEachField(brain, [&](const reflect::Field& field, void* value) {
        text += fmt::format("{}: {}\n", field.name, DescribeValue(*field.type, value));
    });
    return text;
}

} // namespace

using BrainPoolTest = BrainTest;

TEST_F(BrainPoolTest, NothingOfABrainSurvives)
{
    const std::string behaviour = "brain sethealth message";
    // The first life gets a weapon key, layer 5 and a marker, none of which the second one has, so
    // each would be noticed if it stayed.
    AIBrain& used = MakeBrain("brain:weaponKey=k:layer=5 sethealth", SceneObject::Create("used"), std::make_shared<SMk_Spawn>());
    const Ref<AIPathBrain> path = used.PathBrain();
    // Disturb passes over references, hence this one is set here and checked by itself at the end.
    used.targetTransform = &used.GetTransform();
    World::Frame(0.1f);
    used.BrainStatus()->NotifyStatusChange(AIStatus::Dead, true);
    used.DieOf(*std::make_shared<HitInfo>());
    const std::string before = Describe(used);
    ForEachField(used, [](const reflect::Field& field, void* value) { Disturb(*field.type, value); });
    // Without this, a Disturb that changed nothing would let the comparison below succeed for no
    // reason.
    EXPECT_NE(Describe(used), before);

    // The figure is switched off before it is handed back, and on again before it gets its new
    // text. No frame runs in between, so the old path brain must be gone at once and not at the
    // end of the frame.
    used.GetSceneObject().SetActive(false);
    used.PoolObject_OnDestroy();
    EXPECT_FALSE(path) << "The next life may begin in this frame.";
    used.GetSceneObject().SetActive(true);
    MakeBrain(behaviour, used.GetSceneObject());
    EXPECT_EQ(Describe(used), Describe(MakeBrain(behaviour)));
    EXPECT_EQ(used.LayerHint(), 10);
    EXPECT_EQ(used.MarkUpSpawner(), nullptr);
    EXPECT_FALSE(used.targetTransform);
    EXPECT_EQ(used.BrainStatus()->currentState, AIStatus::Passive);
    // The reused brain and the one made for comparison: two lives of the same figure don't leave
    // two entries.
    EXPECT_EQ(AIBrainManager::Instance()->BrainList().size(), 2);
}

TEST_F(BrainPoolTest, WhateverEndsALifeTheNextFigureIsWhole)
{
    const SampleFigures sample;
    const auto factory = std::make_shared<CharacterSkinFactory>("guard_1");
    SampleFigures::Await(*factory->Load());
    // Gets a figure from the factory, whether new or used before, and takes it through the same
    // steps each time. It has to be in the Spawned partition, because one of the cases ends its
    // figure by suspending that partition.
    const auto make = [&]() -> AIBrain& {
        SceneObject& figure = factory->Instantiate()->GetRoot();
        Zub::SceneManager::AddToPartition(figure, PartitionID::Spawned);
        AIBrain& brain = MakeBrain("addcomponent_charcontroller brain sethealth awaitfate enemyidle", figure);
        brain.PostCharacterSetup();
        brain.OnSpawned();
        return brain;
    };
    AIBrain& fresh = make();
    // Kept as text, so nothing that happens to this first figure later can change the measure.
    const std::string asNew = Describe(fresh);
    const AnimatorController* controller = fresh.OwnerAnim()->GetController();

    struct Case {
        const char* name;
        void (*end)(AIBrain& brain);
    };
    // The cases run in turn on one figure, so traces of an earlier end would also show up in a
    // later comparison.
    const Case cases[] = {
        {"killed", [](AIBrain& brain) { brain.DieOf(*std::make_shared<HitInfo>()); }},
        {"left by an exit", [](AIBrain& brain) { brain.SetReturnToPool(false); }},
        {"awaited its fate", [](AIBrain& brain) { brain.SetImpendingDeath(); }},
        {"lost mission", [](AIBrain& /*brain*/) { GameSession::SuspendSpawnPartition(); }},
        {"another skeleton", [](AIBrain& brain) { brain.OwnerAnim()->SetController(nullptr); }},
        {"invisible", [](AIBrain& brain) { brain.RemoveBrainAndRagdoll(); }},
    };
    const Ref<AIBrain> used = &make();
    for (const Case& each : cases) {
        // Before each end the figure is alert, carries a prop and has a bent spine, and one frame
        // lets this take hold.
        used->BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
        SceneObject& prop = SceneObject::Create("prop", &used->GetTransform());
        const Ref<SceneObject> carried = &prop;
        used->RegisterPropObject(prop);
        used->AddIKPassBoneRotation(used->OwnerAnim()->bones.spine, Quaternion::Euler(40, 0, 0));
        World::Frame(0.1f);
        each.end(*used);
        World::Frame(0.1f);
        // Some ends may leave the figure standing or lying there, and then it is removed by its
        // controller. One that has already gone is left alone.
        if (CharController* figure = used->GetSceneObject().IsActive() ? used->OwnerChar() : nullptr)
            figure->SetFlaggedForRemoval();
        World::Frame(0.1f);
        ASSERT_FALSE(used->GetSceneObject().IsActive()) << each.name;

        AIBrain& next = make();
        // With a different figure the checks below would say nothing about reuse. It also means
        // that the reference to the used brain holds for the next case.
        ASSERT_EQ(&next, used.Get()) << "It is the same figure again.";
        EXPECT_EQ(Describe(next), asNew) << each.name;
        EXPECT_FALSE(carried) << each.name;
        EXPECT_TRUE(next.OwnerAnim()->IsEnabled()) << each.name;
        EXPECT_EQ(next.OwnerAnim()->GetController(), controller) << each.name;
        EXPECT_TRUE(next.GetFirstSkinnedMeshRenderer()->IsEnabled()) << each.name;
    }
}
