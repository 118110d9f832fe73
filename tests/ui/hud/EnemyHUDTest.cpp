/*
 * Checks what the player sees of an enemy: where his marker stands, when his bar and tag show,
 * whom the spotter marks next, and how points and hit panels come and go. The first test needs no
 * more than a camera. The others play a mission, change health, tags or messages through the
 * managers, let time pass with Run or World::Frame, and then read the elements themselves. Since
 * the state moves on with time, the steps within a test build on each other and can't be
 * reordered.
 */
#include "ui/hud/EnemyHUD.h"
#include "ai/brain/AIBrain.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
#include "timeline/TimelineThread.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/EnemyHUDHitInfo.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIMeshSpawner.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/render/text/UITextSpawner.h"
#include "ui/text/TextManager.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"

using enum UIElement::VisibilityType;

namespace
{

TEST(EnemyHUDPlaceTest, StaysAtTheEdgeOnHisSide)
{
    World::Reset();
    auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.aspect = 1;
    camera.fieldOfView = 90;
    // Away from the origin, so that a calculation which forgets the camera's position fails.
    camera.GetTransform().SetPosition({10, 0, 0});
    // With 90 degrees and an aspect of 1, the edge lies as far to the side as the point lies
    // ahead. For {1, 1, 4} that gives 0.5 + 1 / (2 * 4) = 0.625. At a depth of 4 the edge is at 4:
    // 4.3 to the left stays a bit outside, while 10 to the left is drawn in to 0.
    const struct {
        const char* where;
        Vector3 point; ///< from the camera
        float x, y;    ///< where the picture shows it, from 0 to 1
    } cases[] = {
        {"before it", {1, 1, 4}, 0.625f, 0.625f},
        {"a bit outside", {-4.3f, 0, 4}, 0.4625f - 0.5f, 0.5f},
        {"far outside", {-10, 0, 4}, 0, 0.5f},
        {"beside it, on the left", {-3, 0, 0}, 0, 0.5f},
        {"beside it, on the right", {3, 0, 0}, 1, 0.5f},
        {"close to it and a bit behind", {-0.4f, 0, -0.1f}, 0, 0.5f},
        {"behind it, on the left", {-0.1f, 0, -9}, 0, 0.5f},
        {"behind it, on the right", {5, 0, -9}, 1, 0.5f},
        {"above it", {0.1f, 9, 1}, -1, 1},
        {"in it", {0, 0, 0}, 1, 0.5f},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.where);
        const Vector3 seen = camera.WorldToViewport(GameHUDManager::ConstrainPointToFrustum(camera, each.point + Vector3{10, 0, 0}, 0.5f));
        // A point behind the camera would be projected mirrored, so the result must lie before it
        // even for points that don't.
        EXPECT_GT(seen.z, 0);
        // A negative x can be a real expectation, as in "a bit outside", where y is 0.5. In "above
        // it" the -1 means that x doesn't matter.
        if (each.x >= 0 || each.y == 0.5f)
            EXPECT_NEAR(seen.x, each.x, 0.001f);
        EXPECT_NEAR(seen.y, each.y, 0.001f);
    }
    World::Reset();
}

class EnemyHUDTest : public MissionTest
{
protected:
    // Nothing is checked on the way, so the mission must be playing and the guard must have
    // spawned.
    static AIBrain& GetGuard() { return *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain(); }
    // Searches by owner, because markers are used again and a pointer kept from before may belong
    // to someone else. Gives null if he has none.
    static EnemyHUD* FindMarker(const AIBrain& brain)
    {
        for (EnemyHUD* marker : World::FindAllLoaded<EnemyHUD>())
            if (marker->OwnerBrain() == &brain)
                return marker;
        return nullptr;
    }
    static bool IsShown(const UIElement& element) { return element.GetSceneObject().IsActive() && element.GetVisibility() == Visible; }
};

