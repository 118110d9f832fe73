/*
 * Loads the "Guards" level in place of the menus and drills its three guards by keys. A sends them
 * into cover, N makes them change it, and E sends one to "Cover 8", where he leaves and is
 * replaced. FindGuard, FindCovers and findLeaver read the state anew at each call, so they can
 * serve as conditions to wait for.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/character/BrainHealth.h"
#include "ai/movement/AIAction_InCover.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "content/GameAssetManager.h"
#include "content/game/LevelData.h"
#include "flow/boot/GameFlow.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/ProgramTest.h"

namespace
{

class GuardDrillTest : public ProgramTest
{
protected:
    GuardDrillTest()
    {
        Start();
        // Set before the wait below, which looks for the guards of this level. The lambda captures
        // nothing, which keeps the coroutine valid after the lambda itself is gone.
        GameFlow::showInPlaceOfMenus = Bind([]() -> Task<bool> {
            co_await GameAssetManager::Instance()->LoadLevelDataAsync(
                "Guards", LevelData::Instance()->LevelDefinition("Guards")->assetPaths, nullptr, "");
            co_return true;
        });
        EXPECT_TRUE(AwaitThat([] { return std::ranges::all_of(markers, FindGuard); }));
    }

    static constexpr std::array markers{"Guard", "Left", "Right"};
    /// Who has last come at that marker.
    static AIBrain* FindGuard(std::string_view marker)
    {
        ScenarioManager* scenario = ScenarioManager::Instance();
        const auto spawn = scenario ? scenario->FindSpawnByMarkupID(marker) : nullptr;
        return spawn ? spawn->GetBrain() : nullptr;
    }
    /// Empty while somebody is on his way.
    static std::vector<const SMk_Cover*> FindCovers()
    {
        std::vector<const SMk_Cover*> covers;
        for (const char* marker : markers) {
            const AIBrain* guard = FindGuard(marker);
            // One guard still on his way is enough to return nothing, so a filled list has one
            // cover per marker, in the order of markers.
            if (!guard || !guard->FindAction<AIAction_InCover>()->IsInCover())
                return {};
            covers.push_back(guard->FindAction<AIAction_SeekCover>()->ChosenCoverPoint().get());
        }
        return covers;
    }
    static bool Await(auto condition)
    {
        // Gives up after 200 steps of 0.1, 20 seconds, and asks once more for the result.
        for (int i = 0; i < 200 && !condition(); ++i)
            Run(0.1f);
        return condition();
    }
};

TEST_F(GuardDrillTest, TheyTakeCoverMoveOnAndLeave)
{
    EXPECT_FALSE(FindGuard("Guard")->BrainStatus()->IsAlert());
    Press(KeyCode::A);
    ASSERT_TRUE(Await([] { return !FindCovers().empty(); }));
    const auto before = FindCovers();
    Press(KeyCode::N);
    ASSERT_TRUE(Await([] { return !FindCovers().empty(); }));
    // The lists are compared place by place, so two guards who swap covers count as a move.
    EXPECT_NE(FindCovers(), before);

    const auto exit = ScenarioManager::Instance()->GetCoverByName("Cover 8")->MarkUpVal();
    EXPECT_FALSE(exit->GetSceneObject().IsActive());
    const auto findLeaver = [] {
        // Gives markers.end() if nobody has chosen "Cover 8", otherwise the marker of the one
        // leaving, by which his successor is found later.
        return std::ranges::find_if(markers, [](const char* marker) {
            const AIBrain* guard = FindGuard(marker);
            const auto cover = guard ? guard->FindAction<AIAction_SeekCover>()->ChosenCoverPoint() : nullptr;
            return cover && cover->markupID == "Cover 8";
        });
    };
    Press(KeyCode::E);
    const auto leaver = findLeaver();
    ASSERT_NE(leaver, markers.end());
    ASSERT_TRUE(Await([&] { return findLeaver() == markers.end(); }));
    Run(0.5f);
    EXPECT_FALSE(exit->GetSceneObject().IsActive());
    const AIBrain* next = FindGuard(*leaver);
    ASSERT_TRUE(next) << "His marker has made another one.";
    // Age tells the two apart: a successor has had little more than the half second above.
    EXPECT_LT(next->health->aliveTime, 1);
}

} // namespace
