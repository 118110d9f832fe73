/*
 * Plays one script three times in a yard that stays loaded, and expects the same course each time.
 * The fixture provides the yard as a scene and enters it in the level data, and Begin starts a
 * session in it. Each play checks that the yard is as it was at first, loads the scenario, starts
 * the round and records six seconds of notes, timeline positions and visibility. Releasing the
 * session then has to undo what the script has done.
 */
#include "content/GameAssetManager.h"
#include "content/game/LevelData.h"
#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/messages/LevelObjects.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "tests/levelscript/messages/NotingAction.h"
#include "tests/support/ScenarioLevel.h"
#include "tests/support/TemporaryFolder.h"
#include "timeline/TimelineController.h"

namespace
{

/// With each keyword.
constexpr std::string_view yardScript = R"({
    "interacts": [{"markupID": "Gate", "prefabName": "Gate", "startRange": "Shut", "markUpPos": {"x": 1}}],
    "dressings": [{"markupID": "Tent"}],
    "emptyMarkUps": [{"markupID": "Clock"}],
    "messages": [
        {"fromMarkupName": "Receiver", "toMarkupName": "Receiver",
         "messageParams": "ON:STARTUP->LEVEL_AWAKENAMED:Lamp TIMER_INITMSG@:1,5 ON:MSGI@1->LEVEL_SLEEPNAMED:Gate"},
        {"fromMarkupName": "Receiver", "toMarkupName": "Gate",
         "messageParams": "ON:STARTUP->1.5->TIMELINE_STOP ON:STARTUP->3.5->TIMELINE:Open"},
        {"fromMarkupName": "Receiver", "toMarkupName": "Tent", "messageParams": "ON:STARTUP->DRESSING_ACTIVATED|RECEIVER_ONMSG:1|CHAT:Hello"},
        {"fromMarkupName": "Receiver", "toMarkupName": "Clock", "messageParams": "DEST_TIMER_INITMSG@:2,4 DEST_COUNTER_INIT:2"},
        {"fromMarkupName": "Clock", "toMarkupName": "Tent",
         "messageParams": "ON:MSG@2->SOURCE_COUNTER:-1|GO ON:COUNT@1->NOTE:one ON:EXPIRE->NOTE:two"},
        {"fromMarkupName": "Tent", "toMarkupName": "Gate", "messageParams": "ON:GO->1->NOTE:go"}
    ]
})";

/// A yard with a gate. It stays loaded from one mission to the next.
class LevelScriptTest : public testing::Test
{
protected:
    // The order matters: the scene and the asset list must be in place before LevelData reads
    // them, and the mission then refers to the group by its name.
    LevelScriptTest()
    {
        World::Reset();
        // Builds the template when the scene is asked for. The lamp starts hidden and the gate
        // shown, and the script turns both round.
        Scene::Provide("Yard", Bind([] {
                           SceneObject& yard = SceneObject::CreateTemplate("Yard");
                           MakeScenarioLevel().GetTransform().GetParent()->SetParent(&yard.GetTransform());
                           SceneObject::Create("Lamp", &yard.GetTransform()).SetActive(false);
                           SceneObject::Create("Gate", &yard.GetTransform()).AddComponent<TimelineController>().endTime = 100;
                           return std::vector{&yard};
                       }));
        // The list is put into the file cache under the path in the package folder, so no such
        // file has to be written.
        Files::ReplaceInCache(package.path / "data/SceneAssets.JSON", R"([{"groupID": "yard", "assetPaths": ["scenes/Yard.json"]}])");
        const auto provider = PackageFileProvider::Create("");
        LevelData::Instance()->LoadData(*provider);
        WaitFor(*provider->Finalize());
        script->level = "yard";
    }