TEST_F(EnemyHUDTest, ShowsHisHealthAndHisMark)
{
    ASSERT_TRUE(Play());
    Run(1);
    AIBrain& guard = GetGuard();
    EnemyHUD* marker = FindMarker(guard);
    ASSERT_TRUE(marker);
    const UIRoot& root = *marker->uiRoot;
    EXPECT_FALSE(root.GetSceneObject().IsActive()) << "There is nothing to tell.";

    // A place of its own, so that he doesn't walk away.
    const Transform& eye = PlayerController::GetMainCamera()->GetTransform();
    GameHUDManager& hud = *GameHUDManager::Instance();
    Transform& place = SceneObject::Create("Place").GetTransform();
    // The offset is turned into the camera's directions at the moment of the call. The place then
    // stays in the world until the next call.
    const auto put = [&](Vector3 fromEye) { place.SetPosition(eye.GetPosition() + eye.GetRotation() * fromEye); };
    // His first marker follows himself. It has to be let go before he can get one that follows the
    // place.
    hud.DetachEnemyHUD(guard);
    // Counted while no marker is his. If either of the two calls below made a new one, the number
    // would rise.
    const std::size_t count = World::FindAllLoaded<EnemyHUD>().size();
    hud.AttachEnemyHUD(guard, place, {});
    hud.AttachEnemyHUD(guard, place, {});
    EXPECT_EQ(World::FindAllLoaded<EnemyHUD>().size(), count) << "He has one, which is used again.";
    // Looked up anew, since it needn't be the one he had. The root from above is still used below,
    // which relies on the same marker coming back.
    marker = FindMarker(guard);
    ASSERT_TRUE(marker);

    // Straight ahead, so the marker belongs in the middle of the screen.
    put({0, 0, 10});
    guard.SetFullHealth(50, 100);
    World::Frame(0.3f); // A slow frame.
    World::Frame(0.3f);
    EXPECT_TRUE(IsShown(*marker->uiGridHealth));
    EXPECT_NEAR(marker->uiImageHealthFill->GetFillAmount(), 0.5f, 0.001f) << "It goes no further than his health.";
    const Size screen = UIManager::GetAspectCorrectReferenceSize();
    EXPECT_NEAR(root.GetTransform().GetLocalPosition().x, screen.width / 2, 2);
    EXPECT_EQ(marker->uiImageHealthFill->GetVertexColour(), marker->healthColorMid);
    // With no further hit the bar goes away again, and as he isn't tagged, the whole root does.
    Run(4);
    EXPECT_FALSE(root.GetSceneObject().IsActive());

    // After he has recovered, a smaller hit shows, too.
    guard.SetFullHealth(100, 100);
    // The marker needs some frames at full health to notice the recovery. 70 is then a loss of 30,
    // although it is more than the 50 he had before.
    Run(0.1f);
    guard.SetFullHealth(70, 100);
    Run(0.1f);
    EXPECT_TRUE(IsShown(*marker->uiGridHealth));

    EnemyTagManager::Instance()->TagEnemy(guard);
    const float margin = marker->uiGridParent->GetRenderSize().width;
    // The arrow turns by 90 degrees at the left edge and by -90 at the right. The last place is
    // behind the camera and to the left, and must come out at the left edge, not mirrored to the
    // right.
    const struct {
        Vector3 place;
        float x, angle;
    } edges[] = {{{-30, 0, 5}, margin, 90}, {{30, 0, 5}, screen.width - margin, -90}, {{-3, 0, -5}, margin, 90}};
    for (const auto& edge : edges) {
        put(edge.place);
        Run(0.1f);
        EXPECT_NEAR(root.GetTransform().GetLocalPosition().x, edge.x, 0.01f);
        EXPECT_EQ(marker->uiGridTagBG->GetAngle(), edge.angle);
        EXPECT_TRUE(IsShown(*marker->uiGridTagged));
        EXPECT_FALSE(IsShown(*marker->uiGridHealth)) << "There is no room at the edge.";
    }
    hud.OnShowProjectileCamera(nullptr, nullptr);
    EXPECT_FALSE(root.GetSceneObject().IsActive());
    hud.OnHideProjectileCamera();
    EXPECT_TRUE(root.GetSceneObject().IsActive());

    // His death has to take away both the marker and the tag, though the tag alone would keep the
    // marker on the screen.
    guard.InstantDestroy();
    EXPECT_FALSE(root.GetSceneObject().IsActive() || EnemyTagManager::Instance()->IsTagged(guard));
    hud.OnMissionEnd(GetMission());
    World::Frame(0.01f);
    EXPECT_FALSE(World::FindObject<EnemyHUD>());
}

TEST_F(EnemyHUDTest, TheSpotterMarksOneAfterTheOther)
{
    ASSERT_TRUE(Play());
    Run(1);
    EnemyTagManager& tags = *EnemyTagManager::Instance();
    AIBrain& guard = GetGuard();
    std::vector<AIBrain*> marked;
    // The argument alternates between false and true, so both ways of choosing are tried. Neither
    // may offer someone already tagged, and null ends the loop once nobody is left.
    while (AIBrain* next = tags.GetUntaggedEnemy(marked.size() % 2 == 1)) {
        ASSERT_FALSE(std::ranges::count(marked, next));
        marked.push_back(next);
        tags.TagEnemy(*next);
    }
    EXPECT_TRUE(std::ranges::count(marked, &guard));
    // The end of a round forgets the tags, so the choice starts over with the same enemy as the
    // first time.
    tags.OnRoundEnd(0);
    EXPECT_EQ(tags.GetUntaggedEnemy(false), marked.front());
    EXPECT_FALSE(tags.IsTagged(guard));
    // Tagged first and then killed: losing his tag by dying must not make him a candidate again.
    tags.TagEnemy(guard);
    guard.InstantDestroy();
    while (AIBrain* next = tags.GetUntaggedEnemy(false)) {
        ASSERT_NE(next, &guard) << "He is dead.";
        tags.TagEnemy(*next);
    }
    EXPECT_EQ(tags.GetTaggingTime(), 1);
}

