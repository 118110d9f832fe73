/*
 * Plays the first mission again and again through a simulated player, while the game, the server
 * or both end, fail or slow down at chosen moments. In each frame Act asks FindPlace where he is
 * and does the one thing that brings him on, then World::Frame moves the game. GoThrough takes a
 * list of moments: PlayUntil brings him to the place, the event happens, and he must still reach
 * the menu, or the yard if it happened in the menu. What he was told of cash and wins stays in the
 * fixture over the restarts, so that Remember notices a loss.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/MessageBox.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/MissionCriteria.h"
#include "flow/sessions/PauseManager.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_LevelUp.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "missions/data/MissionManager.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "program/MissionStart.h"
#include "tests/support/MissionTest.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"

namespace
{

/// Where somebody is who plays the first mission again and again, in the order in which he comes there.
enum class Place { Boot, Menu, WayToLevel, Film, Yard, LastShot, Result, WayToMenu };

/// Somebody who goes on whatever happens, and remembers what he was told.
class SuddenEndsTest : public MissionTest
{
public:
    using MissionTest::SetFaults;

    SuddenEndsTest() { GiveEnergy(); }
    // The size is static and would otherwise reach the next test if this one stopped within
    // Resize.
    ~SuddenEndsTest() override { std::tie(Screen::width, Screen::height) = std::pair(1280, 720); }

    // Several answers can hold at once, so the order decides: a result that shows goes before
    // everything but the boot, and a mission whose end is requested counts as the last shot even
    // if a transition is already active.
    static Place FindPlace()
    {
        if (!MenuController::ValidInstance(false) || !MenuController::MenuRunning())
            return Place::Boot;
        const MenuModes mode = MenuController::GetMode();
        const MissionInstance* mission = MissionManager::Current();
        if (ModalDialog_MissionComplete::IsShowing())
            return Place::Result;
        if (mode == MenuModes::inGame && mission && mission->MissionEndRequested())
            return Place::LastShot;
        // The mode tells the direction of a transition: map or armory means back to the menu,
        // anything else towards the level.
        if (MenuController::GenericTransitionActive())
            return mode == MenuModes::map || mode == MenuModes::armory ? Place::WayToMenu : Place::WayToLevel;
        if (mode != MenuModes::inGame)
            return Place::Menu;
        if (!mission || !mission->missionStarted)
            return Place::WayToLevel;
        return CutsceneManager::IsPlaying() ? Place::Film : PlayerController::finalKillShotActive ? Place::LastShot : Place::Yard;
    }

    /// What he does in this frame.
    void Act()
    {
        const Place place = FindPlace();
        // Coming to another place sets this to exactly 0, by which the result below knows its
        // first frame.
        secondsThere = place == lastPlace ? secondsThere + Time::unscaledDelta : 0;
        lastPlace = place;
        // One deed a frame. Message boxes and pauses go first, wherever he is, so a pause that a
        // moment brings about ends with the next Act.
        if (MessageBox::GetTop()) {
            MessageBox::Answer(0);
        } else if (PauseManager::GamePaused()) {
            PauseManager::PauseGame(false, false);
        } else if (place == Place::Menu) {
            Remember();
            // He plays only after half a second in the menu. Moments there have to lie below 0.5,
            // as the faults for StartMission do at 0.3, so that they are set before the request
            // goes out.
            if (MenuController::GetMode() != MenuModes::map)
                MenuController::TransitionToHome();
            else if (secondsThere > 0.5f)
                PlayMission("RegionMDE", "mdeRifle", "1");
        } else if (place == Place::Film && secondsThere > 2) {
            // Two seconds of film leave room for the moments at 0.5 and 1.
            CutsceneManager::Instance()->SkipClicked();
        } else if (place == Place::Yard) {
            Shoot();
        } else if (place == Place::Result) {
            // Kept because Remember overwrites toldWins. On the first frame of a result the wins
            // must have grown by one after a success that wasn't declined, and not at all
            // otherwise: 3 becomes 4, or stays 3.
            const int winsBefore = toldWins;
            Remember();
            if (secondsThere == 0)
                EXPECT_EQ(toldWins, winsBefore + (GetMission().missionSuccess && !GetMission().isDeclined ? 1 : 0))
                    << "The result tells something else.";
            // Level-up and rewards are dismissed before the result. That one stays for 2.5
            // seconds, so that moments at 1 second still find it.
            if (auto* level = World::FindObject<ModalDialog_LevelUp>())
                level->DoAndroidBackButton();
            else if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
                rewards->ForceNextCard();
            else if (auto* result = World::FindObject<ModalDialog_MissionComplete>(); result && secondsThere > 2.5f)
                result->DoAndroidBackButton();
        }
    }
    /// An enemy comes before his aim.
    static void Shoot()
    {
        PlayerController* player = PlayerController::GetActivePlayer();
        const std::optional<Ray> aim = player && player->GetWeapon() ? player->GetAimRay() : std::nullopt;
        if (!aim)
            return;
        // Done in every frame, so that the enemies' hits don't add up while he waits for a moment.
        player->GetAIBrain()->ResetHealth();
        for (AIBrain* brain : AIBrainManager::Instance()->BrainList()) {
            if (!brain->GetSceneObject().IsActive() || brain->IsDead() || !brain->IsEnemy(true, false))
                continue;
            Transform& figure = brain->GetTransform();
            const Vector3 chest = brain->OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
            // Moves the whole figure by what its chest lacks to the point 8 units along the aim.
            // With the figure at (0, 0, 0), the chest at (0, 1.4, 0) and the point at (3, 2, 8),
            // it goes to (3, 0.6, 8), and the chest is on the line.
            figure.SetPosition(figure.GetPosition() + aim->GetPoint(8) - chest);
            break;
        }
        MissionInstance& mission = GetMission();
        // Asking for exactly 1 keeps this from being added in every frame: once the count has
        // moved on, the condition no longer holds.
        if (mission.objectives.GetCriteriaParameterValue("enemyKills") == 1) // The others would only come with time.
            mission.objectives.AddToCriteria(
                std::array{MissionCriteria::Entry{.state = MissionCriteria::criteriaState_enemyKills, .amount = 3}});
        // Alternates with the frame number, so the button isn't held but changes in each frame.
        Input::Send(KeyChange{KeyCode::Mouse0, Time::frameCount % 2 == 0});
    }
    /// What he sees of what he owns. Nothing that he has seen may go again.
    void Remember()
    {
        // There may be no entry for the stage yet, which counts as no wins.
        const MetaUserStageData* results = MissionManager::MissionUserStageData("mdeRifle", "1");
        const std::int64_t cash = ProfileManager::Instance()->Cash();
        const int wins = results ? results->wins : 0;
        EXPECT_GE(cash, toldCash);
        EXPECT_GE(wins, toldWins);
        toldCash = cash;
        toldWins = wins;
    }
    struct Moment {
        const char* what;
        Place place;
        float seconds; ///< that he has been there
        // A plain function pointer, so the lambdas in the lists can't capture anything and get the
        // test as their argument.
        void (*happen)(SuddenEndsTest& test);
    };
    /// He goes on after each of them.
    void GoThrough(std::initializer_list<Moment> moments)
    {
        Start();
        for (const Moment& moment : moments) {
            SCOPED_TRACE(moment.what);
            // By now the game has long booted, so it has to start again for him to be there.
            if (moment.place == Place::Boot)
                EndGame();
            if (!PlayUntil(moment.place, moment.seconds)) {
                ADD_FAILURE() << "He doesn't come there, but is at " << static_cast<int>(lastPlace);
                EndGame();
                continue;
            }
            moment.happen(*this);
            // After a moment in the menu the yard is the proof that a mission can still begin.
            // After the others it is the menu, which he also reaches by way of a restart.
            if (!PlayUntil(moment.place == Place::Menu ? Place::Yard : Place::Menu)) {
                ADD_FAILURE() << "He is stuck at " << static_cast<int>(lastPlace);
                EndGame();
            }
            // A fault that wasn't used up would otherwise strike during the next moment.
            SetFaults("{}");
        }
    }

    // ---- What happens to him

    void EndGame()
    {
        // The place is set back by hand, since no Act runs in between. What he was told is kept on
        // purpose: the new game must still know of it.
        BeginAnew();
        lastPlace = Place::Boot;
        secondsThere = 0;
        Start();
    }
    void EndBoth()
    {
        RestartServer();
        EndGame();
    }
    /// For a while.
    void EndServer()
    {
        // He plays on for a second without any server, so that requests can fail, and only then
        // gets it back.
        server.reset();
        PlayOn(1);
        RestartServer();
    }
    /// Once.
    void Fail(std::string_view message, std::string_view how) const
    {
        // The doubled braces are fmt's way to write single ones. StartMission with "error": "Oops"
        // becomes {"faults": [{"message": "StartMission", "error": "Oops", "times": 1}]}.
        SetFaults(fmt::format(R"({{"faults": [{{"message": "{}", {}, "times": 1}}]}})", message, how));
    }
    // Sixteen frames of half a second, in which he goes on acting.
    void RunSlowFrames() { PlayOn(8, 0.5f); }
    void Resize()
    {
        // A square, a very wide and then the usual window, for about five frames each. The usual
        // one has to come last, as the game goes on with it.
        for (const auto& [width, height] : {std::pair(960, 960), std::pair(2400, 800), std::pair(1280, 720)}) {
            std::tie(Screen::width, Screen::height) = std::pair(width, height);
            PlayOn(0.1f);
        }
    }
    static void Pause()
    {
        PauseManager::PauseGame(true, true);
        // Run and not PlayOn, because Act would end the pause in its first frame.
        Run(2);
    }
    static void Die()
    {
        if (PlayerController* player = PlayerController::GetActivePlayer())
            player->GetAIBrain()->HitBrainWithKillDamage(DamageType::Normal, nullptr);
    }
    static void WinAndDie()
    {
        // Both happen between two frames, so the game finds the victory and the death together.
        GetMission().objectives.AddToCriteria(
            std::array{MissionCriteria::Entry{.state = MissionCriteria::criteriaState_enemyKills, .amount = 5}});
        Die();
    }
    void PlayOn(float seconds, float frame = 0.02f)
    {
        // He acts before the frame, so that it already sees what he did.
        for (float time = 0; time < seconds; time += frame) {
            Act();
            World::Frame(frame);
        }
    }

    // True once he has been at the place for the given seconds. The default argument names the
    // line of the caller, not this one.
    bool PlayUntil(Place place, float seconds = 0, std::source_location caller = std::source_location::current())
    {
        constexpr double longest = 60; // That takes two missions.
        const double end = Time::unscaledTime + longest;
        bool isThere = false;
        // The condition also plays: each time it is asked, he takes a step. It ends the wait on
        // arrival as well as when the time is up, so isThere has to tell the two apart.
        const auto goOn = [&] {
            Act();
            isThere = lastPlace == place && secondsThere >= seconds;
            return isThere || Time::unscaledTime > end;
        };
        return AwaitThat(goOn, 0.02f, caller) && isThere;
    }

    Place lastPlace = Place::Boot;
    float secondsThere = 0;
    // The highest he has been told, over all games and servers of this test.
    std::int64_t toldCash = 0;
    int toldWins = 0;
    const LogCapture log; ///< the game tells of all that goes wrong
};

using Life = SuddenEndsTest;
constexpr auto endGame = [](Life& life) { life.EndGame(); };
constexpr auto endServer = [](Life& life) { life.EndServer(); };
constexpr auto endBoth = [](Life& life) { life.EndBoth(); };

TEST_F(SuddenEndsTest, ThePlayerComesToHisMission)
{
    // Each moment in the film needs a game end before it, since only a new start brings the film
    // again. Whoever moves an entry has to keep such pairs together, or PlayUntil runs out of
    // time.
    GoThrough({
        // A film only shows once after a start.
        {"game ends while it boots", Place::Boot, 0.02f, endGame},
        {"server ends while the game boots", Place::Boot, 0.05f, endServer},
        {"server is slow at first", Place::Boot, 0, [](Life& life) { life.SetFaults(R"({"faults": [{"delay": 0.3, "times": 8}]})"); }},
        {"game ends in the menu", Place::Menu, 0, endGame},
        {"server ends in the menu", Place::Menu, 0.2f, endServer},
        {"both end in the menu", Place::Menu, 0.4f, endBoth},
        {"server doesn't hear of the mission", Place::Menu, 0.3f,
         [](Life& life) { life.Fail("StartMission", R"("failure": "RequestLost")"); }},
        {"server refuses the mission", Place::Menu, 0.3f, [](Life& life) { life.Fail("StartMission", R"("error": "GracefulFail:no")"); }},
        {"server fails as the mission begins", Place::Menu, 0.3f, [](Life& life) { life.Fail("StartMission", R"("error": "Oops")"); }},
        {"server ends on the way", Place::WayToLevel, 0.1f, endServer},
        {"slow frames on the way", Place::WayToLevel, 0.1f, [](Life& life) { life.RunSlowFrames(); }},
        {"game ends on the way", Place::WayToLevel, 0, endGame},
        {"another window during the film", Place::Film, 0.5f, [](Life& life) { life.Resize(); }},
        {"game ends later on the way", Place::WayToLevel, 0.3f, endGame},
        {"slow frames during the film", Place::Film, 0.5f, [](Life& life) { life.RunSlowFrames(); }},
        {"game ends as the player comes", Place::Yard, 0, endGame},
        {"game ends during the film", Place::Film, 1, endGame},
    });
}

TEST_F(SuddenEndsTest, ThePlayerHasWhatHeWasToldOfHisMission)
{
    // Wherever the mission is cut off, Remember compares in the next menu or result: it may be
    // lost if he wasn't told of it, but what he saw must still be there.
    GoThrough({
        {"server ends in the yard", Place::Yard, 1, endServer},
        {"slow frames in the yard", Place::Yard, 2, [](Life& life) { life.RunSlowFrames(); }},
        {"game ends in the yard", Place::Yard, 3, endGame},
        {"pause in the last bullet's flight", Place::LastShot, 0.1f, [](Life& life) { life.Pause(); }},
        {"game ends in the last bullet's flight", Place::LastShot, 0.3f, endGame},
        {"slow frames in the last bullet's flight", Place::LastShot, 0.1f, [](Life& life) { life.RunSlowFrames(); }},
        {"player dies in the last bullet's flight", Place::LastShot, 0.2f, [](Life& life) { life.Die(); }},
        {"player dies as he wins", Place::Yard, 1, [](Life& life) { life.WinAndDie(); }},
        {"server ends with the mission", Place::LastShot, 0, endServer},
        {"server refuses the result", Place::LastShot, 0, [](Life& life) { life.Fail("EndMission2", R"("error": "GracefulFail:no")"); }},
        {"answer to the result is lost", Place::LastShot, 0, [](Life& life) { life.Fail("EndMission2", R"("failure": "ReplyLost")"); }},
        {"game ends with the result", Place::Result, 0, endGame},
        {"both end with the result", Place::Result, 1, endBoth},
        {"server ends with the result", Place::Result, 1, endServer},
        {"game ends after the result", Place::WayToMenu, 0, endGame},
    });
}

} // namespace
