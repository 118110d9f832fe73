/*
 * Runs level commands through MessagerAction_Level in a loaded mission and compares the state they
 * leave with an expected text. Prepare adds a level with three markers, their covers and managers
 * of its own, and small functions turn covers, camera, HUD, variables and log into strings. The
 * commands share one level and run in the order of the table, so many rows start from what the row
 * before has left. At the end the objectives are counted down until the mission is over.
 */
#include "content/GameAssetManager.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/sound/Sound.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/messages/DebugMessagerManager.h"
#include "levelscript/messages/Messager.h"
#include "levelscript/messages/MessagerAction_Level.h"
#include "missions/scenario/ScenarioManager.h"
#include "sceneio/links/PrefabLink.h"
#include "tests/levelscript/messages/NotingAction.h"
#include "tests/support/MissionTest.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

/// In a mission of the sample, whose level gets some markers.
class LevelCommandsTest : public MissionTest
{
protected:
    // Call it after Play, because it puts its managers in place of those that the loaded level has
    // bound.
    void Prepare()
    {
        SceneObject& level = SceneObject::Create("Level");
        scenario = &level.AddComponent<ScenarioManager>();
        markers = &level.AddComponent<MarkUpManager>();
        receiver = &level.AddComponent<MessagerAction_Level>();
        ScenarioManager::BindInstance(level); // In place of the level's own.
        MarkUpManager::BindInstance(level);
        for (const char* name : {"Wall1", "Wall2", "Crate"}) {
            auto& marker = SceneObject::Create(name, &level.GetTransform()).AddComponent<MarkUp>();
            // The guard is a separate object from its marker, so the camera rows can show which of
            // the two a command aims at: SETCAMTARGET takes the guard, FOCUSON the marker.
            marker.markupObject = &SceneObject::Create(fmt::format("Guard at {}", name));
            markers->RegisterMarkup(marker);
            const auto cover = std::make_shared<SMk_Cover>();
            cover->markupID = name;
            cover->SetMarkUpVal(&marker);
            // The cover commands work on this list, and the camera commands look for the
            // registered markers.
            scenario->coverList.push_back(cover);
        }
    }

    // Lists the active covers in the order in which they were made. Each name is followed by a
    // space, so further words can be appended directly.
    std::string GetCovers() const
    {
        std::string active;
        for (const auto& cover : scenario->coverList)
            if (cover->MarkUpVal()->GetSceneObject().IsActiveSelf())
                active += cover->markupID + " ";
        return active;
    }
    // Writes the target and all the blend values that the rows compare, in the order of the format
    // string. A value left over from an earlier command shows up as well.
    static std::string GetFocus()
    {
        const SceneObject* target = CameraManager::Instance()->GetCameraFocusTarget();
        const AimBlend& blend = CameraManager::Instance()->GetCameraFocusTargetBlendInfo();
        return fmt::format("{} for {}, {} {} {}, {} {} {} {} {}, {}{} {}", target ? target->GetName() : "nothing", blend.forceAimTimer,
                           blend.aimBlendInTime, blend.aimBlendOutTime, blend.aimReturn, blend.opticalZoom, blend.opticalZoomBlendInTime,
                           blend.opticalZoomBlendOutTime, blend.opticalZoomReturn, blend.opticalZoomReturnToZero, blend.canReload,
                           blend.canFire, blend.catchBeforeFinish);
    }

    Ref<ScenarioManager> scenario;
    Ref<MarkUpManager> markers;
    Ref<MessagerAction_Level> receiver;
    const LogCapture log;
};