TEST_F(EnemyHUDTest, PointsFloatUpAndATextSaysWhoItIs)
{
    using Message = ScoreMessageHandler::Message;
    using enum ScoreMessageHandler::MsgType;
    ASSERT_TRUE(Play());
    Run(1);
    // A gain gets a plus sign, a loss has its own minus. The argument of GetText goes between the
    // words and the number, and a message without a type shows its words without the points.
    EXPECT_EQ((Message{.type = Kill, .points = 150, .text = "Boss"}.GetText()), "Boss +150");
    EXPECT_EQ((Message{.type = HeadShot, .points = -20}.GetText("<s1.2>")), TextManager::Msg("TX_INGAME_Score_HeadShot") + " <s1.2>-20");
    EXPECT_EQ((Message{.points = 5, .text = "Miss"}.GetText()), "Miss");

    GameHUDManager& hud = *GameHUDManager::Instance();
    const Transform& eye = PlayerController::GetMainCamera()->GetTransform();
    // Asks the mesh that is drawn, not the handler: no vertices means no text on the screen.
    // Without a current spawner nothing is shown either.
    const auto isTextShown = [] {
        const UITextSpawner* spawner = UITextSpawner::GetCurrent();
        return spawner && spawner->GetSceneObject().RequireComponent<MeshFilter>().mesh->GetVertices().size() > 0;
    };
    // The message waits for its 0.5 seconds. It is looked for after 0.4, after 0.7, and after 1.7,
    // when it has gone again.
    hud.ScoreMessages().AddMessage(eye.GetPosition() + eye.GetForward() * 5, {.type = FastKill, .points = 10, .time = 0.5f});
    Run(0.4f);
    EXPECT_FALSE(isTextShown());
    Run(0.3f);
    EXPECT_TRUE(isTextShown());
    Run(1);
    EXPECT_FALSE(isTextShown());

    // The same as a panel.
    const std::array<Message, 6> messages{
        {{.type = Kill, .points = 1}, {}, {.type = Perk}, {.type = Perk}, {.type = Perk}, {.type = Perk}}};
    // The second round shows that a panel works again after the first has gone.
    for (int i = 0; i < 2; ++i) {
        // Six messages, one of them empty, meet a panel of four lines. The point is 90 to the left
        // and 5 ahead, far outside the picture, so the panel is held at the left edge, its middle
        // half its width from it.
        ScoreMessageHandler::CreateEnemyHUDHitInfo(eye.GetPosition() + eye.GetForward() * 5 - eye.GetRight() * 90, messages);
        Run(0.5f);
        auto* panel = World::FindObject<EnemyHUDHitInfo>();
        ASSERT_TRUE(panel && panel->uiTextBlockScreenName.size() == 4);
        EXPECT_NE(panel->uiTextBlockScreenName[0]->GetText().find("+1"), std::string::npos);
        EXPECT_EQ(panel->uiTextBlockScreenName[3]->GetVisibility(), Visible);
        EXPECT_EQ(panel->uiRoot->GetTransform().GetLocalPosition().x, panel->uiRoot->GetRenderSize().width / 2);

        HitInfo hit;
        hit.hitPoint = eye.GetPosition() + eye.GetForward() * 5;
        // Starting the panel again for another hit clears the old lines and moves it to the new
        // point in the middle.
        panel->Init(hit);
        panel->SetHitMessage(1, "Miss", Color::white);
        // The lines go from 0 to 3, so 4 has to be ignored and must not write past the end.
        panel->SetHitMessage(4, "Beyond the last line", Color::white);
        World::Frame(0.01f);
        EXPECT_EQ(panel->uiTextBlockScreenName[0]->GetVisibility(), Collapsed);
        EXPECT_EQ(panel->uiTextBlockScreenName[1]->GetText(), "Miss");
        EXPECT_TRUE(panel->timelineThreads[1]->IsLocalActive() && !panel->timelineThreads[0]->IsLocalActive());
        EXPECT_NEAR(panel->uiRoot->GetTransform().GetLocalPosition().x, UIManager::GetAspectCorrectReferenceSize().width / 2, 2);
        // The panel removes itself when its time is over, which leaves the next round without an
        // old one to find.
        Run(1.6f);
        EXPECT_FALSE(World::FindObject<EnemyHUDHitInfo>());
    }
    for (const auto& [tag, isValid] : {std::pair{0, true}, {2 | 128, true}, {1, false}, {8 | 256, false}})
        EXPECT_EQ(EnemyHUDHitInfo::IsValidHitInfoTag(tag), isValid) << tag;

    const UITextBlock& who = *MenuMode_InGame::Get()->Elements().uiTextBlock_ID;
    // The name has to be asked for again in each frame. Ten frames of 0.02 seconds are enough to
    // fade it in, and 0.2 seconds without a call hide it.
    for (int i = 0; i < 10; ++i) {
        hud.ShowTaggingID("Guard", GetGuard());
        World::Frame(0.02f);
    }
    EXPECT_TRUE(who.GetVisibility() == Visible && who.GetText() == "Guard" && who.GetFontColour().a == 1);
    Run(0.2f);
    EXPECT_EQ(who.GetVisibility(), Hidden);
}

} // namespace
