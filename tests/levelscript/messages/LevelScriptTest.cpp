#include "content/GameAssetManager.h"
#include "content/game/LevelData.h"
#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/messages/DebugMessagerManager.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/Messager.h"
#include "levelscript/messages/MessagerAction_Level.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "tests/levelscript/messages/NotingAction.h"
#include "tests/support/TemporaryFolder.h"
#include "timeline/TimelineController.h"

namespace
{

/// A yard with a gate. It stays loaded from one mission to the next.
class LevelScriptTest : public testing::Test
{
protected:
    LevelScriptTest()
    {
        World::Reset();
        Scene::Provide("Yard", Bind([] {
                           SceneObject& level = SceneObject::CreateTemplate("Yard");
                           SceneObject::Create("Markers", &level.GetTransform());
                           SceneObject::Create("Scenario", &level.GetTransform()).AddComponent<ScenarioManager>();
                           SceneObject::Create("Receiver", &level.GetTransform()).AddComponent<MessagerAction_Level>();
                           SceneObject::Create("Lamp", &level.GetTransform()).SetActive(false);
                           auto& gate = SceneObject::Create("Gate", &level.GetTransform()).AddComponent<TimelineController>();
                           gate.endTime = 100;
                           return std::vector{&level};
                       }));
        Files::ReplaceInCache(package.path / "data/SceneAssets.JSON", R"([{"groupID": "yard", "assetPaths": ["scenes/Yard.json"]}])");
        const auto provider = PackageFileProvider::Create("");
        LevelData::Instance()->LoadData(*provider);
        WaitFor(*provider->Finalize());
        script->level = "yard";
    }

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
    void End()
    {
        Messager::Get(*Find("Receiver")).Clear();
        MessagerAction_Level::ForgetVars();
        LevelObjects::PutBack();
        for (const Ref<SceneObject>& marker : markers)
            World::DestroyImmediate(marker);
        markers.clear();
        WaitFor(*GameSessionController::ReleaseSession(false));
    }

    static SceneObject* Find(std::string_view name) { return LevelObjects::Find(name); }
    template<class Record>
    SceneObject& AddMarker(const std::string& name, const std::shared_ptr<Record>& record)
    {
        SceneObject& marker = SceneObject::Create(name, &Find("Markers")->GetTransform());
        marker.AddComponent<MarkUp>().markupObject = &marker;
        record->markupID = name;
        record->SetMarkUpVal(marker.GetComponent<MarkUp>());
        markers.emplace_back(&marker);
        return marker;
    }
    static void Wait(float seconds)
    {
        for (float time = 0; time < seconds - 0.05f; time += 0.1f)
            World::Frame(0.1f);
    }

    const TemporaryPackageFolder package;
    const std::shared_ptr<MissionScript> script = std::make_shared<MissionScript>();
    std::vector<Ref<SceneObject>> markers;
    const LogCapture log;
};

TEST_F(LevelScriptTest, EachPlayIsLikeTheFirst)
{
    for (int play = 0; play < 3; ++play) {
        Begin();
        // From the second play on, the scenario is built while the level is switched off.
        GameAssetManager::Instance()->ActivateLevelRoots(false);
        SceneObject &receiver = *Find("Receiver"), &gate = *Find("Gate");
        auto& timeline = gate.RequireComponent<TimelineController>();
        if (play == 0) {
            timeline.AddRange("Open", 0, 10, TimelineRange::EndAction::Pause);
            timeline.AddRange("Shut", 20, 30, TimelineRange::EndAction::Pause);
        }
        const auto interact = std::make_shared<SMk_Interact>();
        interact->prefabName = "Gate";
        interact->markUpPos = {1, 2, 3};
        SceneObject& gateMarker = AddMarker("Gate", interact);
        EXPECT_EQ(gate.GetTransform().GetPosition(), Vector3());
        interact->PrepFromLoad();
        EXPECT_EQ(gate.GetTransform().GetPosition(), Vector3(1, 2, 3));
        SceneObject& tent = AddMarker("Tent", std::make_shared<SMk_Dressing>());
        auto& tentTimeline = SceneObject::Create("Canvas", &tent.GetTransform()).AddComponent<TimelineController>();
        tentTimeline.AddRange("Activated", 5, 10, TimelineRange::EndAction::Pause);
        SceneObject& clock = AddMarker("Clock", std::make_shared<SMk_Empty>());
        EXPECT_EQ(Find("Gate"), &gate);
        EXPECT_EQ(Find("Clock"), &clock);

        Messager& start = Messager::Get(receiver);
        start.SetTriggerMessage("ON:STARTUP->LEVEL_AWAKENAMED:Lamp TIMER_INITMSG@:1,5 ON:MSGI@1->LEVEL_SLEEPNAMED:Gate", &receiver);
        start.SetTriggerMessage("ON:STARTUP->TIMELINE:Shut ON:STARTUP->1.5->TIMELINE_STOP ON:STARTUP->3.5->TIMELINE:Open", &gateMarker);
        start.SetTriggerMessage("ON:STARTUP->DRESSING_ACTIVATED|RECEIVER_ONMSG:1|CHAT:Hello", &tent);
        start.SetTriggerMessage("DEST_TIMER_INITMSG@:2,4 DEST_COUNTER_INIT:2", &clock);
        Messager::Get(clock).SetTriggerMessage("ON:MSG@2->SOURCE_COUNTER:-1|GO ON:COUNT@1->NOTE:one ON:EXPIRE->NOTE:two", &tent);
        Messager::Get(tent).SetTriggerMessage("ON:GO->1->NOTE:go", &gateMarker);
        GameAssetManager::Instance()->ActivateLevelRoots(true);

        EXPECT_TRUE(gate.IsActive() && !Find("Lamp")->IsActive());
        start.MessageSend("STARTUP");
        std::string course;
        for (int second = 0; second < 6; ++second) {
            Wait(1);
            course += fmt::format("{}[{:.1f} {:.1f} {} {}] ", NotingAction::Take(), timeline.GetTime(), tentTimeline.GetTime(),
                                  gate.IsActive(), Find("Lamp")->IsActive());
        }
        EXPECT_EQ(course, "[20.9 5.8 true true] [21.5 6.8 true true] Tent:one [21.5 7.8 true true] Gate:go [0.3 8.8 true true] "
                          "Tent:two [1.3 9.8 true true] [1.4 10.0 false true] ");
        End();
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
