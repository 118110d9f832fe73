/*
 * Sends script commands to the mission's markers and reads off what they change in the enemies,
 * the player and the level. Do builds a link from the Gate and fires it; Check runs a table of
 * commands through Do and compares a text for each. Animation commands need MakeReadable first,
 * which gives a figure a controller with known parameters, and then TakeParameters, which lists
 * and clears them. The tests after the tables follow longer courses: a replay's film, a figure
 * reused from the pool, the player's death and slowed time.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/combat/AIAction_BreachReact.h"
#include "ai/hits/AIAction_EnergyShield.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "core/Helper.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/sound/Sound.h"
#include "exhibits/range/Marksman.h"
#include "levelscript/BreachModeManager.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/cutscenes/CutsceneSettings.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
#include "tests/timeline/Timelines.h"
#include "timeline/GameTimeManager.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// What scripts do with the figures of the first mission.
class MissionScriptTest : public MissionTest
{
protected:
    static SceneObject& FindMarker(std::string_view name) { return MarkUpManager::Instance()->FindMarkupByName(name)->GetSceneObject(); }
    static AIBrain* FindBrain(std::string_view point) { return ScenarioManager::Instance()->FindSpawnByMarkupID(point)->GetBrain(); }
    static PlayerController& GetPlayer() { return *PlayerController::GetActivePlayer(); }

    /// As if the script had a link from the Gate with that action.
    void Do(std::string_view target, std::string_view action)
    {
        // A new name with each call, so links left on the Gate by earlier calls don't fire again.
        // The first call with SPAWN_ALERT links ON:TEST1->SPAWN_ALERT, the next one uses TEST2.
        const std::string message = fmt::format("TEST{}", ++messages);
        Messager& gate = Messager::Get(FindMarker("Gate"));
        gate.SetTriggerMessage(fmt::format("ON:{}->{}", message, action), &FindMarker(target));
        gate.MessageSend(message);
    }

    /// Shows what commands set, as the sample's controllers have few of these.
    static void MakeReadable(AIBrain& brain)
    {
        AnimatorStates states;
        // TakeParameters sees just these names and reports them in this order. A command that sets
        // another one goes unnoticed until its name is added here.
        for (const char* name :
             {"spawnType", "leftRight", "coverReload", "strafeMode", "trSpawn", "trSpawnWithWait", "stopDelay", "trReact", "trBreach",
              "trBreachContinue", "trCutscene", "trCutsceneOutro", "trAim", "animTriggerMotionType", "breachType", "trBreachReact"})
            states.parameters[name] = 0;
        // One state without transitions, so no transition uses up a trigger before the test reads
        // it.
        AnimatorLayer& layer = states.layers.emplace_back();
        layer.name = "Body";
        layer.states.emplace_back().name = "Idle";
        auto& controller = World::CreateAsset<AnimatorController>();
        controller.Set(std::move(states));
        brain.OwnerAnim()->SetController(&controller);
    }
    /// The parameters that aren't 0, and forgets them.
    static std::string TakeParameters(AIBrain& brain)
    {
        Animator& animator = *brain.OwnerAnim();
        std::string text;
        // A parameter set to 0 can't be told from one that wasn't set, so neither appears:
        // SPAWN_REACT:3 gives "spawnType=3 trReact=1 " and nothing else.
        for (const auto& [name, value] : animator.GetController()->GetStates()->parameters)
            if (const float now = animator.GetNumber(Animator::HashOf(name)); now != 0) {
                text += fmt::format("{}={} ", name, now);
                // Cleared at once, so the next command's text holds its own changes alone.
                animator.SetNumber(Animator::HashOf(name), 0);
            }
        return text;
    }

    // One row of a table for Check. The state function runs after the command was sent and returns
    // its effect as text.
    struct Command {
        const char* action;
        std::function<std::string()> state; ///< that it changes
        const char* expected;
    };
    /// One after the other.
    void Check(const char* target, const std::vector<Command>& commands)
    {
        // No time passes between command and reading unless a state function calls Run itself. The
        // rows of a table share one target, so each starts from what the rows above have left.
        for (const auto& [action, state, expected] : commands) {
            SCOPED_TRACE(fmt::format("{} at {}", action, target));
            Do(target, action);
            EXPECT_EQ(state(), expected);
        }
        EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
    }
    static std::string GetDistanceToGrille(const AIBrain& brain)
    {
        const auto gate = ScenarioManager::Instance()->GetInteractByName("Gate");
        const Transform& grille = *Helper::FindInChildren<Transform>(gate->interactObject, "Grille");
        // With one decimal, a distance below 0.05 reads as 0.0.
        return fmt::format("{:.1f}", Distance(brain.GetTransform().GetPosition(), grille.GetPosition()));
    }
    static std::string GetParentName(const AIBrain& brain)
    {
        const Transform* above = brain.GetTransform().GetParent();
        return above ? above->GetSceneObject().GetName() : "";
    }

    int messages = 0;
    const LogCapture log;
};

TEST_F(MissionScriptTest, EachCommandToAnEnemyDoesWhatItSays)
{
    ASSERT_TRUE(Play());
    Run(1);
    AIBrain& guard = *FindBrain("Guard");
    guard.RegisterAIAction(std::make_shared<AIAction_BreachReact>());
    MakeReadable(guard);
    Transform& barrel = FindMarker("Barrel").GetTransform();
    // Set up before the film starts further down, where the two cutscene rows expect the guard at
    // the barrel.
    ScenarioManager::Instance()->GetActiveCutscene()->AddComponent<CutsceneSettings>().startPositions.emplace_back(&barrel);

    const auto animation = [&] { return TakeParameters(guard); };
    const auto alert = [&] { return std::string(guard.BrainStatus()->IsAlert() ? "alert" : "passive"); };
    const auto health = [&] { return fmt::format("{}", guard.GetHealth()); };
    const auto missOverride = [&] { return std::to_string(guard.FindAction<AIAction_AimAndFire>()->missOverride); };
    const auto atBarrel = [&] {
        const float distance = Distance(guard.GetTransform().GetPosition(), barrel.GetPosition());
        // Moves him away after measuring, so the next row passes only if its own command brings
        // him back.
        guard.GetTransform().SetPosition({});
        return fmt::format("{:.1f}", distance);
    };
    // The order matters. SPAWN_ALERT follows a command that made him passive, and setMissOverride
    // without a number has to leave the 3 of the row before. The animation rows come before
    // SPAWN_ANIMSET, which replaces the readable controller, as the missing trReact then shows.
    // SPAWN_SPAWNANIM:9 sets none of the listed parameters, while r_corner is turned into
    // spawnType 2 with leftRight 1.
    Check("Guard",
          {
              {"SPAWN_SETALERT:true", alert, "alert"},
              {"SPAWN_SETALERT:false", alert, "passive"},
              {"SPAWN_ALERT", alert, "alert"},
              {"SPAWN_SETHEALTH:7.5", health, "7.5"},
              {"SPAWN_SCALE:2", [&] { return fmt::format("{}", guard.GetTransform().GetLocalScale().y); }, "2"},
              {"SPAWN_RETARGET:Gate", [&] { return guard.FindAction<AIAction_AimAndFire>()->targetName; }, "Gate"},
              {"SPAWN_MOVECOVER:5",
               [&] {
                   // Without a chosen cover the text is empty and the row fails. The 5 of the
                   // command has to lead to the marker Cover 5.
                   const auto& cover = guard.FindAction<AIAction_SeekCover>()->ChosenCoverPoint();
                   return cover ? cover->markupID : "";
               },
               "Cover 5"},
              {"BRAIN:aimandfire,setMissOverride,3", missOverride, "3"},
              {"BRAIN:aimandfire,setMissOverride", missOverride, "3"},
              {"SPAWN_MOVE:1,2,3",
               [&] {
                   // The offset is taken off the Gate's position. With the Gate at (4, 5, 6) he
                   // stands at (3, 3, 3), and adding (1, 2, 3) gives the Gate again.
                   return fmt::format("{:.1f}", Distance(FindMarker("Gate").GetTransform().GetPosition(),
                                                         guard.GetTransform().GetPosition() + Vector3{1, 2, 3}));
               },
               "0.0"},

              {"SPAWN_REACT:3", animation, "spawnType=3 trReact=1 "},
              {"SPAWN_ANIMTRIGGER:trAim", animation, "trAim=1 "},
              {"ANIM:trReact,2", animation, "trReact=1 animTriggerMotionType=2 "},
              {"SPAWN_SPAWNANIM:r_corner", animation, "spawnType=2 leftRight=1 strafeMode=1 trSpawn=1 "},
              {"SPAWN_SPAWNWAIT:5", animation, "spawnType=5 coverReload=1 trSpawnWithWait=1 "},
              {"SPAWN_SPAWNANIMDELAY:ambush,4", animation, "strafeMode=1 trSpawn=1 stopDelay=4 "},
              {"SPAWN_SPAWNANIM:9", animation, ""},
              {"SPAWN_BREACHREGISTER", [] { return std::to_string(BreachModeManager::Instance()->GetNumBreachEnemies()); }, "1"},
              {"SPAWN_BREACHREACT:2", animation, "breachType=2 trBreachReact=1 "},
              {"SPAWN_BREACHBEGIN", animation, "trBreach=1 "},
              {"SPAWN_BREACHENTER:false", animation, "trBreachContinue=1 "},
              {"SPAWN_ANIMSET:Enemy_RIFLE",
               [&] { return std::string(guard.OwnerAnim()->GetController()->GetStates()->parameters.TryGet("trReact") ? "old" : "new"); },
               "new"},

              {"SPAWN_CSPOSITION:Grille", [&] { return GetDistanceToGrille(guard); }, "0.0"},
              {"SPAWN_CSATTACH:Grille", [&] { return GetParentName(guard); }, "Grille"},
          });

    // The next two rows are sent while the film plays. The kill comes last, so the rows before it
    // act on a living guard.
    Do("Film", "CUTSCENE_PLAY");
    Check("Guard", {
                       {"SPAWN_PLAYCUTSCENE:Barrel", atBarrel, "0.0"},
                       {"SPAWN_PLAYCUTSCENENPC:Barrel,1", atBarrel, "0.0"},
                       {"SPAWN_KILL", [&] { return std::string(guard.IsDead() ? "dead" : "alive"); }, "dead"},
                   });
}

TEST_F(MissionScriptTest, EachCommandToThePlayerDoesWhatItSays)
{
    ASSERT_TRUE(Play());
    Run(1);
    AIBrain& player = *GetPlayer().GetAIBrain();
    player.RegisterAIAction(std::make_shared<AIAction_EnergyShield>());
    MakeReadable(player);
    // A marker of the test's own for PLAYER_RETRIGGER, with an ID, a MarkUp in the scene and an
    // entry in the scenario's list. It has to be complete before the table below names it, and its
    // position is the one which that row measures against.
    const auto place = std::make_shared<SMk_Empty>();
    place->markupID = "Place";
    place->SetMarkUpVal(&SceneObject::Create("Place", FindMarker("Barrel").GetTransform().GetParent()).AddComponent<MarkUp>());
    place->MarkUpVal()->GetTransform().SetPosition({1, 4, -17});
    ScenarioManager::Instance()->emptyMarkupList.push_back(place);

    const auto arms = [&] { return TakeParameters(player); };
    const auto shown = [&] { return std::string(player.GetSceneObject().IsActive() ? "shown" : "hidden"); };
    // Centring puts the angle midway between the limits and so makes them visible: 10 and 30 give
    // 20. A single 25 gives 0, as its limits lie evenly to both sides.
    const auto yaw = [&] {
        GetPlayer().CentreYawAngle();
        return fmt::format("{:.0f}", GetPlayer().GetAimAngles().first);
    };
    const auto pitch = [&] {
        GetPlayer().CentrePitchAngle();
        return fmt::format("{:.0f}", GetPlayer().GetAimAngles().second);
    };
    // The two CENTRE commands are read without centring here, since they have to do that
    // themselves: 30 and 50 give 40, 5 and 15 give 10. ANIM leaves the player's parameters as they
    // were, while PLAYER_ANIMTRIGGER sets the same trigger. He is shown again before the last row
    // hooks him to the grille.
    Check("Start",
          {
              {"PLAYER_AIMCLAMP:10,30", yaw, "20"},
              {"PLAYER_LOOKFORWARD:-1", yaw, "0"},
              {"PLAYER_AIMCLAMP:25", yaw, "0"},
              {"PLAYER_AIMCLAMPCENTRE:30,50,-1", [&] { return fmt::format("{:.0f}", GetPlayer().GetAimAngles().first); }, "40"},
              {"PLAYER_AIMCLAMPVCENTRE:5,15", [&] { return fmt::format("{:.0f}", GetPlayer().GetAimAngles().second); }, "10"},
              {"PLAYER_AIMCLAMPV:OFF", pitch, "0"},
              {"PLAYER_AIMCLAMP:RESET", yaw, "0"},
              {"PLAYER_SHIELD:active=false,health=3",
               [&] { return std::string(player.FindAction<AIAction_EnergyShield>()->GetShieldActive() ? "on" : "off"); }, "off"},
              {"PLAYER_USEGADGET:type=memzapper",
               [&] {
                   // The requested weapon is read, not the one in hand, as no time has passed for
                   // a change of weapons.
                   const WeaponController* weapon = GetPlayer().GetWeaponByIndex(GetPlayer().requestedWeapon);
                   return weapon ? weapon->GetBaseID() : "";
               },
               "weaponGadgetMemzapgear"},
              {"ANIM:trReact,2", arms, ""},
              {"PLAYER_ANIMTRIGGER:trReact", arms, "trReact=1 "},
              {"PLAYER_PLAYOUTRO", arms, "trCutsceneOutro=1 "},
              {"PLAYER_RETRIGGER:Place",
               [&] { return arms() + fmt::format("{:.1f}", Distance(player.GetTransform().GetPosition(), {1, 4, -17})); }, "trAim=1 0.0"},
              {"PLAYER_CSPOSITION:Grille", [&] { return GetDistanceToGrille(player); }, "0.0"},
              {"PLAYER_ACTIVE:false", shown, "hidden"},
              {"PLAYER_ACTIVE:true", shown, "shown"},
              {"PLAYER_CSATTACH:Grille",
               [&] {
                   Run(0.1f);
                   return GetParentName(player);
               },
               "Grille"},
          });
}

TEST_F(MissionScriptTest, EachCommandToTheLevelDoesWhatItSays)
{
    ASSERT_TRUE(Play());
    Run(1);
    // Gives back a function, so the brains are counted after the command and not when the table is
    // built. The pointer is captured by value, as the parameter itself is gone by then.
    const auto count = [](const char* point) {
        return [=] { return std::to_string(ScenarioManager::Instance()->FindSpawnByMarkupID(point)->NumberActiveBrains()); };
    };
    // Put to sleep first, so that the waves add nobody to the counts below.
    Check("Waves", {{"SPAWNCONTROLLER_SLEEP", [] { return std::string(FindMarker("Waves").IsActive() ? "awake" : "asleep"); }, "asleep"}});
    Check("Left", {{"SPAWN:NONE,SPAWN", count("Left"), "1"},
                   {"SPAWN_REMOVE",
                    [&] {
                        // The count is taken a moment after the removal, not at once.
                        Run(0.1f);
                        return count("Left")();
                    },
                    "0"}});
    Check("Hidden", {{"SPAWN:SPAWN", count("Hidden"), "0"}});
    Check("Film", {{"CUTSCENE_PLAY", [] { return std::string(CutsceneManager::IsPlaying() ? "plays" : "over"); }, "plays"}});
}

TEST_F(MissionScriptTest, GoesOnAfterTheFilmThatOnlyAReplayHas)
{
    ASSERT_TRUE(Play());
    // Asleep from the start, so that finding the waves awake at the end shows that the round has
    // gone on.
    Do("Waves", "SPAWNCONTROLLER_SLEEP");
    ScenarioManager& scenario = *ScenarioManager::Instance();
    TimelineController& film = MakeTimeline(10);
    // The range ends at 2: after the first second the film still plays, and after two more it is
    // over.
    AddRange(film, "active", 0, 2, TimelineRange::EndAction::Continue);
    film.GetSceneObject().SetName("Film again");
    film.GetTransform().SetParent(FindMarker("Gate").GetTransform().GetParent());
    scenario.GetLoadedScenarioData()->cutsceneContainerReplay = "Film again";
    scenario.isScenarioReplay = true;
    // Play() has already started a round without this film, so it is started again by hand. The
    // film's name, the matching entry in the scenario's data and the replay flag have to be set
    // before.
    scenario.OnRoundStart(1);
    Run(1);
    EXPECT_TRUE(CutsceneManager::IsPlaying());
    EXPECT_FALSE(FindMarker("Waves").IsActive());
    Run(2);
    EXPECT_FALSE(CutsceneManager::IsPlaying());
    EXPECT_TRUE(FindMarker("Waves").IsActive());
}

TEST_F(MissionScriptTest, WhoHasComeBackFromThePoolIsLeftAlone)
{
    ASSERT_TRUE(Play());
    Do("Waves", "SPAWNCONTROLLER_SLEEP");
    Do("Left", "SPAWN:SPAWN");
    Do("Left", "SPAWN_SETHEALTH:50");
    const Ref<AIBrain> figure = FindBrain("Left");
    Do("Left", "SPAWN_REMOVE");
    Run(0.2f);
    // The pool may give out another figure first, so Right spawns up to five times until it gets
    // this one.
    for (int i = 0; i < 5 && FindBrain("Right") != figure; ++i)
        Do("Right", "SPAWN:SPAWN");
    ASSERT_EQ(FindBrain("Right"), figure);
    // Left once had this figure, but it belongs to Right now, so commands to Left must not reach
    // it.
    Do("Left", "SPAWN_KILL");
    Do("Left", "SPAWN_CSATTACH:Grille");
    EXPECT_FALSE(figure->IsDead());
    EXPECT_NE(figure->GetTransform().GetParent()->GetSceneObject().GetName(), "Grille");
}

TEST_F(MissionScriptTest, AScriptThatKillsThePlayerEndsTheMission)
{
    ASSERT_TRUE(Play());
    Do("Start", "SPAWN_SETHEALTH:0");
    EXPECT_TRUE(GetPlayer().IsDead());
    EXPECT_TRUE(AwaitThat([] { return GetMission().missionEnding; }));
}

TEST_F(MissionScriptTest, TheFirstShotSlowsTimeUntilTheGuardHasFallenWhichOpensTheGate)
{
    const auto getTimeScale = [] { return GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoBreachTimeContextID); };
    ASSERT_TRUE(Play());
    Run(1);
    EXPECT_EQ(getTimeScale(), 1);
    const auto gate = ScenarioManager::Instance()->GetInteractByName("Gate");
    const Transform& grille = *Helper::FindInChildren<Transform>(gate->interactObject, "Grille");
    // The shot alone starts the slow motion, and the gate stays shut while the guard stands.
    Press(KeyCode::Mouse0);
    Run(2);
    EXPECT_NEAR(getTimeScale(), 0.2f, 0.01f);
    EXPECT_TRUE(Sound::IsActive("Hud/Breach_Loop"));
    EXPECT_LT(grille.GetLocalPosition().y, 0.1f);

    AIBrain& guard = *FindBrain("Guard");
    const Vector3 chest = guard.OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
    World::FindObject<Marksman>()->Shoot({chest + Vector3{0, 0, -1.5f}, Vector3::forward});
    ASSERT_TRUE(guard.IsDead());
    Run(0.2f);
    EXPECT_EQ(getTimeScale(), 1);
    EXPECT_FALSE(Sound::IsActive("Hud/Breach_Loop"));
    Run(4);
    EXPECT_GT(grille.GetLocalPosition().y, 1);

    // Slows time once more, so that the mission is left in that state. Below 0.9 is enough, as the
    // test needs slowed time here and not its exact rate.
    Do("Start", "SPAWN_BREACHENTER");
    Run(0.5f);
    EXPECT_LT(getTimeScale(), 0.9f);
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch("Button: Quit");
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    EXPECT_EQ(getTimeScale(), 1) << "It ends with the mission.";
    EXPECT_FALSE(Sound::IsActive("Hud/Breach_Loop"));
}

} // namespace
