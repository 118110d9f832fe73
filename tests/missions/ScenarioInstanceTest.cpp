/*
 * Exercises ScenarioInstance from the name of a pack to finished scenario and navigation data. The
 * fixture puts one scenario and its navmesh into the file cache and registers a provider factory
 * that notes the files asked for, so that a test can tell a read from a hit in memory. Loads go
 * through Make and Load, which awaits the request before it looks at the result. The notes begin
 * anew with each fixture, so an expected list covers all the loads of its test up to that point.
 */
#include "missions/scenario/ScenarioInstance.h"

#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "flow/sessions/GameSession.h"
#include "missions/scenario/ScenarioData.h"
#include "server/RequestHandle.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

// One polygon that names its three corners by their index in vertices. The same polygon without
// vertices makes the load of sc_4 fail further down.
constexpr const char* triangle = R"({"vertices": [{"x": 0}, {"z": 9}, {"x": 9}], "polygons": [[0, 1, 2]]})";

class ScenarioInstanceTest : public testing::Test
{
protected:
    ScenarioInstanceTest()
    {
        World::Reset();
        // The factory notes the id and then makes the usual provider, so asked also shows the
        // order: the scenario first, then the navmesh it names.
        DataFileManager::Instance()->RegisterProviderFactory(Bind([this](std::string_view id) {
            asked += fmt::format("{} ", id);
            return PackageFileProvider::Create(id);
        }));
        Files::ReplaceInCache(Path("sc_1.json"), R"({"scenarioID": "sc_1", "navmesh": "sc_1"})");
        Files::ReplaceInCache(Path("sc_1.bytes"), triangle);
    }

    std::filesystem::path Path(const std::string& name) const { return package.path / "data/Missions/Coast" / name; }
    /// Whether it has failed.
    static bool Load(const std::shared_ptr<ScenarioInstance>& scenario, ScenarioLoadStatus* status = nullptr)
    {
        const auto request = scenario->RequestLoadScenarioData(GameSession::includeAll);
        Await(*request);
        if (status)
            *status = request->returnParam;
        return request->AckResponse();
    }
    static std::shared_ptr<ScenarioInstance> Make(const std::string& id)
    {
        return std::make_shared<ScenarioInstance>("Coast", id, false, false);
    }

    const TemporaryPackageFolder package;
    std::string asked; ///< the files, each followed by a space
};

TEST_F(ScenarioInstanceTest, FivePerPackGoByTheirNumbers)
{
    // The extension is dropped and the digits are gathered even if letters stand between them:
    // a1b2 gives ab and 12, which lies in 11 to 15. Number 0 goes into the first pack with 1 to 5.
    const std::pair<const char*, const char*> cases[] = {
        {"sc_sn0", "Coast/sc_sn_1_5.wad"},      {"sc_sn5.json", "Coast/sc_sn_1_5.wad"}, {"sc_sn6.bytes", "Coast/sc_sn_6_10.wad"},
        {"sc_sn100", "Coast/sc_sn_96_100.wad"}, {"a1b2", "Coast/ab_11_15.wad"},
    };
    for (const auto& [id, pack] : cases)
        EXPECT_EQ(ScenarioInstance::BuildScenarioWadPath("Coast", id), pack);
    // A name without digits, a number above 100 and one too large for an int have no pack.
    for (const char* id : {"sc_sn", "sc_sn101", "sc99999999999", ""})
        EXPECT_THROW(ScenarioInstance::BuildScenarioWadPath("Coast", id), std::invalid_argument) << id;
}

TEST_F(ScenarioInstanceTest, ASecondLoadNeedsNoFile)
{
    const auto first = Make("sc_1");
    ScenarioLoadStatus status;
    ASSERT_FALSE(Load(first, &status));
    EXPECT_FALSE(status.memCacheScenarioData || status.memCacheNavData);
    EXPECT_TRUE(status.discCacheScenarioData && status.discCacheNavData);
    // This must not reach the memory cache: the second instance gets data of its own, without the
    // change.
    first->GetScenarioData()->desc = "changed";

    const auto second = Make("sc_1");
    ASSERT_FALSE(Load(second, &status));
    EXPECT_TRUE(status.memCacheScenarioData && status.memCacheNavData);
    EXPECT_EQ(second->GetScenarioData()->desc, "");
    EXPECT_EQ(asked, "sc_1.json sc_1.bytes ");

    // sc_2 to sc_12 are eleven other scenarios, just enough to push out sc_1.
    for (int i = 2; i <= 12; ++i) { // Eleven are kept.
        Files::ReplaceInCache(Path(fmt::format("sc_{}.json", i)), "{}");
        ASSERT_FALSE(Load(Make(fmt::format("sc_{}", i))));
    }
    Load(Make("sc_1"), &status);
    EXPECT_FALSE(status.memCacheScenarioData);

    // The load before this has brought sc_1 back into memory, so the miss that follows is due to
    // ForgetFiles.
    ScenarioInstance::ForgetFiles();
    Load(Make("sc_1"), &status);
    EXPECT_FALSE(status.memCacheScenarioData || status.memCacheNavData);
}

TEST_F(ScenarioInstanceTest, WhatMakesNoSenseFails)
{
    const LogCapture log;
    Files::ReplaceInCache(Path("sc_2.json"), "[");
    Files::ReplaceInCache(Path("sc_3.json"), R"({"navmesh": "sc_33"})");
    Files::ReplaceInCache(Path("sc_4.json"), R"({"navmesh": "sc_4"})");
    Files::ReplaceInCache(Path("sc_4.bytes"), R"({"vertices": [], "polygons": [[0, 1, 2]]})");
    // In turn: broken JSON, a navmesh without a file, a polygon whose corners don't exist, no file
    // at all, no number, and a number above 100. None may leave half-loaded data behind.
    for (const char* id : {"sc_2", "sc_3", "sc_4", "sc_5", "sc", "sc_101"}) {
        const auto scenario = Make(id);
        EXPECT_TRUE(Load(scenario)) << id;
        EXPECT_FALSE(scenario->GetScenarioData()) << id;
    }
    const auto empty = Make("");
    EXPECT_FALSE(Load(empty));
    EXPECT_TRUE(empty->GetScenarioData());
}

TEST_F(ScenarioInstanceTest, TwoLoadsAtOnceDontMix)
{
    const auto scenario = Make("sc_1");
    // Two requests with different flags overlap on one instance. When the second is done the first
    // must be too, and each file is read once for both.
    const auto first = scenario->RequestLoadScenarioData(0);
    const auto second = scenario->RequestLoadScenarioData(GameSession::includeAll);
    Await(*second);
    EXPECT_FALSE(first->KeepWaiting() || first->AckResponse() || second->AckResponse());
    EXPECT_EQ(asked, "sc_1.json sc_1.bytes ");
    EXPECT_TRUE(scenario->GetScenarioData());
}

} // namespace
