/*
 * Checks pictures of the match's display at four moments: during play, with the taunts open, after
 * a won round and at the start of the next one. A single match goes through them in order, so each
 * picture builds on the steps before it. What would differ from run to run, such as the direction
 * of view and the times left, is set by hand before the first picture. The cameras of the level
 * are switched off, so that the UI's camera alone draws.
 */
#include "engine/graphics/Camera.h"
#include "pvp/hud/MatchHUD.h"
#include "pvp/hud/MatchHeat.h"
#include "pvp/taunts/TauntManager.h"
#include "pvp/taunts/XUITauntPanel.h"
#include "server/ServerClock.h"
#include "tests/pvp/MatchVisit.h"
#include "tests/support/HUDPictures.h"
#include "ui/render/UIImage.h"
#include "world/player/PlayerController.h"

namespace
{

class MatchPicturesTest : public MatchVisit
{
protected:
    MatchPicturesTest()
    {
        OpenWindow();
        GiveEnergy();
        RestartServer();
        Plan(R"({"players": ["madeupAda"], "killsAfter": [0]})");
        Start();
    }

    /// Drawing the level takes long.
    static void HideLevel()
    {
        // Iterates over a copy, because SetEnabled() changes which cameras are enabled while the
        // loop is still running.
        for (Camera* camera : std::vector(Camera::GetEnabled().begin(), Camera::GetEnabled().end()))
            camera->SetEnabled(camera == MenuController::MainUICamera());
    }
    static void ExpectPictures(const char* name)
    {
        StopTauntButton();
        ExpectHUDPictures(fmt::format("pvp/pictures/{}", name));
    }
};

TEST_F(MatchPicturesTest, LooksRight)
{
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
    ASSERT_TRUE(OpenLobby() && EnterMatch());
    HideLevel();
    // The condition is never true, so this lets the full seven seconds pass.
    Wait([] { return false; }, 7);                               // Until what is announced at the start is gone.
    PlayerController::GetActivePlayer()->UpdateAiming({0, -60}); // Down, so that an arrow points up to the opponent.
    MatchHeat& heat = *MatchHUD::Get()->heat;
    heat.Begin(1); // As if he had a card for it.
    PlayerController::GetActivePlayer()->GetYawRotationObject()->SetLocalRotation(Quaternion::Euler(0, 70, 0)); // Away from her.
    const UIImage& arrow = *heat.uiImagesDirection[static_cast<std::size_t>(MatchHeat::Side::Left)];
    ASSERT_TRUE(Wait([&] { return arrow.GetVisibility() == UIElement::VisibilityType::Visible; }, 6));
    MatchTimes& times = GetMatch()->Times();
    // The extra 0.7 seconds are a margin: 42.7 can fall almost to 42.0 before the whole second
    // changes, so a few frames make no difference to the picture.
    times.Register(MatchTime::AutoTag, ServerClock::GetServerTime() + std::chrono::milliseconds(42'700));
    times.Register(MatchTime::MaxRound1v1, ServerClock::GetServerTime() + std::chrono::milliseconds(100'700));
    MatchHUD::Get()->AddPVPNotify("Ada lost connection");
    ExpectPictures("Play");
    heat.Begin(0);
    XUITauntPanel& taunts = *TauntManager::Instance()->GetPanel(*MatchHUD::Get()->uiElementPvPTaunts);
    taunts.ShowTauntPanel(true);
    ExpectPictures("Taunts");
    taunts.ShowTauntPanel(false);

    GetMatch()->ReplicateShot(GetMatch()->MyKey(), GetMatch()->OpponentKey(), MetaPvPShotType::Kill, {.damage = 255});
    ASSERT_TRUE(Wait([] { return GetMatch()->IsInMode(PVPMatch::matchMode_missionWaitRoundEnd); }, 20));
    Wait([] { return false; }, 0.8f);
    // The cameras are switched off once more, as the change of mode may have enabled others since
    // the last time.
    HideLevel();
    ExpectPictures("RoundWon");
    ASSERT_TRUE(Wait([] { return GetMatch()->IsInMode(PVPMatch::matchMode_missionIntro); }, 20));
    Wait([] { return false; }, 2);
    HideLevel();
    ExpectPictures("NextRound");
}

} // namespace
