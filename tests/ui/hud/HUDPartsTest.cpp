/*
 * Checks the parts of the HUD in a played mission: health, objective line, power-ups, breach
 * timer, touch controls, messages, arena ranking and medals. Most steps go through GameHUDManager,
 * input or the game itself, and the results are read from the elements of the in-game menu; health
 * and medals get an instance of their own that draws on the same elements. Times given to Run are
 * chosen to fall before or after the end of an animation or a message. Each test needs its mission
 * to have started before it touches the elements.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "cards/PurchaseItem.h"
#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/BreachModeManager.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionEvent.h"
#include "tests/support/MissionTest.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIMeshSpawner.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIProgressBar.h"
#include "world/player/PlayerController.h"
#include "world/player/controls/PlatformInputManager.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

using enum UIElement::VisibilityType;

namespace
{

TEST(HUDEventsTest, OnlyWhoWaitsIsTold)
{
    HUDEvents events;
    int count = 0;
    const auto handler = Bind([&count] { ++count; });
    events.SetHandler("OnZoom", handler);
    events.Enable("OnZoom", true);
    EXPECT_FALSE(events.Process("OnZoom")) << "There are no events before the first mission.";
    // Clear makes the list of known events and drops what was set before, so the handler has to be
    // given again. A handler alone isn't enough either: the event must also be enabled.
    events.Clear();
    events.SetHandler("OnZoom", handler);
    EXPECT_FALSE(events.Process("OnZoom"));
    events.Enable("OnZoom", true);
    EXPECT_TRUE(events.Process("OnZoom") && events.Process("OnZoom") && events.IsEnabled("OnZoom"));
    EXPECT_EQ(count, 2);
    // A handler and Enable don't create an event. A name the list doesn't know stays without
    // effect.
    events.SetHandler("OnJump", handler);
    events.Enable("OnJump", true);
    EXPECT_FALSE(events.Process("OnJump"));
}

class HUDPartsTest : public MissionTest
{
protected:
    static UIElementCollection_InGame& Elements() { return MenuMode_InGame::Get()->Elements(); }
};

TEST_F(HUDPartsTest, ShowHealthObjectivesAndPowerUps)
{
    ASSERT_TRUE(Play());
    UIElementCollection_InGame& elements = Elements();

    HealthHUD health;
    // Shows the given health once and returns the time of the hit timeline, which stands for the
    // health the picture pretends. No frame runs in between, so each call itself moves that value
    // on.
    const auto show = [&](float fraction) {
        health.Show(&elements, fraction);
        return elements.timelineHit->GetTime();
    };
    show(1);
    EXPECT_EQ(elements.uiBlood->GetVisibility(), Hidden);
    EXPECT_NEAR(show(0.8f), 0.3f, 0.001f) << "A hit shows more than it does.";
    EXPECT_TRUE(elements.uiBlood->GetVisibility() == Visible && elements.uiBlood->GetSceneObject().IsActive());
    // The same health again isn't a new hit. The picture recovers from 0.3 by a small step.
    const float next = show(0.8f);
    EXPECT_TRUE(next > 0.3f && next < 0.35f) << next;
    EXPECT_GT(show(0.9f), next) << "He is better than he was.";
    EXPECT_EQ(show(0.4f), 0);
    // Enough calls for the picture to climb back from 0. Only then can the next hit show whether
    // it falls to the new health at once.
    for (int frame = 0; frame < 600; ++frame)
        show(0.95f);
    EXPECT_LE(show(0.45f), 0.451f) << "He had less before, but now he has no more than this.";
    show(1);
    EXPECT_EQ(elements.uiBlood->GetVisibility(), Hidden);

    GameHUDManager& hud = *GameHUDManager::Instance();
    const UITextBlock& line = *elements.uiTextBlock_Objective;
    const std::string task = line.GetText();
    EXPECT_NE(task.find("(0/5)"), std::string::npos) << task;
    // The notice takes the place of the task for about 5 seconds: it is there after 0.1 and gone
    // after 5.3.
    hud.TriggerEnemySurvived("TX_INGAME_EnemySurvived_Range");
    Run(0.1f);
    EXPECT_NE(line.GetText(), task);
    Run(5.2f);
    EXPECT_EQ(line.GetText(), task);
    ShootEnemies(1);
    Run(0.5f);
    EXPECT_NE(line.GetText().find("(1/5)"), std::string::npos) << line.GetText();
    // Emptied by hand. The text can come back only if showing the element writes it again.
    elements.uiTextBlock_Objective->SetText("");
    hud.ShowHUDElement("OBJECTIVE", false);
    hud.ShowHUDElement("OBJECTIVE", true);
    EXPECT_NE(line.GetText().find("(1/5)"), std::string::npos) << "It tells the task anew.";

    // The last argument stands for endless ammunition and wins over the numbers before it.
    hud.SetClipInfoText(3, 10, true);
    EXPECT_EQ(elements.uiTextBlock_ClipSize->GetText(), "∞");

    XUIInGamePowerUpButton& supercharge = *hud.GetPowerupButton(PowerUpType::Supercharge);
    EXPECT_FALSE(hud.GetPowerupButton(PowerUpType::ArmourPiercing));
    // Each use has to run out, with half a second to spare, before the next press can start
    // another one.
    for (int i = 0; i < 3; ++i) {
        Press(KeyCode::Alpha2);
        EXPECT_TRUE(supercharge.HasTimer() && supercharge.InUse() && hud.IsPowerupActive(PowerUpType::Supercharge, false));
        Run(supercharge.GetPowerup()->GetDuration() + 0.5f);
        EXPECT_FALSE(supercharge.HasTimer() || supercharge.InUse());
    }
    Press(KeyCode::Alpha2);
    EXPECT_FALSE(supercharge.HasTimer()) << "He had three, and now sees the shop.";
    Run(1);
    // The shop has to be closed before the key can reach the button again.
    Press(KeyCode::Escape);
    Run(1);
    // Lets him use it without having any left.
    supercharge.ForceHasQuantity(true);
    Press(KeyCode::Alpha2);
    EXPECT_TRUE(supercharge.HasTimer());
}

TEST_F(HUDPartsTest, BlameTheWeaponOnlyForWhatItLacks)
{
    // The mission gets a second demand, on range, beside the one on damage. The file must be
    // changed before Play reads it, and the search relies on finding exactly this text.
    const auto file = serverFolder.path / "content/data/RegionMDE.JSON";
    std::string missions = Files::Read(file).value();
    const std::string asked = R"("Damage:40")";
    missions.insert(missions.find(asked) + asked.size(), R"(, "Range:50")");
    Files::ReplaceInCache(file, missions);
    ASSERT_TRUE(Play());
    AIBrain* thief = nullptr;
    ASSERT_TRUE(AwaitThat([&] {
        // Goes on to the end of the list, so the last enemy found is taken. Until one has spawned,
        // the wait goes on.
        for (AIBrain* brain : AIBrainManager::Instance()->BrainList())
            if (brain->IsEnemy(false, false))
                thief = brain;
        return thief != nullptr;
    }));

    WeaponController& shotgun = *PlayerController::GetActivePlayer()->GetWeapon();
    // Both are copies, since the originals are shared with whoever else uses this weapon.
    WeaponStats stats = *shotgun.GetWeaponStats();
    ProjectileInfo pellets = *stats.projectileInfo;
    // The count and its inverse are stored separately and have to be changed together. With 8
    // pellets a damage of 40 is 5 for each.
    pellets.blastCount = pellets.blastDamageCount = 8;
    pellets.ooBlastDamageCount = 1 / 8.f;
    stats.projectileInfo = std::make_shared<ProjectileInfo>(pellets);
    stats.shotRange = 30;
    const std::string task = Elements().uiTextBlock_Objective->GetText();
    // One pellet does 5, far below the 40 asked for, yet the weapon does 40 and isn't to blame:
    // the task stays. With 39 it is. The range of 30 is less than the 50 asked for in all cases,
    // but counts only if the hit was out of range.
    const struct {
        float damage; ///< of all pellets. Only one hits him
        bool outOfRange;
        std::string message;
    } cases[] = {
        {40, false, task},
        {39, false, TextManager::Msg("TX_INGAME_EnemySurvived_Damage")},
        {40, true, TextManager::Msg("TX_INGAME_EnemySurvived_Range")},
    };
    for (const auto& [damage, outOfRange, message] : cases) {
        stats.shotDamage = damage;
        shotgun.SetWeaponStats(std::make_shared<WeaponStats>(stats));
        // A hit of 5 leaves him 35, so he survives and the question of blame comes up. He is
        // restored for each case.
        thief->SetFullHealth(40, 40);
        const auto hit = std::make_shared<HitInfo>();
        hit->attackingWeapon = &shotgun;
        hit->damage = 5;
        hit->hitModifier.outOfRange = outOfRange;
        thief->HitBrain(*hit);
        Run(0.1f);
        EXPECT_EQ(Elements().uiTextBlock_Objective->GetText(), message);
        Run(5.2f); // Until the task is back.
    }
}

TEST_F(HUDPartsTest, CountABreachDown)
{
    ASSERT_TRUE(Play());
    UIElementCollection_InGame& elements = Elements();
    const UIBorder& border = *elements.uiBorderBreach;
    const auto& timer = elements.breachPowerUpTimer->GetSceneObject().RequireComponent<UIElement>();
    // The bar is a grid whose first column is the time left: 1 is full and 0 is empty.
    const auto getWidth = [&] { return elements.breachPowerUpTimer->timeBar->uiGridValueLayout->GetColumnDefinitions()[0].width.value; };
    const auto isShown = [&] { return border.GetVisibility() == Visible && timer.GetIsVisibleInHierarchy(); };
    BreachModeManager& breach = *BreachModeManager::Instance();
    Run(0.5f);
    EXPECT_FALSE(isShown());
    // The second breach shows that the bar starts full again and that nothing is left of the
    // first.
    for (int i = 0; i < 2; ++i) {
        breach.RegisterBreachEnemy(*PlayerController::GetActivePlayer()->GetAIBrain()); // He doesn't fall.
        breach.BeginBreach(nullptr, nullptr);
        // Halfway through the entry the border is half faded in, while the time hasn't begun to
        // run.
        Run(breach.breachSlowMoEnter / 2);
        EXPECT_TRUE(isShown());
        EXPECT_NEAR(border.GetVertexColour().a, 0.5f, 0.1f);
        EXPECT_EQ(getWidth(), 1);
        // The rest of the entry and half of the time itself: the border is fully there and the bar
        // half empty.
        Run(breach.breachSlowMoEnter / 2 + breach.baseBreachTimeDuration / 2);
        EXPECT_NEAR(border.GetVertexColour().a, 1, 0.01f);
        EXPECT_NEAR(getWidth(), 0.5f, 0.05f);
        // The time is over and the exit half done, so the bar is empty but still to be seen.
        Run(breach.baseBreachTimeDuration / 2 + breach.breachSlowMoExit / 2);
        EXPECT_TRUE(isShown());
        EXPECT_EQ(getWidth(), 0);
        // Ending the breach in the middle of its exit must not start the timer anew.
        breach.EndBreachMode();
        Run(0.1f);
        EXPECT_EQ(getWidth(), 0) << "It doesn't fill again.";
        Run(breach.breachSlowMoExit);
        EXPECT_FALSE(isShown() || border.GetVisibility() == Visible);
    }
}

TEST_F(HUDPartsTest, OneFingerFiresWhileAnotherAimsAndPauses)
{
    ASSERT_TRUE(Play());
    MetaConstsManager::metaConsts->breachSlowMoScale = 1; // The level would slow time with his first shot.
    PlatformInputManager::Instance()->SetControlScheme(PlatformInputManager::ControlScheme::Touch);
    Elements().xuiButtonPause->SetVisibility(Visible); // As it is for who begins with his fingers.
    Run(1.5f);
    const WeaponController& rifle = *PlayerController::GetActivePlayer()->GetWeapon();
    const int clip = rifle.ACLoadInfo().clip;
    // Sends one event and runs a frame, so that each phase is seen by itself before the next one
    // comes.
    const auto put = [](int finger, Vector2 point, TouchPhase phase) {
        // The fixture has a function of the same name, so the struct needs the leading colons.
        Input::Send(::Touch{.fingerId = finger, .position = point, .phase = phase});
        World::Frame(0.02f);
    };
    // The element's position is in the world of its root, and that root's own camera turns it into
    // a point on the screen.
    const auto touch = [&](int finger, const UIElement& element, TouchPhase phase) {
        const Vector3 point = element.GetRoot()->GetActiveCamera()->WorldToScreen(element.GetTransform().GetPosition());
        put(finger, {point.x, point.y}, phase);
    };
    // The finger stays down during the whole second and while the other one aims, until it is
    // lifted below.
    touch(1, *Elements().uiButtonFireRegion, TouchPhase::Began);
    Run(1);
    EXPECT_EQ(rifle.ACLoadInfo().clip, clip - 1) << "Each press is one shot.";

    const Transform& eye = PlayerController::GetMainCamera()->GetTransform();
    const Vector3 ahead = eye.GetForward();
    put(2, {500, 400}, TouchPhase::Began);
    // Ten moves, from 500 to 680. Finger 1 still holds the fire button, so the view must follow
    // finger 2 alone.
    for (float x = 500; x < 700; x += 20)
        put(2, {x, 400}, TouchPhase::Moved);
    EXPECT_GT(AngleBetween(eye.GetForward(), ahead), 5);
    // Lifting and pressing again makes the second shot, while finger 2 is still down: the clip is
    // now 2 short.
    touch(1, *Elements().uiButtonFireRegion, TouchPhase::Ended);
    touch(1, *Elements().uiButtonFireRegion, TouchPhase::Began);
    Run(0.1f);
    EXPECT_EQ(rifle.ACLoadInfo().clip, clip - 2);
    // Finger 2 must end its aiming before it can begin a new touch on the pause button.
    put(2, {700, 400}, TouchPhase::Ended);
    touch(2, *Elements().xuiButtonPause->GetUI(), TouchPhase::Began);
    touch(2, *Elements().xuiButtonPause->GetUI(), TouchPhase::Ended);
    Run(0.2f);
    EXPECT_TRUE(PauseManager::GamePaused());
}

TEST_F(HUDPartsTest, TellWhatHappens)
{
    ASSERT_TRUE(PlayWithFilm());
    UIElementCollection_InGame& elements = Elements();
    GameHUDManager& hud = *GameHUDManager::Instance();
    Run(1);
    EXPECT_FALSE(MenuMode_InGame::Get()->Buffs().IsShowing()) << "The film hides the HUD.";
    EXPECT_EQ(elements.uiElementLocation->GetVisibility(), Visible);
    // The film has to be over before the HUD comes back, and skipping it doesn't happen within the
    // call.
    CutsceneManager::Instance()->SkipClicked();
    ASSERT_TRUE(AwaitThat([] { return !CutsceneManager::IsPlaying(); }));
    Run(1);
    EXPECT_TRUE(MenuMode_InGame::Get()->Buffs().IsShowing()) << "A new player's first squad member has one.";
    EXPECT_EQ(elements.uiElementLocation->GetVisibility(), Hidden) << "He wants to see where he aims.";

    const UITextBlock& line = *elements.uiTextBlock_MissionChatter;
    // The first text stands for 2 seconds, a gap of 0.5 follows, then comes the second. They are
    // looked at after 1.9, 2.2 and 2.7 seconds, and after 5.4, when both are over.
    hud.DoMissionChatter("TX_INGAME_EnemySurvived", 2, 0.5f);
    hud.DoMissionChatter("TX_INGAME_EnemySurvived_Range", 2, 0.5f);
    Run(1.9f);
    const std::string first = line.GetText();
    EXPECT_TRUE(hud.IsChatterShowing() && line.GetIsVisibleInHierarchy() && line.GetSceneObject().IsActive());
    Run(0.3f);
    // The chatter counts as showing during the gap, because another text still waits.
    EXPECT_TRUE(hud.IsChatterShowing() && !line.GetSceneObject().IsActive()) << "There is a gap.";
    Run(0.5f);
    EXPECT_TRUE(line.GetText() != first && line.GetSceneObject().IsActive());
    Run(2.7f);
    EXPECT_FALSE(hud.IsChatterShowing());

    const auto& scores = elements.uiTextBlockScoringMessages;
    // Five messages for four lines: the newest is in front, so they read e, d, c, b, and a has
    // been pushed out.
    for (const char* text : {"a", "b", "c", "d", "e"})
        hud.AddScoringMessage(text);
    Run(0.9f);
    EXPECT_TRUE(scores.front()->GetText() == "e" && scores.back()->GetText() == "b");
    EXPECT_EQ(scores.back()->GetVisibility(), Visible);
    Run(0.5f);
    EXPECT_EQ(scores.front()->GetVisibility(), Hidden);

    const auto isWarned = [&] { return elements.uiTextBlockDontShoot->GetVisibility() == Visible; };
    // The warning lasts only a moment after a call, so it goes away by itself when nobody repeats
    // it.
    hud.ShowDontShoot();
    Run(0.02f);
    EXPECT_TRUE(isWarned());
    Run(0.2f);
    EXPECT_FALSE(isWarned());
}

TEST_F(HUDPartsTest, ShowHowTheArenaStands)
{
    ASSERT_TRUE(PlayArena());
    GameHUDManager& hud = *GameHUDManager::Instance();
    const auto rows = Elements().uiStackPanelArenaRanking->GetChildren();
    ASSERT_EQ(rows.size(), 4);
    // The player's own row is the one drawn above the others.
    const UIElement& own = **std::ranges::max_element(rows, {}, [](const UIElement* row) { return row->GetZIndex(); });
    // Counts the rows above his own, so 0 is the first place and 3 the last. Offsets are scaled to
    // the units of the rectangles, and the margin of 1 keeps rounding from counting as a place.
    const auto getPlace = [&] {
        const auto getY = [](const UIElement& row) { return row.GetFinalRect().y + row.GetOffset().y * UIManager::GetDefinitionScalar(); };
        return std::ranges::count_if(rows, [&](const UIElement* row) { return getY(*row) < getY(own) - 1; });
    };
    GetMission().missionScore = 5000;
    // The rows slide to their new places, so the order can be read only after some time.
    Run(3);
    EXPECT_EQ(getPlace(), 0);
    GetMission().missionScore = 0;
    GetMission().timeLimit.secondsLeft = 10; // By now all others have scored.
    Run(3);
    EXPECT_EQ(getPlace(), 3);

    bool isBought = false;
    // Sets the button up for an item and hands over what to do once it is bought.
    const auto setup = [&](std::string_view item) { return hud.SetupRespawnNowButton("At once", item, Bind([&] { isBought = true; })); };
    hud.ShowScorecardHUD(false);
    // An unknown item still gives a button, but a hidden one, as there is nothing to buy.
    const UIElement& button = setup("No such item")->GetSceneObject().RequireComponent<UIElement>();
    EXPECT_EQ(button.GetVisibility(), Hidden);
    setup(MetaPurchaseManager::GetPurchaseItems().front().id);
    Run(0.1f);
    Touch("Button: Scorecard Respawn Now");
    // Buying doesn't close the scorecard by itself; that takes the call below.
    EXPECT_TRUE(isBought && hud.IsScorecardShowing(false) && !hud.IsHUDVisible());
    hud.HideScorecardHUD(false);
    EXPECT_FALSE(hud.IsScorecardShowing(false));

    // The end of the mission shows the other scorecard. The argument tells the two apart, so
    // hiding with false must leave this one alone.
    GetMission().OnMissionTimeout();
    ASSERT_TRUE(AwaitThat([&] { return hud.IsScorecardShowing(true); }));
    hud.HideScorecardHUD(false);
    EXPECT_TRUE(hud.IsScorecardShowing(true)) << "That was the other one.";
}

TEST_F(HUDPartsTest, CountMedalsOnceTheyHaveArrived)
{
    ASSERT_TRUE(Play());
    // The played mission is turned into one with medals. Its data is const to others, hence the
    // cast, and both changes must come before Begin is given the mission.
    std::const_pointer_cast<MetaMissionData>(GetMission().GetMissionData())->resolvedMissionType = "zombie";
    GetMission().event = std::make_shared<MissionEvent>(MissionEvent{.killMedalsMax = 30});
    HUDEventScore score(Elements());
    score.Begin(GetMission());
    // Adds medals and lets 150 frames of 0.02 seconds pass, which is 3 seconds for them to arrive,
    // before the text is read. Update has to be called by hand, as this score isn't part of the
    // running HUD.
    const auto count = [&](int medals) {
        score.AddMedals(medals);
        for (int frame = 0; frame < 150; ++frame) {
            score.Update();
            World::Frame(0.02f);
        }
        EXPECT_EQ(Elements().uiElementMedalAwardLocator->GetChildren().size(), 1) << "It's used again.";
        return Elements().uiTextBlockKillMedalsValue->GetText();
    };
    // The sums go on from call to call: 1 + 25 = 26, less 3 is 23, and 9 more would be 32 but stop
    // at the 30 of the event.
    EXPECT_EQ(count(1), "1 / 30");
    EXPECT_EQ(count(25), "26 / 30") << "More than there are pictures";
    EXPECT_EQ(count(-3), "23 / 30");
    EXPECT_EQ(count(9), "30 / 30");
    score.End();
}

} // namespace
