/*
 * Checks who may stop the game and who may set it going again: the player, his absence, a lost
 * window, open message boxes, a boot and the end of a session. The fixture creates a PauseManager
 * in an empty world and follows whether the pause HUD is shown. Missions are announced to the
 * controller directly, without a session or level. A change is followed by a frame before its
 * effect is checked, since the manager also reacts to the state it finds in a frame.
 */
#include "flow/sessions/PauseManager.h"

#include "core/SceneManager.h"
#include "engine/Time.h"
#include "engine/platform/MessageBox.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundBank.h"
#include "engine/sound/Voice.h"
#include "flow/FlowServices.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "tests/flow/sessions/MadeUpMission.h"

// Writes down the calls it gets, in words that the test can compare with those of the pauseChanged
// event.
class PausedFigure final : public Component, public IPauseable
{
    REFLECTED_OBJECT(PausedFigure)

public:
    void OnPause(bool doPause) override { calls += doPause ? "pause " : "go on "; }
    std::string calls;
};
DESCRIBE(PausedFigure, Component, IPauseable){};

namespace
{

class PauseManagerTest : public testing::Test
{
protected:
    PauseManagerTest()
    {
        World::Reset();
        PauseManager::Create();
        FlowServices::showPauseHUD->Add(Bind([this](bool show) { isHUDShown = show; }));
    }

    void BeginMission(bool canPause)
    {
        const auto script = std::make_shared<MissionScript>();
        script->canPause = canPause;
        mission = std::make_shared<MadeUpMission>(script);
        // The mission is passed by reference, so the fixture keeps it alive; tests also need it
        // later to report its end.
        GameSessionController::OnMissionStart(*mission);
    }
    static void LeaveProgram(bool leave)
    {
        // Stands for the program going to the background and coming back. The frame lets the
        // manager notice it.
        World::SetPaused(leave);
        World::Frame(0.1f);
    }
    static void Pause(bool pause)
    {
        PauseManager::PauseGame(pause, true);
        World::Frame(0.1f);
    }