TEST_F(LevelCommandsTest, EachDoesWhatItSays)
{
    ASSERT_TRUE(Play());
    Prepare();
    const auto covers = [&] { return GetCovers(); };
    // Also tells whether the search for new cover was put off, which sets FINDNEWCOVER apart from
    // ENABLEFIRSTCOVER.
    const auto delay = [&] { return GetCovers() + (markers->delayReassess ? "later" : "at once"); };
    const auto hud = [] { return std::string(PauseManager::Instance()->hudIsHidden ? "hidden" : "shown"); };
    const auto variable = [] { return MessagerAction_Level::GetVar("door"); };
    SceneObject& shed = SceneObject::Create("Shed", GameAssetManager::Instance()->LevelScene()->GetRoots().front());
    auto& link = shed.AddComponent<PrefabLink>();
    // The template is set after the link was added, so no copy can have been made by then.
    // AWAKENAMED has to make it.
    link.prefabLink = &SceneObject::Create("Template that has come later");
    const auto seeShed = [&] {
        return std::string(!shed.IsActiveSelf() ? "hidden" : link.PrefabInstance() ? "shown with its copy" : "empty");
    };
    // Rows depend on their order. "Wall" matches both walls as a part of their names, so just the
    // crate stays, then "2" adds Wall2, and an empty name matches all three. An unknown camera
    // target leaves the former one and its values in place. SETCAMTARGETPARAM takes a colon or an
    // equals sign and passes over unknown or incomplete entries. FOCUSON with a time of 0 gets
    // 0.01. The last two rows merely show that their commands run and leave the variable alone.
    const struct {
        const char* command;
        const char* parameters;
        std::function<std::string()> state;
        const char* expected;
    } cases[] = {
        {"DISABLECOVER", "Wall", covers, "Crate "},
        {"ENABLECOVER", "2", covers, "Wall2 Crate "},
        {"ENABLEONLYCOVER", "Wall1", covers, "Wall1 "},
        {"ENABLEFIRSTCOVER", "Wall", delay, "Wall1 Wall2 at once"},
        {"FINDNEWCOVER", "none", delay, "later"},
        {"ENABLEFIRSTCOVER", "", delay, "Wall1 Wall2 Crate at once"},

        {"SLEEPNAMED", "Shed", seeShed, "hidden"},
        {"AWAKENAMED", "Shed", seeShed, "shown with its copy"},

        {"SETCAMTARGET", "Crate,1,2,true,3,4,5,false,true,CANFIRE;CANRELOAD,false,9", &GetFocus,
         "Guard at Crate for 0, 1 2 true, 3 4 5 true true, truetrue false"},
        {"SETCAMTARGET", "Nobody,7", &GetFocus, "Guard at Crate for 0, 1 2 true, 3 4 5 true true, truetrue false"},
        {"SETCAMTARGET", "NONEPARAMS,7,x,true", &GetFocus, "nothing for 0, 7 0 false, 0 0 0 false false, falsefalse true"},
        {"SETCAMTARGETPARAM", "blendIn:1,blendOut=2,zoom:3,zoomIn:4,zoomOut:5,zoomReturn:true,aimReturn:true,none:1,zoom,targetName:Wall1",
         &GetFocus, "Guard at Wall1 for 0, 1 2 true, 3 4 5 true false, falsefalse true"},
        {"FOCUSON", "Wall2,0", &GetFocus, "Wall2 for 0.01, 2 2 false, 0 0 0 false false, falsefalse true"},
        {"CLRCAMTARGET", "", &GetFocus, "nothing for 0, 0 0 false, 0 0 0 false false, falsefalse true"},

        {"HUDSHOW", "FALSE", hud, "hidden"},
        {"HUDSHOW", "true", hud, "shown"},
        {"LEVELAUDIO", "Hud/Select", [] { return std::string(Sound::IsActive("Hud/Select") ? "plays" : "silent"); }, "plays"},
        {"SETCRITERIA", "opened", [] { return std::to_string(GetMission().objectives.GetCriteriaParameterValue("opened")); }, "1"},
        {"SETVAR", "door,open", variable, "open"},
        {"PRINTVAR", "door", [&] { return std::string(log.Has("Value of 'door' is open") ? "printed" : "missing"); }, "printed"},
        {"SENDMESSAGE", "OPEN", [] { return NotingAction::Take(); }, "Level:OPEN "},
        {"SETGLOBALALERT", "PASSIVE", variable, "open"},
        {"CLEANUPDEAD", "", variable, "open"},
    };
    // A command without a trigger names the message it waits for, so these two note the arrival of
    // OPEN and OBJECTIVESMET at the level.
    Messager::Get(receiver->GetSceneObject()).SetTriggerMessage("NOTE:OPEN NOTE:OBJECTIVESMET", nullptr);
    for (const auto& [command, parameters, state, expected] : cases) {
        SCOPED_TRACE(fmt::format("{}:{}", command, parameters));
        // The row with "x" for a number throws. Its state is compared all the same: the 7 before
        // the mistake has been taken, the "true" after it has not.
        try {
            receiver->DoAction(command, parameters, receiver->GetSceneObject());
        } catch (const std::invalid_argument& mistake) {
            EXPECT_STREQ(mistake.what(), "\"x\" is no number.");
        }
        EXPECT_EQ(state(), expected);
    }

    // The last cover command left delayReassess at false, so finding it true proves that Reset has
    // set it.
    markers->Reset();
    EXPECT_TRUE(markers->delayReassess) << "The next scenario begins as this one did.";

    // With two objectives to go, the failed one and the request to complete the level don't end
    // the mission yet. The kill shot does.
    receiver->objectiveCount = 2;
    receiver->DoAction("DIRECTMESSAGE", "OBJECTIVEFAILED", receiver->GetSceneObject());
    receiver->DoAction("MSGLEVELCOMPLETE", "", receiver->GetSceneObject());
    EXPECT_FALSE(GetMission().missionEnding);
    receiver->DoAction("DIRECTMESSAGE", "KILLSHOT_OBJECTIVECOMPLETE", receiver->GetSceneObject());
    EXPECT_TRUE(GetMission().missionEnding);
    // Take returns what was noted since it was last called, so OBJECTIVESMET was sent once over
    // all three commands.
    EXPECT_EQ(NotingAction::Take(), "Level:OBJECTIVESMET ");
    EXPECT_TRUE(Messager::Get(receiver->GetSceneObject()).messagerConditionMet);
    EXPECT_EQ(DebugMessagerManager::Instance()->GetMessages().back().results, "[MISSION] Kill Shot Made MISSION COMPLETE");
    // The first 16 characters are the verdict. What follows it is not compared.
    EXPECT_EQ(LeaveResult().substr(0, 16), "Mission complete");
}

} // namespace
