/*
 * Checks scenario records against the scene markers they are bound to. The base fixture empties
 * the world, puts up two managers and offers a helper that makes a marker and its record together.
 * A test then fills in fields, runs the loading step where the record needs one (PrepFromLoad or
 * PostScenarioSetup) and looks at the record, the marker and the objects they reach. The derived
 * fixture plays a session in first, so that there is a level object which outlives a single
 * record. The managers are reached through static Instance() calls, so they have to stand before a
 * record is added.
 */
#include <set>

#include <gtest/gtest.h>

#include "content/GameAssetManager.h"
#include "content/game/LevelData.h"
#include "data/PackageFileProvider.h"
#include "engine/Scene.h"
#include "engine/graphics/MeshRenderer.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Message.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "tests/support/TemporaryFolder.h"
#include "timeline/TimelineController.h"

namespace
{

class RecordTest : public testing::Test
{
protected:
    RecordTest()
    {
        // The world is shared between the tests of a process, so it is emptied first. The services
        // are components of a scene object and therefore come after the reset.
        World::Reset();
        AddServices();
    }
    static void AddServices()
    {
        SceneObject& services = SceneObject::Create("Services");
        services.AddComponent<MarkUpManager>();
        services.AddComponent<ScenarioManager>();
    }

    // Ties a new marker and a new record together: the marker is registered with the manager for
    // lookups by name, and the record holds a pointer to it. The position goes to the transform
    // and to the record, because these are two separate values until UpdateMarkupTransforms copies
    // one to the other.
    template<class Record>
    static std::shared_ptr<Record> Add(const std::string& name, Vector3 position = {})
    {
        auto& marker = SceneObject::Create(name).AddComponent<MarkUp>();
        marker.GetTransform().SetPosition(position);
        MarkUpManager::Instance()->RegisterMarkup(marker);
        auto record = std::make_shared<Record>();
        record->markupID = name;
        record->markUpPos = position;
        record->SetMarkUpVal(&marker);
        // Decided at compile time, because coverList takes covers and the push would not compile
        // for unrelated record types. Cover paths find their candidates by way of this list.
        if constexpr (std::is_same_v<Record, SMk_Cover>)
            ScenarioManager::Instance()->coverList.push_back(record);
        return record;
    }
    // Needs a record with a marker, since MarkUpVal() is dereferenced unchecked.
    static SceneObject& GetObject(const std::shared_ptr<SMk_Base>& record) { return record->MarkUpVal()->GetSceneObject(); }
};

TEST_F(RecordTest, MarkersMayStartInactive)
{
    const auto cover = Add<SMk_Cover>("Cover");
    const auto dressing = Add<SMk_Dressing>("Barrel");
    // The element type is spelled out because the two records differ in type and a bare braced
    // list could not be deduced.
    for (const std::shared_ptr<SMk_Base>& record : std::initializer_list<std::shared_ptr<SMk_Base>>{cover, dressing}) {
        record->PrepFromLoad();
        EXPECT_TRUE(GetObject(record).IsActive());
        // The second PrepFromLoad on the same record has to switch off what the first one left on,
        // so loading may be repeated.
        record->startActive = false;
        record->PrepFromLoad();
        EXPECT_FALSE(GetObject(record).IsActive());
    }
    SMk_Cover().PrepFromLoad(); // Without a marker.

    // From here the flow is reversed: the transform is changed and the record follows. The record
    // keeps its rotation as angles in degrees, so 90 about y is read back as 90.
    GetObject(cover).GetTransform().SetPosition({1, 2, 3});
    GetObject(cover).GetTransform().SetRotation(Quaternion::Euler(0, 90, 0));
    cover->UpdateMarkupTransforms();
    EXPECT_EQ(cover->markUpPos, (Vector3{1, 2, 3}));
    EXPECT_NEAR(cover->markupRot.y, 90, 0.01f);
}

TEST_F(RecordTest, CoversFaceTheEnemyUnlessTheySayOtherwise)
{
    using Flags = SMk_Cover::CoverBehaviourFlags;
    SMk_Cover cover;
    // VagueStopPos without Initialised does not count: after PrepFromLoad the cover still blends
    // to its facing, whereas the same flag together with Initialised prevents that further down.
    cover.coverBehaviourFlags = Flags::VagueStopPos;
    cover.PrepFromLoad();
    EXPECT_TRUE(cover.FaceTargetDirection() && cover.BlendToFacing() && !cover.BlendToCover());

    cover.coverBehaviourFlags = Flags::Initialised | Flags::FaceNodeDir;
    cover.PrepFromLoad();
    EXPECT_TRUE(!cover.FaceTargetDirection() && cover.BlendToFacing() && cover.BlendToCover());

    // No PrepFromLoad this time, as the answers are worked out from the present fields. With the
    // flags left as they are, changing the type to Melee is enough to turn the answer round.
    cover.coverBehaviourFlags = Flags::Initialised | Flags::VagueStopPos;
    EXPECT_FALSE(cover.BlendToFacing());
    cover.coverType = SMk_Cover::SMk_CoverType::Melee;
    EXPECT_TRUE(cover.FaceTargetDirection() && cover.BlendToFacing() && cover.BlendToCover());
}

TEST_F(RecordTest, CoverPathLeadsOnByNames)
{
    // Without a wildcard the path's own name is looked for. A1 and BA contain A and are one
    // character longer, so they belong to path A; A12 and BA1 are two longer and do not. With the
    // wildcard Step, a length of 2 lets in Step1 but not Step123, and 0 lets in both.
    for (const char* name : {"A1", "BA", "A12", "BA1", "Step1", "Step123"})
        Add<SMk_Cover>(name);
    const struct {
        const char *name, *wildcard;
        int length;
        std::set<std::string> next;
    } cases[] = {{"A", "", -1, {"A1", "BA"}},
                 {"Cov", "Step", 2, {"Step1"}},
                 {"Cov", "Step", 0, {"Step1", "Step123"}},
                 {"Step1", "Step", 0, {"Step123"}},
                 {"Z", "", -1, {}}};
    for (const auto& [name, wildcard, length, next] : cases) {
        SCOPED_TRACE(std::string(name) + " " + wildcard);
        // Made by hand instead of with Add, which would put the path into coverList among the
        // candidates of this case and the later ones.
        const auto path = std::make_shared<SMk_Cover>();
        path->markupID = name;
        path->nextCoverWildcard = wildcard;
        path->nextCoverWildcardLength = length;
        path->coverType = SMk_Cover::SMk_CoverType::CoverPath;
        auto& marker = SceneObject::Create(name).AddComponent<MarkUp>();
        path->SetMarkUpVal(&marker);
        // Runs when the covers exist and the name, wildcard and type are set, and before the first
        // cover is asked for.
        path->PostScenarioSetup();
        std::set<std::string> found;
        // A call gives one cover and the choice may differ between calls, so many calls are
        // gathered in a set. A null result adds nothing, which leaves the set empty for path Z.
        for (int i = 0; i < 50; ++i)
            if (const auto cover = path->GetNextPathCover())
                found.insert(cover->markupID);
        // The path named Step1 shares its name with a cover that also fits its wildcard. That name
        // is taken out, so the case does not depend on whether it turned up.
        found.erase(name);
        EXPECT_EQ(found, next);
    }
}

TEST_F(RecordTest, CoverPathPrefersFreeCovers)
{
    const auto path = Add<SMk_Cover>("A"), first = Add<SMk_Cover>("A1"), second = Add<SMk_Cover>("A2");
    path->coverType = SMk_Cover::SMk_CoverType::CoverPath;
    path->PostScenarioSetup();
    auto& guard = SceneObject::Create("Guard").AddComponent<MarkUpOwner>();
    // A claimed marker counts as occupied. The path then has to give A2 ten times running, as a
    // single call might hit it by chance.
    guard.ClaimMarkup(*first->MarkUpVal());
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(path->GetNextPathCover(), second);
    // Being inactive weighs more than being claimed: the occupied A1 is taken once A2 is off, but
    // an inactive cover is not taken even when nothing else is left.
    GetObject(second).SetActive(false);
    EXPECT_EQ(path->GetNextPathCover(), first) << "better than none";
    GetObject(first).SetActive(false);
    EXPECT_EQ(path->GetNextPathCover(), nullptr);
}

TEST_F(RecordTest, FiguresStopAtSomeWaypoints)
{
    const auto waypoint = Add<SMk_Waypoint>("Waypoint");
    // The place of a character is the number of the type: 1 to 3, 5 to 7, 12, 14 and 15 stop a
    // figure. Renumbering the enum would shift the pattern and fail here.
    std::string stops;
    for (int type = 0; type <= 16; ++type) {
        waypoint->navigateType = static_cast<SMk_Waypoint::SMk_WayPointType>(type);
        stops += waypoint->StopAtNode() ? 'X' : '-';
    }
    EXPECT_EQ(stops, "-XXX-XXX----X-XX-");
    waypoint->navigateType = SMk_Waypoint::SMk_WayPointType::PauseConditional;
    Messager& messager = Messager::Get(GetObject(waypoint));
    EXPECT_TRUE(waypoint->StopAtNode());
    // StopAtNode reads the condition from the Messager at the time of the call, so a figure that
    // waits is let go without any change to the waypoint.
    messager.messagerConditionMet = true;
    EXPECT_FALSE(waypoint->StopAtNode());

    // The negative values are not treated alike: -1 is handed on as it is, while -1.2 gives 2.
    for (const auto& [stored, radius] : {std::pair(-1.f, -1.f), std::pair(-1.2f, 2.f), std::pair(3.f, 3.f)}) {
        waypoint->radius = stored;
        EXPECT_EQ(waypoint->GetRadius(), radius);
    }
}

TEST_F(RecordTest, WaypointTurnsTowardsATarget)
{
    const auto waypoint = Add<SMk_Waypoint>("Waypoint", {1, 5, 1});
    // Without FaceTargetDir the call must leave the rotation alone.
    waypoint->UpdateTargetFacing({9, 0, 1});
    EXPECT_EQ(waypoint->markupRot.y, 0);
    waypoint->behaviourFlags = SMk_Waypoint::WPBehaviourFlags::FaceTargetDir;
    // Height is ignored: from (1, 5, 1) to (9, 0, 1) the level direction is +x, which is 90
    // degrees about y with no tilt. The second target leaves no level direction, so the 90 degrees
    // of the first must remain; the order of the two matters.
    for (const Vector3 target : {Vector3{9, 0, 1}, Vector3{1, 0, 1}}) { // The second one is right below.
        waypoint->UpdateTargetFacing(target);
        EXPECT_LT(Distance(waypoint->markupRot, {0, 90, 0}), 0.01f);
        EXPECT_LT(AngleBetween(GetObject(waypoint).GetTransform().GetRotation(), Quaternion::Euler(0, 90, 0)), 0.1f);
    }
}

TEST_F(RecordTest, MessageConnectsMarkersByName)
{
    const auto guard = Add<SMk_Empty>("Guard"), lamp = Add<SMk_Empty>("Lamp");
    // A name without a marker comes first and must neither fail nor hinder the next message. Both
    // records are gone before DEATH is sent, so the connection has to live on outside of them.
    for (const char* name : {"Nobody", "Lamp"}) {
        SMk_Message message;
        message.fromMarkupName = "Guard";
        message.toMarkupName = name;
        message.messageParams = "ON:DEATH->LEVEL_SLEEP";
        message.PrepFromLoad();
    }
    // The event is sent on the marker named in fromMarkupName, and the action after the arrow
    // takes effect on the one in toMarkupName.
    Messager::Get(GetObject(guard)).MessageSend("DEATH");
    EXPECT_FALSE(GetObject(lamp).IsActive());
    EXPECT_TRUE(GetObject(guard).IsActive());
}

TEST_F(RecordTest, DressingIsPlacedAtItsMarker)
{
    // The source is switched off, its child too, to show that the copy is switched on by the
    // record and not by inheriting the state.
    SceneObject& barrel = SceneObject::Create("Barrel");
    barrel.SetActive(false);
    barrel.AddComponent<MeshRenderer>();
    SceneObject& lid = SceneObject::Create("Lid", &barrel.GetTransform());
    lid.SetActive(false);
    lid.AddComponent<TimelineController>();
    ScenarioManager::Instance()->dressingItems["Barrel"] = &barrel;

    const auto dressing = Add<SMk_Dressing>("Here", {1, 0, 2});
    // A scale of 0 is taken as unset: the copy comes out at full size, not shrunk to nothing.
    dressing->scale = 0;
    dressing->isTimeline = true;
    dressing->useLightProbes = false;
    dressing->PrepFromLoad();
    dressing->InstantiateDressingItem();
    EXPECT_TRUE(GetObject(dressing).GetTransform().GetChildren().empty()) << "without a name";
    dressing->prefabReference = "Barrel";
    dressing->InstantiateDressingItem();
    // An ASSERT, because the next line reads the first child.
    ASSERT_EQ(GetObject(dressing).GetTransform().GetChildren().size(), 1);
    const SceneObject& copy = GetObject(dressing).GetTransform().GetChildren()[0]->GetSceneObject();
    EXPECT_TRUE(copy.IsActive());
    EXPECT_EQ(copy.GetTransform().GetPosition(), (Vector3{1, 0, 2}));
    EXPECT_EQ(copy.GetTransform().GetLocalScale(), Vector3::one);
    EXPECT_EQ(copy.GetComponent<MeshRenderer>()->lightProbeUsage, Renderer::LightProbeUsage::Off);
    // The record must hold the timeline of its copy. With that of the source, playing one dressing
    // would move the shared original.
    EXPECT_TRUE(dressing->timeline && dressing->timeline != lid.GetComponent<TimelineController>());
}

/// A level with a gate, which stays loaded from one mission to the next.
class InteractTest : public RecordTest
{
protected:
    // Brings the level in along the path a mission takes: the script names the group "yard",
    // SceneAssets.JSON leads from there to scenes/Yard.json, and the scene provided as "Yard"
    // stands in for that file. The names have to agree at both joints.
    InteractTest()
    {
        Scene::Provide("Yard", Bind([] {
                           SceneObject& level = SceneObject::CreateTemplate("Yard");
                           SceneObject& gate = SceneObject::Create("Gate", &level.GetTransform());
                           // The timeline sits below the gate and the interact point below the
                           // timeline, so the record has to search the children for both.
                           auto& timeline = SceneObject::Create("Wings", &gate.GetTransform()).AddComponent<TimelineController>();
                           SceneObject::Create("InteractPoint", &timeline.GetTransform());
                           return std::vector{&level};
                       }));
        Files::ReplaceInCache(package.path / "data/SceneAssets.JSON", R"([{"groupID": "yard", "assetPaths": ["scenes/Yard.json"]}])");
        const auto provider = PackageFileProvider::Create("");
        LevelData::Instance()->LoadData(*provider);
        // The level table has to be read before the session looks up its level.
        WaitFor(*provider->Finalize());
        script->level = "yard";
        GameSessionController::SetNextSession(std::make_shared<GameSession>(MadeUpMission(script)));
        WaitFor(*GameSessionController::ProcessPendingSession(nullptr));
        AddServices(); // The level has taken the place of all other scenes.
    }
    // Runs up to 100 frames of 0.1 seconds, so a wait that does not end fails the test instead of
    // hanging it. ASSERT returns from this function alone, which must be void for that.
    static void WaitFor(const WaitHandle& handle)
    {
        for (int frame = 0; frame < 100 && handle.KeepWaiting(); ++frame)
            World::Frame(0.1f);
        ASSERT_FALSE(handle.KeepWaiting());
    }

