/*
 * Checks how a game session works out which content packs it needs, downloads them and binds them.
 * The fixture fills the server's content folder, restarts the server and points the constants at
 * it; Download() then drives an update to its end. The tests judge the outcome by the bar's flags,
 * by which assets exist and by whether the session still asks for an update.
 */
#include "content/AssetManager.h"
#include "content/ContentApplySession.h"
#include "content/GameAssetManager.h"
#include "content/game/PrefabFactory.h"
#include "core/IProgress.h"
#include "engine/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/MessageBox.h"
#include "flow/sessions/GameSession.h"
#include "server/RequestHandle.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

struct DownloadBar final : IProgress {
    void SetContextWeight(std::string_view /*context*/, float /*weight*/) override {}
    void AddProgressGroup(std::string_view /*context*/, std::string_view /*group*/) override {}
    void SetGroupDataSize(std::string_view /*group*/, std::int64_t bytes) override { size += bytes; }
    void SetProgress(std::string_view /*group*/, float /*progress*/) override {}
    bool ProgressComplete() const override { return isComplete; }
    bool ProgressTargetComplete() const override { return isComplete; }
    Completion ProgressComplete(std::span<const std::string> /*contexts*/) const override { return {}; }
    void OnUserCancel() override { isCancelled = true; }
    void ForceComplete(bool value) override { isComplete = value; }

    std::int64_t size = 0;
    bool isComplete = false;
    bool isCancelled = false;
};

/// The server has the packs "coast" and "bridge", which the mission needs.
class SessionContentTest : public StandInTest
{
protected:
    SessionContentTest()
    {
        const auto write = [this](const char* path, std::string_view text) {
            Files::ReplaceInCache(serverFolder.path / "content" / path, text);
        };
        write("packs.json", R"({"coast": ["bells"], "bridge": ["gates"], "common": ["horns"]})");
        // One asset per pack, so the existence of a single file tells whether its pack is there.
        for (const char* path : {"bells/Bell.json", "gates/Gate.json", "horns/Horn.json"})
            write(path, R"({"root": true, "g": [{"n": "Thing"}]})");
        RestartServer();
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        consts.cdnRootURLArray = {server->GetAddress() + "@content"};
        consts.appIDOverridePatchVersionMap = {"****|00000:000001"};
        // The region lists coast and common but not bridge, so the gate has to be asked for by the
        // mission.
        consts.regionContentPacks = {"coast:coast+common"};
        ContentApplySession::patchContent = true;
    }

    std::shared_ptr<DownloadBar> Download() const
    {
        const auto bar = std::make_shared<DownloadBar>();
        const auto download = session->UpdateSessionContent(session->SessionContentPacks(), bar);
        EXPECT_TRUE(download->KeepWaiting());
        // Stops at the first of two events: the update is over, or a message box wants an answer.
        // Waiting for the update alone could hang while the box is open.
        AwaitThat([&] { return !download->KeepWaiting() || MessageBox::GetTop(); });
        if (MessageBox::GetTop())
            MessageBox::Answer(1);
        Await(*download);
        return bar;
    }

    // Initialised before the constructor's body runs, so the session exists before the packs and
    // constants are set and has to look them up later.
    const std::shared_ptr<GameSession> session = std::make_shared<GameSession>(MadeUpMission(std::make_shared<MissionScript>()));
    const LogCapture log;
};

TEST_F(SessionContentTest, DownloadsWhatTheMissionNeeds)
{
    EXPECT_EQ(session->SessionContentPacks(), (std::vector<std::string>{"bridge", "common", "coast"}));
    EXPECT_TRUE(session->ContentUpdateRequired());
    const auto bar = Download();
    EXPECT_GT(bar->size, 0);
    EXPECT_TRUE(bar->isComplete && !bar->isCancelled);
    EXPECT_TRUE(AssetManager::AssetExists("bells/Bell.json") && AssetManager::AssetExists("gates/Gate.json"));
    EXPECT_FALSE(session->ContentUpdateRequired());
}

TEST_F(SessionContentTest, PacksThatABootLeavesOutAreBoundByWhoNeedsThem)
{
    // The files have to be here first, since the rest is about binding them and not about fetching
    // them.
    Download();
    // Binds afresh: the address maps first, then the packs that AllContentPacks() lists. Bridge
    // isn't among them, so the gate doesn't exist afterwards although it was downloaded.
    const auto boot = [] {
        Await(*GameAssetManager::BindAssetAddressMaps());
        const std::vector<std::string> packs = GameAssetManager::Instance()->AllContentPacks();
        ContentApplySession::OpenContentApplySession("1", packs)->BindContent(packs, false);
        EXPECT_FALSE(AssetManager::AssetExists("gates/Gate.json")) << "It belongs to no region.";
    };
    boot();
    Await(World::StartTask(session->Start(nullptr, 0, false)));
    EXPECT_TRUE(AssetManager::AssetExists("gates/Gate.json"));

    // Drops what the session has bound, so that the factory must bring in the gate by itself.
    boot();
    const auto factory = std::make_shared<PrefabFactory>("gates/Gate.json");
    EXPECT_FALSE(factory->BindContentApply({"gates/Gate.json"})->KeepWaiting());
    EXPECT_TRUE(factory->AssetExists() && AssetManager::AssetExists("bells/Bell.json"));
}

TEST_F(SessionContentTest, DownloadsNothingAgainstThePlayersWill)
{
    Device::pretendedNetwork = Network::Mobile;
    // A limit of 0 puts a download of any size above it. The 1 with which Download() answers
    // counts as a refusal here.
    MetaConstsManager::metaConsts->carrierDataCheckLimitMb = 0;
    const auto bar = Download();
    EXPECT_TRUE(bar->isCancelled && !bar->isComplete);
    EXPECT_TRUE(session->ContentUpdateRequired());

    // Away from the mobile network, so that it's the 404 that stops the update.
    Device::pretendedNetwork = Network::Local;
    SetFaults(R"({"faults": [{"message": "content", "status": "404 Not Found"}]})");
    EXPECT_TRUE(Download()->isCancelled) << "It doesn't begin.";
}

} // namespace
