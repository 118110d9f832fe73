/*
 * Plays timelines as films through CutsceneManager and checks what is left once they end, are
 * skipped, replaced or destroyed. The fixture builds a level whose marker "Film" holds the
 * timeline and turns its events into notes. A test starts the film, lets frames pass with Run,
 * interferes, and then reads the manager, the fog, the cameras and the notes. Taking the notes
 * empties them, so each check sees only what came since the last one. The prop test works without
 * the fixture and hangs a cup on an actor's head instead.
 */
#include "levelscript/cutscenes/CutsceneManager.h"

#include "ai/brain/AIBrain.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "levelscript/cutscenes/CutsceneSettings.h"
#include "levelscript/cutscenes/TimelineEventHandlerSniper.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/LevelObjects.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/levelscript/messages/NotingAction.h"
#include "tests/support/ScenarioLevel.h"
#include "tests/timeline/Timelines.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/ik/IKManager.h"
#include "world/player/cameras/CameraCollection.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

using EndAction = TimelineRange::EndAction;

/// A film of ten seconds in which the fog comes nearer, and which its script follows.
class CutsceneTest : public testing::Test
{
protected:
    CutsceneTest()
    {
        // The marker "Film" sends messages to itself: each event of the film on the left of an
        // arrow becomes a note on the right. An active_END, for example, is read back as
        // "Film:range ".
        scenario.LoadScenario(ScenarioData::Read(R"({
            "interacts": [{"markupID": "Film"}],
            "messages": [{"fromMarkupName": "Film", "toMarkupName": "Film", "messageParams":
                "ON:ENDOFCUTSCENE->NOTE:over ON:active_END->NOTE:range ON:late_START->NOTE:late ON:late_END->NOTE:late-over"}]
        })",
                                                 "test"),
                              nullptr, 0);
        scenario.interactList.at(0)->timeline = &timeline;

        // The film is the range "active", ten of the timeline's twenty seconds. "late" lies
        // outside it, so playing "late" means leaving the film.
        AddRange(timeline, "active", 5, 15, EndAction::Continue);
        AddRange(timeline, "late", 18, 19, EndAction::Continue);
        TimelineThread& picture = AddThread(timeline, 5, 15, "Picture");
        auto& values = picture.GetSceneObject().AddComponent<CameraGameCutscene>();
        values.fogColour = Color::white;
        values.playerIKWeight = 0;
        TimelineAnimationProperty fog{.propertyName = "CameraGameCutscene.fogEndDistance"};
        // Keys count from the start of the picture, not of the timeline: 200 at its first moment
        // and 100 ten seconds later, so the fog comes nearer by 10 a second.
        fog.curves.push_back({std::make_shared<AnimationCurve>(AnimationCurve::Linear(0, 200, 10, 100))});
        picture.GetThreadAnimation()->animationProperties.push_back(std::move(fog));
        // Switched on last, when its ranges, its picture and the fog curve are all in place.
        timeline.GetSceneObject().SetActive(true);
    }
    ~CutsceneTest() override { World::Reset(); }

    static void Run(float seconds)
    {
        for (float time = 0; time < seconds; time += 0.1f)
            World::Frame(0.1f);
    }

    // The comma operator empties the world before the level is made. The members below are built
    // in the order of their declaration and live in that world, so this one has to stay first.
    ScenarioManager& scenario = (World::Reset(), MakeScenarioLevel());
    CutsceneManager& films = scenario.GetSceneObject().AddComponent<CutsceneManager>();
    TimelineController& timeline = MakeTimeline(20);
};

// Each way to end the film has to leave the same state behind: the fog of the last moment, full
// weights for aiming and hands, and the notes in the same order, the end of the range before the
// end of the film.
TEST_F(CutsceneTest, HoweverItEndsThePictureIsThatOfItsLastMoment)
{
    timeline.GetSceneObject().AddComponent<CutsceneSettings>();
    for (const auto end : std::initializer_list<void (*)(CutsceneManager&)>{
             [](CutsceneManager&) { Run(8); },
             [](CutsceneManager& films) { films.SkipClicked(); },
             [](CutsceneManager& films) { films.ForceCutsceneSkip(); },
         }) {
        ASSERT_TRUE(films.PlayCutscene(timeline));
        Run(3);
        EXPECT_TRUE(CutsceneManager::IsPlaying());
        EXPECT_NEAR(films.cutsceneProgressNorm, 0.3f, 0.03f);
        // 200 less 3 seconds at 10 a second. The tolerance of 3 allows for about three frames.
        EXPECT_NEAR(*RenderSettings::fogEnd, 170, 3);
        EXPECT_EQ(NotingAction::Take(), "");
        end(films);
        Run(0.2f);
        EXPECT_FALSE(CutsceneManager::IsPlaying());
        EXPECT_NEAR(*RenderSettings::fogEnd, 100, 1.5f);
        EXPECT_EQ(NotingAction::Take(), "Film:range Film:over ");
        EXPECT_EQ(CameraManager::Instance()->aimWeight, 1);
        EXPECT_EQ(films.cutsceneProgressNorm, 1);
        EXPECT_EQ(IKManager::Instance()->ikBlend, 1) << "His hands are on the weapon again.";
    }
}