    // Members are set up before the constructor's body, which needs the path and the script.
    const TemporaryPackageFolder package;
    const std::shared_ptr<MissionScript> script = std::make_shared<MissionScript>();
};

TEST_F(InteractTest, ObjectOfTheLevelIsSetUpForEachPlay)
{
    SceneObject* gate = LevelObjects::Find("Gate");
    ASSERT_TRUE(gate);
    auto& timeline = *gate->GetComponentInChildren<TimelineController>();
    timeline.endTime = 100;
    timeline.AddRange("Inactive", 10, 20, TimelineRange::EndAction::Pause);
    timeline.AddRange("Open", 50, 60, TimelineRange::EndAction::Pause);
    timeline.AddRange("Shut", 70, 80, TimelineRange::EndAction::Pause);
    // Two rounds on the same gate, so the second also shows that the first left nothing behind. An
    // empty resetRange falls back on "Inactive".
    for (const char* resetRange : {"", "Shut"}) {
        SCOPED_TRACE(resetRange);
        const auto interact = Add<SMk_Interact>("Gate", {4, 0, 2});
        interact->prefabName = "Gate";
        interact->markUpRotY = 90;
        interact->disable = true;
        interact->resetRange = resetRange;
        // A disabled object is switched off, and its timeline goes to 10, the start of "Inactive".
        interact->PrepFromLoad();
        EXPECT_EQ(interact->interactObject, gate) << "not the marker, which has the same name";
        EXPECT_FALSE(gate->IsActive());
        EXPECT_EQ(gate->GetTransform().GetPosition(), (Vector3{4, 0, 2}));
        EXPECT_NEAR(gate->GetTransform().GetRotation().GetEuler().y, 90, 0.01f);
        EXPECT_EQ(interact->GetTimeline(), &timeline);
        EXPECT_EQ(timeline.GetTime(), 10);
        ASSERT_TRUE(interact->InteractPoint());
        EXPECT_EQ(interact->InteractPoint()->GetName(), "InteractPoint");
        EXPECT_FALSE(interact->interactPointPlayer);

        // Moves the timeline off its starting range, so that Reset has something to undo.
        timeline.PlayRange("Open", true);
        interact->Reset();
        LevelObjects::PutBack();
        EXPECT_TRUE(gate->IsActive());
        EXPECT_EQ(gate->GetTransform().GetPosition(), Vector3());
        // The range is read after a frame has passed, not straight after Reset.
        World::Frame(1);
        EXPECT_EQ(timeline.GetActiveRange()->identifier, *resetRange ? resetRange : "Inactive");
        // Removed at once, since the next round makes another marker called Gate.
        World::DestroyImmediate(&GetObject(interact));
    }

    // A record whose object does not exist, and which has no marker either, must get through
    // loading and Reset.
    SMk_Interact missing;
    missing.prefabName = "Nothing";
    missing.PrepFromLoad();
    EXPECT_EQ(missing.GetTimeline(), nullptr);
    missing.Reset();
}

} // namespace