    std::shared_ptr<SessionMission> mission;
    bool isHUDShown = false;
};

TEST_F(PauseManagerTest, TimeStandsStillAndWhoWishesHearsOfIt)
{
    BeginMission(true);
    SceneObject& object = SceneObject::Create("Figure");
    auto& figure = object.AddComponent<PausedFigure>();
    // The figure is put into a partition before the first pause, so that the manager can reach it
    // there.
    Zub::SceneManager::AddToPartition(object, PartitionID::Skins);
    std::string changes;
    PauseManager::pauseChanged->Add(Bind([&](bool isPaused) { changes += isPaused ? "pause " : "go on "; }));
    // The second round shows that nothing of the first pause is left over: each change is told
    // once more, not twice.
    for (int i = 0; i < 2; ++i) {
        Pause(true);
        EXPECT_TRUE(PauseManager::GamePaused() && isHUDShown);
        EXPECT_EQ(Time::scale, 0);
        Pause(false);
        EXPECT_FALSE(PauseManager::GamePaused() || isHUDShown);
        EXPECT_EQ(Time::scale, 1);
    }
    EXPECT_EQ(figure.calls, "pause go on pause go on ") << "Each pause is told once.";
    EXPECT_EQ(changes, figure.calls);

    Pause(true);
    figure.calls.clear();
    // The mission is gone when the pause ends, yet the figure still has to hear of it, or it would
    // stay frozen.
    GameSessionController::OnMissionEnd(*mission);
    Pause(false);
    EXPECT_EQ(figure.calls, "go on ") << "The player has given up in the pause.";
}

TEST_F(PauseManagerTest, SoundsGoOnWhereTheyWere)
{
    constexpr int samplesPerSecond = 8000;
    // As many samples as there are in a second, so the clip lasts one second. The 20 frames of run
    // make two, enough for it to end unless it is paused.
    auto& clip = World::CreateAsset<AudioClip>("creak", std::vector<std::int16_t>(samplesPerSecond), 1, samplesPerSecond);
    auto& bank = World::CreateAsset<SoundBank>();
    // Creak hangs two groups below the one for all sounds, Hud/Select directly below it. The pause
    // can therefore hold the mission's sounds and let those of the menus go on.
    bank.sounds = {{.name = "Group/All"},
                   {.name = "Group/Sfx_Mission", .group = "Group/All"},
                   {.name = "Group/Sfx_Ingame", .group = "Group/Sfx_Mission"},
                   {.name = "Creak", .group = "Group/Sfx_Ingame", .clips = {&clip}},
                   {.name = "Hud/Select", .group = "Group/All", .clips = {&clip}}};
    Sound::Load(bank);
    Sound::Play("Creak");
    const auto run = [] {
        for (int frame = 0; frame < 20; ++frame)
            World::Frame(0.1f);
    };
    Pause(true);
    // The test never plays this sound; the pause itself does.
    EXPECT_TRUE(Sound::IsActive("Hud/Select"));
    run();
    EXPECT_TRUE(Sound::IsActive("Creak"));
    EXPECT_FALSE(Sound::IsActive("Hud/Select")) << "Those of the pause's buttons don't wait for its end.";
    Pause(false);
    run();
    // It was held for two seconds, then went on and came to its end.
    EXPECT_FALSE(Sound::IsActive("Creak"));

    // Here someone else holds the group. Ending the player's pause must not release it, so the
    // sound is still waiting after two seconds.
    Sound::SetPaused("Group/Sfx_Ingame", true); // As the kill camera does.
    Sound::Play("Creak");
    Pause(true);
    Pause(false);
    run();
    EXPECT_TRUE(Sound::IsActive("Creak")) << "Only the camera lets it go on.";
}

TEST_F(PauseManagerTest, MenusAreSilentWhileThePlayerIsAway)
{
    // 80 samples at 8000 a second last 10 ms, so each ring is over within its frame.
    auto& clip = World::CreateAsset<AudioClip>("ring", std::vector<std::int16_t>(80), 1, 8000);
    auto& bank = World::CreateAsset<SoundBank>();
    bank.sounds = {{.name = "Group/All"}, {.name = "Ring", .group = "Group/All", .clips = {&clip}}};
    Sound::Load(bank);
    std::string heard;
    // Notes whether a sound begins audibly or at volume 0. It refers to a local string, so it has
    // to be taken away again before the test ends.
    Sound::observer = Bind([&](std::string_view, std::string_view event, const VoiceMix& mix) {
        if (event == "begins")
            heard += mix.volume > 0 ? "ring " : "nothing ";
    });
    const auto ring = [] {
        Sound::Play("Ring");
        World::Frame(0.1f);
    };
    LeaveProgram(true);
    ring();
    // A box that opens while the player is away must not bring the sound back: the second ring is
    // silent too.
    MessageBox::Show({.title = "Low battery", .buttons = {"OK"}});
    ring();
    LeaveProgram(false);
    ring();
    Sound::observer = {};
    EXPECT_EQ(heard, "nothing nothing ring ");
}

TEST_F(PauseManagerTest, OnlyAMissionThatCanWaitWaitsForThePlayer)
{
    LeaveProgram(true);
    EXPECT_FALSE(PauseManager::GamePaused()) << "There are only menus.";
    LeaveProgram(false);

    BeginMission(false);
    LeaveProgram(true);
    // Even a mission that can't be paused stops while the program is away. It shows no HUD for
    // this and goes on by itself when the player is back.
    EXPECT_TRUE(PauseManager::GamePaused());
    EXPECT_FALSE(isHUDShown);
    LeaveProgram(false);
    EXPECT_FALSE(PauseManager::GamePaused());

    BeginMission(true);
    LeaveProgram(true);
    LeaveProgram(false);
    EXPECT_TRUE(PauseManager::GamePaused() && isHUDShown) << "The player goes on when he wants to.";
    Pause(false);

    // With the HUD hidden, a pause that outlasted the return could not be ended, so it ends on its
    // own.
    PauseManager::Instance()->hudIsHidden = true;
    LeaveProgram(true);
    LeaveProgram(false);
    EXPECT_FALSE(PauseManager::GamePaused()) << "He couldn't see how to go on.";
}

TEST_F(PauseManagerTest, OnlyAMissionThatCantWaitGoesOnBehindOtherWindows)
{
    // Losing the focus is not the same as leaving: the program keeps running, and a mission that
    // can't wait simply goes on.
    const auto isPausedWith = [](bool focused) {
        World::SetFocused(focused);
        World::Frame(0.1f);
        return PauseManager::GamePaused();
    };
    BeginMission(false);
    EXPECT_FALSE(isPausedWith(false) || isPausedWith(true));

    BeginMission(true);
    EXPECT_TRUE(isPausedWith(false) && isHUDShown);
    EXPECT_TRUE(isPausedWith(true)) << "The player goes on when he wants to.";
    Pause(false);

    GameSessionController::OnMissionEnd(*mission);
    EXPECT_FALSE(isPausedWith(false)) << "There are only menus.";
    // The window is still without focus from the check before, so the mission must be paused
    // though the focus doesn't change.
    BeginMission(true);
    EXPECT_TRUE(isPausedWith(false)) << "It has begun without him.";
}

TEST_F(PauseManagerTest, AMissionThatBeginsInHisAbsenceWaitsForHim)
{
    LeaveProgram(true);
    BeginMission(true);
    PauseManager::Instance()->hudIsHidden = true; // The level isn't ready to be seen.
    World::Frame(0.1f);
    EXPECT_FALSE(PauseManager::GamePaused());
    PauseManager::Instance()->hudIsHidden = false;
    // The wish to pause isn't lost while the HUD is hidden. It takes effect in the first frame in
    // which the HUD can be shown.
    World::Frame(0.1f);
    EXPECT_TRUE(PauseManager::GamePaused() && isHUDShown);
    LeaveProgram(false);
    EXPECT_TRUE(PauseManager::GamePaused());
    Pause(false);
    World::Frame(0.1f);
    EXPECT_FALSE(PauseManager::GamePaused() || isHUDShown);
}

TEST_F(PauseManagerTest, AMissionGoesOnWhenAllQuestionsAreAnswered)
{
    BeginMission(true);
    const auto ask = [](bool fails) {
        // The answer throws if asked to, after the box has been answered.
        MessageBox::Show({.title = "Low battery", .buttons = {"OK"}, .answered = Bind([fails](int, const std::string&) {
                                                                         if (fails)
                                                                             throw std::runtime_error("It fails.");
                                                                     })});
    };
    const auto answer = [] {
        MessageBox::Answer(0);
        World::Frame(0.1f);
        World::Frame(0.1f);
        return PauseManager::GamePaused();
    };
    // Two questions wait in a row. The fault in the first answer must neither drop the second nor
    // leave the game paused for good.
    ask(true);
    ask(false);
    World::Frame(0.1f);
    EXPECT_TRUE(PauseManager::GamePaused());
    EXPECT_FALSE(isHUDShown) << "The box says all there is to say.";
    // Coming back must not end the pause while questions are open.
    LeaveProgram(true);
    LeaveProgram(false);
    EXPECT_TRUE(PauseManager::GamePaused());
    // One question is left after the first answer, so the game stays paused; the second answer
    // lets it go on.
    EXPECT_TRUE(answer());
    EXPECT_FALSE(answer());

    Pause(true);
    ask(false);
    World::Frame(0.1f);
    EXPECT_TRUE(answer()) << "The player himself has paused it before.";

    Pause(false);
    World::Frame(0.1f);
    // Leaving and returning leaves the mission paused for the player. The box that opens on top
    // must not take this pause with it when it is answered.
    LeaveProgram(true);
    LeaveProgram(false);
    ask(false);
    World::Frame(0.1f);
    EXPECT_TRUE(answer()) << "It waits for the player, who was away.";
}

TEST_F(PauseManagerTest, ALevelWithoutAMissionStaysPausedWhileThePlayerIsAway)
{
    // No mission has been announced here, yet the player's own pause must survive his absence.
    Pause(true);
    LeaveProgram(true);
    LeaveProgram(false);
    EXPECT_TRUE(PauseManager::GamePaused());
}

TEST_F(PauseManagerTest, ABootAndTheEndOfASessionSetTimeGoingAgain)
{
    // Stops time in two ways, by a pause and by a slow motion of scale 0. Both have to be lifted,
    // as either would keep the scale at 0.
    const auto stopTime = [] {
        Pause(true);
        GameTimeManager::Instance()->SetTimeScale(GameTimeManager::slowMoBreachTimeContextID, 0);
        World::Frame(0.1f);
        EXPECT_EQ(Time::scale, 0);
    };
    stopTime();
    World::StartTask(PauseManager::Instance()->OnBootStart(1));
    World::Frame(0.1f);
    EXPECT_FALSE(PauseManager::GamePaused());
    EXPECT_EQ(Time::scale, 1);

    stopTime();
    GameSession session("");
    // The release is announced through the controller without the session ever having been
    // started; the announcement alone must end the pause and the slow motion.
    GameSessionController::OnSessionReleaseBegin(session);
    World::Frame(0.1f);
    EXPECT_FALSE(PauseManager::GamePaused());
    EXPECT_EQ(Time::scale, 1);
}

} // namespace