// In the first round another timeline vanishes while the film runs on, in the second the vanishing
// timeline is the film itself. The second round starts while the film of the first is still
// playing and so replaces it.
TEST_F(CutsceneTest, OnlyItsOwnTimelineEndsItByVanishing)
{
    for (const bool isFilm : {false, true}) {
        TimelineController& vanishing = MakeTimeline(20);
        AddRange(vanishing, "active", 1, 2, EndAction::Continue);
        auto& handler = SceneObject::Create("Handler").AddComponent<TimelineEventHandlerSniper>();
        // The handler above the timeline switches it off when its range "active" ends, which is a
        // second after PlayRange.
        handler.disableOnRangeEnd = true;
        handler.disableOnRangeEndList = {"active"};
        vanishing.GetTransform().SetParent(&handler.GetTransform());
        vanishing.GetSceneObject().SetActive(true);
        Run(0.1f);
        ASSERT_TRUE(films.PlayCutscene(isFilm ? vanishing : timeline));
        vanishing.PlayRange("active");
        Run(2);
        EXPECT_FALSE(vanishing.GetSceneObject().IsActive());
        EXPECT_EQ(CutsceneManager::IsPlaying(), !isFilm);
    }
}

// The distance is measured from the end of the film: 10 - 2 gives 8. The second skip would lead to
// 9, but at 8.5 less than the demanded second is left to jump over, so the film stays where it is.
TEST_F(CutsceneTest, ASkipLeavesWhatIsToBeSeen)
{
    films.skipCutsceneToThisFarFromEnd = 2;
    films.PlayCutscene(timeline);
    Run(1);
    films.SkipClicked();
    // No frame passes in between, so the jump has to happen within SkipClicked.
    EXPECT_NEAR(films.GetActivePlayTime(), 8, 0.01f);
    Run(0.5f);
    films.skipCutsceneToThisFarFromEnd = 1;
    films.SkipClicked();
    EXPECT_NEAR(films.GetActivePlayTime(), 8.5f, 0.11f) << "Less than a second is left until there.";
}

TEST_F(CutsceneTest, ThePlayerGetsTheControlBackWithoutTheTimeline)
{
    // Destroying has to come last, as the fixture's reference to the timeline can't be used
    // afterwards.
    for (const auto end : std::initializer_list<void (*)(TimelineController&)>{
             [](TimelineController& timeline) { timeline.GetSceneObject().SetActive(false); },
             [](TimelineController& timeline) { timeline.PlayRange("late"); },
             [](TimelineController& timeline) { World::Destroy(&timeline.GetSceneObject()); },
         }) {
        // The first way leaves the timeline switched off, so each round switches it on again.
        timeline.GetSceneObject().SetActive(true);
        ASSERT_TRUE(films.PlayCutscene(timeline));
        Run(1);
        EXPECT_TRUE(CutsceneManager::IsPlaying());
        end(timeline);
        Run(0.2f);
        EXPECT_FALSE(CutsceneManager::IsPlaying());
    }
    EXPECT_FALSE(films.PlayCutscene(MakeTimeline(5))) << "It has no such range.";
}

