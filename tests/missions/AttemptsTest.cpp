// What players meet when they begin a mission again, or one of another kind.
#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/MissionCriteria.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "missions/data/MissionManager.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

// The tests change the server's data if they need to, start the game, and then wait for what the
// player would see. A wait can fail, so those on which later steps depend are asserted.
class AttemptsTest : public MissionTest
{
protected:
    // Replaces the first occurrence only. The text must match to the letter, spaces included; if
    // it isn't there, the assertion fails and the file stays as it was.
    void Change(const std::string& name, const std::string& from, const std::string& to) const
    {
        const auto file = serverFolder.path / "content/data" / name;
        std::string text = Files::Read(file).value();
        ASSERT_NE(text.find(from), text.npos);
        text.replace(text.find(from), from.size(), to);
        Files::ReplaceInCache(file, text);
    }
    static void BeginMission(const MissionInstance& mission)
    {
        // The session is set first, so that the transition into the game finds the mission it is
        // to play.
        GameSessionController::SetNextSession(std::make_shared<GameSession>(mission));
        MenuController::TransitionToMode(MenuModes::inGame);
    }
    static bool IsPlaying()
    {
        // The order counts: the mission is looked at only once there is a current one, so this can
        // be asked at any moment of a transition.
        return MenuController::GetMode() == MenuModes::inGame && !MenuController::GenericTransitionActive() && MissionManager::Current() &&
               GetMission().missionStarted;
    }
};

/// How many different colours the player sees of the level.
int CountColours()
{
    Camera& camera = *CameraManager::Instance()->GetCamera(CameraManager::cameraMainGame);
    // A small picture of 64 by 36 is enough to count colours and quick to read back. The target is
    // taken away again afterwards, so that the camera doesn't go on drawing into it.
    camera.target = &World::CreateAsset<RenderTexture>(64, 36);
    camera.Render();
    const Image picture = camera.target->ReadPixels();
    camera.target = nullptr;
    std::set<std::string> colours;
    // Four bytes make a pixel. The length is given with them, since a zero byte would otherwise
    // end the string early.
    for (std::size_t i = 0; i + 4 <= picture.pixels.size(); i += 4)
        colours.emplace(reinterpret_cast<const char*>(&picture.pixels[i]), 4);
    return static_cast<int>(colours.size());
}

TEST_F(AttemptsTest, WhoTriesAgainSeesTheWorld)
{
    // Pictures need a window. One that is already open is kept.
    if (!Window::IsOpen())
        Window::Open("Test", 160, 96, Window::Place::Offscreen);
    ASSERT_TRUE(Play());
    // The added criterion brings the mission to its end, so nobody has to be killed for it.
    GetMission().objectives.AddToCriteria(std::array{MissionCriteria::Entry{.state = MissionCriteria::criteriaState_playerDeaths}});
    ASSERT_TRUE(AwaitThat(&ModalDialog_MissionComplete::IsShowing));
    Run(1);
    // Kept only to compare addresses. The mission may be gone after the restart, so nothing must
    // be read through this pointer.
    const auto* lost = &GetMission();
    Touch(World::FindObject<ModalDialog_MissionComplete>()->buttonRestart->GetSceneObject());
    // Playing alone wouldn't do, as the old mission could still answer for the new one.
    ASSERT_TRUE(AwaitThat([&] { return MissionManager::Current() != lost && IsPlaying(); }));
    Run(2);
    EXPECT_TRUE(CameraManager::Instance()->CameraShowing(CameraManager::cameraMainGame));
    EXPECT_TRUE(CameraManager::Instance()->CameraShowing(CameraManager::cameraMainGameWeapon));
    // An empty view would show little more than the background's colour.
    EXPECT_GT(CountColours(), 50);
}

TEST_F(AttemptsTest, AMissionWithoutAPlayerCostsNothing)
{
    // Takes away the point where the player starts. This has to come before Start, so that the
    // game loads the changed file.
    Change("Missions/RegionMDE/sc_yard1.json",
           R"({"markupID": "Start", "markUpPos": {"x": 0, "y": 4, "z": -17.7}, "markupRot": {"x": 6}, "isPlayer": true})", "");
    Start();
    ASSERT_TRUE(AwaitMenu());
    // Read before the mission begins, so that a price taken and not given back would show.
    const std::int64_t energy = ProfileManager::Instance()->Commodity("commodityEnergy");
    BeginMission({"RegionMDE", "mdeRifle", "1"});
    EXPECT_TRUE(AwaitThat(&ModalDialog_GenericConfirmation::IsActive)) << "He is told.";
    EXPECT_EQ(ProfileManager::Instance()->Commodity("commodityEnergy"), energy);
}

TEST_F(AttemptsTest, AMatchThatNobodyEndsAtTheServerLeadsBackToTheMenus)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    BeginMission({"RegionMDE", "mdeDuel", "1"});
    ASSERT_TRUE(AwaitThat(&IsPlaying));
    // Ends the match on the player's side only. Either menu will do, as long as he isn't left in
    // the game.
    GameSessionController::OnMissionComplete(true, MenuModes::noMode, "");
    EXPECT_TRUE(
        AwaitThat([] { return MenuController::GetMode() == MenuModes::pvp1v1Lobby || MenuController::GetMode() == MenuModes::map; }));
}

} // namespace