    // Gives up after 100 frames of 0.1 seconds, so that a handle that doesn't finish fails the
    // test and doesn't hang it.
    static void WaitFor(const WaitHandle& handle)
    {
        for (int frame = 0; frame < 100 && handle.KeepWaiting(); ++frame)
            World::Frame(0.1f);
        EXPECT_FALSE(handle.KeepWaiting());
    }
    void Begin() const
    {
        GameSessionController::SetNextSession(std::make_shared<GameSession>(MadeUpMission(script)));
        WaitFor(*GameSessionController::ProcessPendingSession(nullptr));
    }

    const TemporaryPackageFolder package;
    const std::shared_ptr<MissionScript> script = std::make_shared<MissionScript>();
    const LogCapture log;
};

TEST_F(LevelScriptTest, EachPlayIsLikeTheFirst)
{
    for (int play = 0; play < 3; ++play) {
        Begin();
        SceneObject &gate = *LevelObjects::Find("Gate"), &lamp = *LevelObjects::Find("Lamp");
        auto& timeline = gate.RequireComponent<TimelineController>();
        // The gate stays loaded together with its ranges. Adding them in each play would double
        // them.
        if (play == 0) {
            timeline.AddRange("Open", 0, 10, TimelineRange::EndAction::Pause);
            timeline.AddRange("Shut", 20, 30, TimelineRange::EndAction::Pause);
        }
        // The last play moved the gate to x = 1, put it to sleep and woke the lamp. These two
        // checks show that this was undone.
        EXPECT_EQ(gate.GetTransform().GetPosition(), Vector3());
        EXPECT_TRUE(gate.IsActive() && !lamp.IsActive());

        // The level doesn't show meanwhile.
        GameAssetManager::Instance()->ActivateLevelRoots(false);
        ScenarioManager& scenario = *ScenarioManager::Instance();
        scenario.LoadScenario(ScenarioData::Read(yardScript, "yard"), nullptr, play);
        MarkUp& tent = *MarkUpManager::Instance()->FindMarkupByName("Tent");
        // The tent's marker is made by loading the scenario, so its canvas must be added anew in
        // each play, and before the round starts.
        auto& canvas = SceneObject::Create("Canvas", &tent.GetTransform()).AddComponent<TimelineController>();
        canvas.AddRange("Activated", 5, 10, TimelineRange::EndAction::Pause);
        GameAssetManager::Instance()->ActivateLevelRoots(true);
        EXPECT_EQ(gate.GetTransform().GetPosition(), Vector3(1, 0, 0));
        EXPECT_EQ(LevelObjects::Find("Gate"), &gate) << "Its marker has the same name.";
        EXPECT_EQ(LevelObjects::Find("Tent"), &tent.GetSceneObject());

        // Sends the startup message from which the delays and timers of the script run.
        scenario.OnRoundStart(0);
        std::string course;
        // Sixty frames of 0.1 seconds, recorded after every tenth, give six entries of one second
        // each.
        for (int frame = 1; frame <= 60; ++frame) {
            World::Frame(0.1f);
            if (frame % 10 == 0)
                course += fmt::format("{}[{:.1f} {:.1f} {} {}] ", NotingAction::Take(), timeline.GetTime(), canvas.GetTime(),
                                      gate.IsActive(), lamp.IsActive());
        }
        // The gate begins in Shut at 20, is stopped after about 1.5 seconds near 21.6, and starts
        // Open from 0 after about 3.5. The receiver's timer puts it to sleep after 5, which holds
        // it at 1.3. The canvas runs from 5 and pauses at 10. At 2 seconds the clock lowers its
        // counter from 2 to 1, which notes "one", and sends GO, which notes "go" a second later.
        // Its end at 4 seconds notes "two".
        EXPECT_EQ(course, "[20.9 5.8 true true] [21.6 6.8 true true] Tent:one Gate:go [21.6 7.8 true true] [0.2 8.8 true true] "
                          "Tent:two [1.2 9.8 true true] [1.3 10.0 false true] ");
        // Waits until the release is done, since the next play looks at the yard at once.
        WaitFor(*GameSessionController::ReleaseSession(false));
    }
    // The text after the check is put together only on failure. There is at least one line in the
    // log then, so back() is valid.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