TEST_F(CutsceneTest, AnotherFilmTakesItsPlace)
{
    auto& other = MakeTimeline(40);
    // The name is spelled with a capital here and without one in the fixture; the film is found
    // either way. It lasts 20 seconds, so 10 of them are a progress of 0.5.
    AddRange(other, "Active", 20, 40, EndAction::Continue);
    SceneObject& eye = SceneObject::Create("Eye", &other.GetTransform());
    eye.GetTransform().SetPosition({1, 2, 3});
    eye.AddComponent<CameraGameCutscene>().fov = 33;
    other.GetSceneObject().SetActive(true);
    auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    // The film moves the camera registered under this name, and gives it back at the end.
    CameraManager::Instance()->RegisterCamera(CameraManager::cameraMainGame, &camera);

    films.PlayCutscene(timeline);
    Run(5);
    // The first film is only halfway through its ten seconds when the second one starts.
    films.ActivateCutscene(other, "Eye", {.allowPlayerControl = false});
    Run(10);
    EXPECT_NEAR(films.cutsceneProgressNorm, 0.5f, 0.02f);
    EXPECT_FALSE(films.allowPlayerControl);
    EXPECT_EQ(camera.GetTransform().GetPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(camera.fieldOfView, 33);
    Run(10.5f);
    EXPECT_FALSE(CutsceneManager::IsPlaying());
    // Back at the origin, where it stood before the film took it to the eye.
    EXPECT_EQ(camera.GetTransform().GetPosition(), Vector3());
}

// Playing "late" ends the film first and then reports the start of the range, hence the order of
// the two notes. The range lasts a second: after 0.6 the timeline is still there, after 1.3 its
// end has been noted and the handler has switched it off.
TEST_F(CutsceneTest, TheTimelineTellsOfItsRanges)
{
    auto& handler = SceneObject::Create("Handler").AddComponent<TimelineEventHandlerSniper>();
    handler.messageOnRangeEnd = true;
    handler.messageOnRangeStartList = handler.disableOnRangeEndList = {"late"};
    timeline.GetTransform().SetParent(&handler.GetTransform());
    timeline.GetSceneObject().AddComponent<CutsceneSettings>(); // Listens until the handler does.
    Run(0.1f);
    TimelineController& nested = MakeTimeline(20);
    AddRange(nested, "own", 0, 19, EndAction::Continue);
    // The nested timeline shares the listeners of the outer one. Its range of 19 seconds outlasts
    // both plays, about 2.6 seconds together, and must add no notes.
    nested.CopyDelegates(timeline);
    nested.GetSceneObject().SetActive(true);
    nested.PlayRange("own");
    for (int play = 0; play < 2; ++play) {
        ASSERT_TRUE(films.PlayCutscene(timeline));
        timeline.PlayRange("late");
        Run(0.6f);
        EXPECT_EQ(NotingAction::Take(), "Film:over Film:late ");
        EXPECT_TRUE(timeline.GetSceneObject().IsActive());
        Run(0.7f);
        EXPECT_EQ(NotingAction::Take(), "Film:late-over ");
        EXPECT_FALSE(timeline.GetSceneObject().IsActive());
        LevelObjects::PutBack();
        EXPECT_TRUE(timeline.GetSceneObject().IsActive()) << "The next mission shows it, too.";
    }
}

// The cup is a child of the actor's head during the film and would be destroyed along with it, so
// it has to return to the table first. The actor goes once through its spawn point and once
// directly.
TEST(CutscenePropTest, IsBackBeforeItsActorGoes)
{
    const SampleFigures figures;
    ScenarioManager& scenario = MakeScenarioLevel();
    GameAssetManager& assets = *GameAssetManager::Instance();
    assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
    // Every look a guard may have is loaded beforehand, so that the spawn point below can make its
    // brain without waiting for assets.
    for (const std::string& look : EnemyManager::Instance()->AllEnemyAssets("guard", 1, ""))
        SampleFigures::Await(*assets.GetAssetFactory(look, GameAssetManager::assetContextGameSessionAll)->Load());
    scenario.LoadScenario(
        ScenarioData::Read(
            R"({"spawnPoints": [{"markupID": "Camp", "spawnDeckID": "deckSetYard", "spawnCardID": "guard", "spawnType": 1}]})", "test"),
        nullptr, 0);
    TimelineController& timeline = MakeTimeline(20);
    auto& films = scenario.GetSceneObject().AddComponent<CutsceneManager>();
    const auto camp = scenario.spawnList.at(0);
    Transform& table = SceneObject::Create("Table").GetTransform();
    Transform& cup = SceneObject::Create("Cup", &table).GetTransform();
    cup.SetLocalPosition({0, 1, 0});
    auto& settings = timeline.GetSceneObject().AddComponent<CutsceneSettings>();
    settings.propList.push_back({.prop = &cup, .targetSpawnNodeName = "Camp", .targetBoneName = "Head"});
    for (int play = 0; play < 2; ++play) {
        camp->CreateSpawnNode();
        ASSERT_TRUE(camp->GetBrain());
        Helper::GetOrAddComponent<CharController>(camp->GetBrain()->GetSceneObject());
        films.PlayCutscene(timeline);
        // Checked before any frame has passed: PlayCutscene itself moves the prop.
        EXPECT_EQ(cup.GetParent(), camp->GetBrain()->OwnerChar()->GetHead());
        World::Frame(0.1f);
        if (play == 0)
            camp->DestroySpawnNode();
        else
            World::Destroy(&camp->GetBrain()->GetSceneObject());
        World::Frame(0.1f);
        World::Frame(0.1f);
        EXPECT_EQ(cup.GetParent(), &table);
        EXPECT_EQ(cup.GetLocalPosition(), Vector3(0, 1, 0));
    }
}

} // namespace
